import { isDeepStrictEqual } from 'node:util';
import { documentFile } from './people/documents.ts';
import { persons } from './people/persons.ts';
import { daysPassed } from './server/days-passed.ts';
import type { Service } from './server/routing.ts';
import { kind } from './server/store.ts';
import { greetingOf } from './telephony/voicemail-greetings.ts';

/** Days after which nobody puts an uploaded file to its use any more. */
const LONGEST_UNKEPT = 1;

/** Uploads that are nothing yet, with the days, as `daysPassed` counts, on which they were found. */
const unkeptFiles = kind<{ found: Record<string, number> }>('unkept-files');

/** Pause between two looks at all files: an hour, in days. */
const PAUSE = 1 / 24;

/** Files that can be uploaded before somebody says what they are, each with whether that has happened. */
async function* uploads({ store, files }: Service): AsyncGenerator<[name: string, isKept: boolean]> {
  for (const folder of await files.namesIn('persons')) {
    const [, personId = ''] = folder.split('/');
    const { documents = [] } = store.get(persons, personId) ?? {};
    const kept = documents.map(({ $id }) => documentFile(personId, $id));
    for (const name of await files.namesIn(folder)) yield [name, kept.includes(name)];
  }
  for (const folder of await files.namesIn('greetings')) {
    for (const ofMember of await files.namesIn(folder)) {
      const [, teamId = '', accountId = ''] = ofMember.split('/');
      const kept = greetingOf(store, { teamId, accountId });
      for (const name of await files.namesIn(ofMember)) yield [name, name === kept];
    }
  }
}

let nextLook = Number.NEGATIVE_INFINITY;

/** Removes what was uploaded as a document or a greeting and never became one. */
export async function removeUnkept(service: Service): Promise<void> {
  const { store, files } = service;
  const today = daysPassed(store);
  if (today < nextLook) return;
  nextLook = today + PAUSE;
  const before = store.get(unkeptFiles, 'all')?.found ?? {};
  const found: typeof before = {};
  for await (const [name, isKept] of uploads(service)) {
    if (isKept) continue;
    const day = before[name] ?? today;
    if (today - day >= LONGEST_UNKEPT) await files.remove(name);
    else found[name] = day;
  }
  if (!isDeepStrictEqual(found, before)) store.save(unkeptFiles, 'all', { found });
}
