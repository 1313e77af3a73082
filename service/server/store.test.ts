/*
 * These tests run `Store` against real SQLite databases, in memory or in a temporary folder, and
 * check order of creation, opening of older data, use of indexes and sharing of disk writes. The
 * kinds are declared once for all tests, since `kind` throws on a repeated name. Tests that
 * replace the clock or `open`, or make a folder to clean up, undo it through `onTestFinished`,
 * which also runs after a failure.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import fs from 'node:fs/promises';
import { syncBuiltinESMExports } from 'node:module';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { expect, onTestFinished, test, vi } from 'vitest';
import { field, kind, NEWEST_FIRST, OLDEST_FIRST, Store } from './store.ts';

const things = kind<{ name: string }>('test-records');
const longThings = kind<{ name: string; text?: string }>('long-test-records', { isLong: true });
const namesIn = (store: Store) => store.find(things).map(({ name }) => name);

test('two kinds of record never share a name', () => {
  expect(() => kind('test-records')).toThrow('test-records');
});

test('records that are made in one moment keep the order in which they were made', () => {
  // With the clock standing still, all records made without a given time share one `$createdAt`,
  // so `place` alone decides their order.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const store = new Store(':memory:');
  const names = Array.from({ length: 20 }, (_, index) => `thing ${index}`);
  const ids = names.map((name) => store.insert(things, { name }).$id);
  store.update(things, ids[3]!, { name: 'changed' });
  // The next place is the highest one plus 1: with place 20 removed, 'last' gets 19 + 1 = 20.
  store.remove(things, ids[19]!);
  store.insert(things, { name: 'last' });
  // A given time counts before the order of insertion.
  store.insert(things, { name: 'earlier', $createdAt: '2020-01-01T00:00:00.000Z' });
  expect(namesIn(store)).toEqual(['earlier', ...names.with(3, 'changed').with(19, 'last')]);
});

test('data of an earlier version can be read and added to', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'store-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const file = path.join(folder, 'noterra.sqlite');
  const earlier = new DatabaseSync(file);
  // This table lacks the columns `place` and `long`, which the constructor of `Store` has to add.
  earlier.exec('CREATE TABLE records (kind TEXT, id TEXT, data TEXT, PRIMARY KEY (kind, id)) WITHOUT ROWID');
  const $createdAt = new Date().toISOString();
  for (const { name } of [things, longThings]) {
    earlier
      .prepare('INSERT INTO records (kind, id, data) VALUES (?, ?, ?)')
      .run(name, 'a', JSON.stringify({ $id: 'a', $createdAt, $updatedAt: $createdAt, name: 'old' }));
  }
  earlier.close();

  // Opening twice shows that added columns are kept and numbering goes on: 'new' gets place 1,
  // 'newer' 2. With equal times, 'old' comes first because its place is NULL, which SQLite sorts
  // lowest.
  for (const name of ['new', 'newer']) {
    const store = new Store(file);
    store.insert(things, { name, $createdAt });
    store.close();
  }
  const store = new Store(file);
  expect(namesIn(store)).toEqual(['old', 'new', 'newer']);
  // Until this update the record stands in `data`, where `get` finds it as `long` is NULL; the
  // update moves it to `long`.
  store.update(longThings, 'a', { text: 'long' });
  expect(store.get(longThings, 'a')).toMatchObject({ name: 'old', text: 'long' });
  store.close();
});

test('records are found by their indexes, however few of a kind have the field', () => {
  const store = new Store(':memory:');
  for (const name of ['teamId', 'accountId', 'meetingId', 'startTime', 'subscriptionId', 'sidInWindows']) {
    for (const order of [OLDEST_FIRST, NEWEST_FIRST]) {
      // The store is empty, so the plan rests on the statistics that `Store` sets. Sorting would
      // add a second row to it.
      const plan = store.query<{ detail: string }>(
        `EXPLAIN QUERY PLAN SELECT data FROM records WHERE kind = ? AND ${field(name)} = ? ORDER BY ${order}`,
      );
      // Nothing is sorted.
      expect(plan.map(({ detail }) => detail)).toEqual([expect.stringContaining(`by_${name}`)]);
    }
  }
});

test('all that is stored while the disk is busy shares one more write to it', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'store-'));
  const store = new Store(path.join(folder, 'noterra.sqlite'));
  const writes: (() => void)[] = [];
  const { open } = fs;
  vi.spyOn(fs, 'open').mockImplementation(async (...file) => {
    const log = await open(...file);
    // Each write stays pending until the test calls its entry in `writes`.
    log.datasync = () => new Promise((resolve) => writes.push(resolve));
    return log;
  });
  // Carries the replaced `open` over to the named import that `store.ts` uses.
  syncBuiltinESMExports();
  onTestFinished(() => {
    vi.restoreAllMocks();
    syncBuiltinESMExports();
    store.close();
    rmSync(folder, { recursive: true });
  });
  const lasting: string[] = [];
  const keep = async (name: string) => {
    store.insert(things, { name });
    await store.lasts();
    lasting.push(name);
  };
  const first = keep('first');
  // The first write must have begun, or the next two records would join it.
  await vi.waitFor(() => expect(writes).toHaveLength(1));
  const others = [keep('second'), keep('third')];
  writes[0]!();
  await first;
  await vi.waitFor(() => expect(writes).toHaveLength(2));
  expect(lasting).toEqual(['first']);
  writes[1]!();
  await Promise.all(others);
  expect(writes).toHaveLength(2);
});
