/*
 * Runs a list against a real SQLite file in a temporary folder. Records are written before and
 * after the list is declared, then the same kind gets a list with other columns. Stores that were
 * opened at different times share the file, so the test also shows that a list depends on the
 * database and not on the connection that writes.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { type List, list } from './lists.ts';
import { field, kind, Store } from './store.ts';

interface Thing {
  team: string;
  size?: number;
  name: string;
}

const things = kind<Thing>('listed');

test('a list follows its records, and is made anew for data that has none or an older one', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'lists-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const open = () => {
    const store = new Store(path.join(folder, 'noterra.sqlite'));
    onTestFinished(() => store.close());
    return store;
  };
  const namesIn = (store: Store, from: List<Thing>, orderBy = 'size') =>
    store.findPage(from, [['team = ?', 'a']], { orderBy, limit: 9 }).map(({ name }) => name);

  // Opened and filled before the list is declared: "old" can only get into it by being copied from
  // the records.
  const before = open();
  before.insert(things, { team: 'a', size: 2, name: 'old' });
  const columns = { team: field('team'), size: field('size') };
  const bySize = list(things, columns);
  const store = open();
  const { $id: small } = store.insert(things, { team: 'a', size: 1, name: 'small' });
  const { $id: moved } = store.insert(things, { team: 'b', size: 5, name: 'moved' });
  // A missing size is kept as an empty text, because it is part of the list's primary key. SQLite
  // sorts texts after numbers, so with `size DESC` this record comes first, and `slice(-3)` leaves
  // it out.
  store.insert(things, { team: 'a', name: 'without a size' });
  expect(namesIn(store, bySize).sort()).toEqual(['old', 'small', 'without a size']);
  // Changes a column of the key: the row under team "b" has to go and one under "a" has to appear.
  store.update(things, moved, { team: 'a' });
  store.update(things, small, { size: 9 });
  expect(namesIn(store, bySize, 'size DESC').slice(-3)).toEqual(['small', 'moved', 'old']);
  store.remove(things, small);
  expect(store.count(bySize, [['team = ?', 'a']])).toBe(3);

  const withLetters = { ...columns, letters: `plain_letters(${field('name')})` };
  // Takes the place of `bySize`, as both belong to the same kind and use the same table. The next
  // opening finds other triggers than it wants and builds the table again.
  const byName = list(things, withLetters, ['size', 'team']);
  const renewed = open();
  expect(renewed.count(byName, [['team = ?', 'a']])).toBe(3);
  // `letters` is not among the counted columns, so this count reads the table, while the one
  // before can use the index. Only "moved" has a size above 3 and begins with "m".
  expect(renewed.count(byName, [['size > 3'], ["letters LIKE 'm%'"]])).toBe(1);
  expect(namesIn(renewed, byName, 'letters')).toEqual(['moved', 'old', 'without a size']);
  // What was opened before goes on.
  store.insert(things, { team: 'a', name: 'Another' });
  expect(namesIn(renewed, byName, 'letters')[0]).toBe('Another');
});
