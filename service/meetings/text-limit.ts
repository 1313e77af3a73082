import { Refusal } from '../server/refusal.ts';
import type { Store } from '../server/store.ts';
import { meetingContents } from './meetings.ts';

/** Most characters of a meeting's notes and documents together: each change reads and stores all of them. */
const MOST_CHARACTERS = 3_000_000;

/** Refuses to let a meeting's texts grow beyond all that people write. Shorter ones are always welcome. */
export function refuseTooLong(store: Store, meetingId: string, before: string, after: string): void {
  if (after.length <= before.length) return;
  const { meetingNotes, documents = [] } = store.get(meetingContents, meetingId) ?? {};
  const texts = [
    ...(meetingNotes ?? []).flatMap(({ manualNote, combinedNote }) => [manualNote, combinedNote]),
    ...documents.map(({ text }) => text),
  ];
  const length = texts.reduce((sum, text) => sum + (text?.length ?? 0), 0);
  if (length - before.length + after.length > MOST_CHARACTERS) throw new Refusal(413, 'content_too_large');
}
