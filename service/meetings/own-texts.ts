import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { digest } from '../server/digest.ts';
import { kind, type Store } from '../server/store.ts';

/** Digests of the texts as the service last wrote them, by the texts' names; the id is the meeting's. */
const ownTexts = kind<{ digests: Record<string, string> }>('own-texts', { isOfMeeting: true });

export const nameOfNote = ({ $id }: Pick<MeetingNote, '$id'>) => `note ${$id}`;

/** Prompt that a note is written from, to be remembered: a meeting's next type may have another one under the same title. */
export const promptOf = (note: MeetingNote): [name: string, text: string] => [
  `prompt of ${nameOfNote(note)}`,
  note.prompt,
];

export function rememberOwnTexts(
  store: Store,
  meetingId: string,
  texts: Iterable<[name: string, text: string]>,
) {
  const digests = Object.fromEntries([...texts].map(([name, text]) => [name, digest(text)]));
  const known = store.get(ownTexts, meetingId)?.digests;
  store.save(ownTexts, meetingId, { digests: { ...known, ...digests } });
}

/** Whether the service ever wrote this text. If it is missing now, a member has deleted it. */
export const wasWritten = (store: Store, meetingId: string, name: string): boolean =>
  store.get(ownTexts, meetingId)?.digests[name] !== undefined;

/** Whether a text is still as the service wrote it. */
export const isOwnText = (store: Store, meetingId: string, name: string, text: string): boolean =>
  store.get(ownTexts, meetingId)?.digests[name] === digest(text);

/** Whether the service has written any texts of a meeting. Those of samples were there from the beginning. */
export const hasOwnTexts = (store: Store, meetingId: string): boolean =>
  store.get(ownTexts, meetingId) !== undefined;

/** Notes that members have changed while the service was still to write them, by their ids: as it left them before. */
const changedEarly = kind<{ before: Record<string, string | null> }>('changed-early', { isOfMeeting: true });

const beforeChanges = (store: Store, meetingId: string) => store.get(changedEarly, meetingId)?.before ?? {};

/** Text of a note as the service last left it, which members have changed if the note has another. */
export function textLeft(store: Store, meetingId: string, { $id, combinedNote }: MeetingNote): string | null {
  const before = beforeChanges(store, meetingId);
  return Object.hasOwn(before, $id) ? before[$id]! : combinedNote;
}

/** Remembers how the service has left a note that a member changes although it's still due. */
export function keepTextLeft(store: Store, meetingId: string, note: MeetingNote, text: string | null): void {
  store.save(changedEarly, meetingId, { before: { ...beforeChanges(store, meetingId), [note.$id]: text } });
}

export const forgetTextsLeft = (store: Store, meetingId: string) => store.remove(changedEarly, meetingId);
