import { mkdtempSync, rmSync } from 'node:fs';
import { utimes } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { persons } from './people/persons.ts';
import { removeUnkept } from './remove-unkept.ts';
import { Files } from './server/files.ts';
import { readSettings } from './server/settings.ts';
import { Store } from './server/store.ts';

test('a document that was uploaded a day ago goes, unless it stands in a field', async () => {
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'noterra-unkept-'));
  onTestFinished(() => rmSync(dataFolder, { recursive: true, force: true }));
  const settings = { ...readSettings({}), dataFolder };
  const store = new Store(':memory:');
  const files = new Files(settings, store);
  const documents = [{ $id: 'kept', fieldKey: 'cv', filename: 'cv.pdf' }];
  store.insert(persons, { $id: 'ada', documents } as never);
  const names = ['persons/ada/kept', 'persons/ada/old', 'persons/ada/new', 'greetings/team/anna/upload'];
  for (const name of names) {
    await files.write(name, Buffer.from('x'));
    const day = new Date(Date.now() - 25 * 3_600_000);
    if (!name.endsWith('new')) await utimes(path.join(dataFolder, 'files', name), day, day);
  }
  await removeUnkept({ store, files, settings });
  const left = await Promise.all(names.map((name) => files.exists(name)));
  expect(left).toEqual([true, false, true, false]);
});
