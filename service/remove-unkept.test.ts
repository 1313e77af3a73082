import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { persons } from './people/persons.ts';
import { removeUnkept } from './remove-unkept.ts';
import { Files } from './server/files.ts';
import { readSettings } from './server/settings.ts';
import { Store } from './server/store.ts';

test('a document that was uploaded a day ago goes, unless it stands in a field', async () => {
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'noterra-unkept-'));
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => {
    vi.useRealTimers();
    rmSync(dataFolder, { recursive: true, force: true });
  });
  const settings = { ...readSettings({}), dataFolder };
  const store = new Store(':memory:');
  const files = new Files(settings, store);
  const documents = [{ $id: 'kept', fieldKey: 'cv', filename: 'cv.pdf' }];
  store.insert(persons, { $id: 'ada', documents } as never);
  const names = ['persons/ada/kept', 'persons/ada/old', 'greetings/team/anna/upload', 'persons/ada/new'];
  const start = Date.now();
  /** Files that are left after a look at them. */
  const lookAfter = async (hours: number) => {
    vi.setSystemTime(start + hours * 3_600_000);
    await removeUnkept({ store, files, settings });
    return (await Promise.all(names.map((name) => files.exists(name)))).map(Number).join('');
  };
  for (const name of names.slice(0, 3)) await files.write(name, Buffer.from('x'));
  expect(await lookAfter(0)).toBe('1110');
  // The clock is wrong for a while.
  expect(await lookAfter(9000)).toBe('1110');
  expect(await lookAfter(2)).toBe('1110');
  await files.write(names[3]!, Buffer.from('x'));
  expect(await lookAfter(20)).toBe('1111');
  expect(await lookAfter(26)).toBe('1001');
});
