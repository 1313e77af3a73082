import { documentFile } from './people/documents.ts';
import { persons } from './people/persons.ts';
import type { Service } from './server/routing.ts';
import { greetingOf } from './telephony/voicemail-greetings.ts';

/** Time after which nobody puts an uploaded file to its use any more. */
const LONGEST_UNKEPT_MS = 24 * 3_600_000;

/** Pause between two looks at all files. */
const PAUSE_MS = 3_600_000;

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

let nextLook = 0;

/** Removes what was uploaded as a document or a greeting and never became one. */
export async function removeUnkept(service: Service): Promise<void> {
  if (Date.now() < nextLook) return;
  nextLook = Date.now() + PAUSE_MS;
  for await (const [name, isKept] of uploads(service)) {
    const isOld = (await service.files.changedAt(name)) < Date.now() - LONGEST_UNKEPT_MS;
    if (!isKept && isOld) await service.files.remove(name);
  }
}
