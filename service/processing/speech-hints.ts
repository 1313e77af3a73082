import type { Meeting } from '../../src/meetings/meeting.ts';
import { findTrackingRecord } from '../integrations/tracking-system.ts';
import { languagesOf } from '../meetings/languages.ts';
import { meetingContents } from '../meetings/meetings.ts';
import type { Store } from '../server/store.ts';
import { plainText } from '../texts/tasks.ts';
import type { Hints } from '../transcripts/hear-recording.ts';
import { vocabularyOf } from '../vocabulary/vocabulary.ts';

/** Limit for the terms, in characters. Speech models read some 200 tokens, which unusual names use up quickly. */
const MOST_TERMS = 500;

const wordsOf = (text: string) => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];

/** Words that are known of a meeting before it is heard. */
async function knownWords(store: Store, meeting: Meeting): Promise<Set<string>> {
  const { meetingNotes, meetingScript } = store.get(meetingContents, meeting.$id) ?? {};
  const record = findTrackingRecord(store, meeting.teamId, meeting.externalContactId ?? '');
  const notes = (meetingNotes ?? []).flatMap(({ name, manualNote }) => [name, manualNote ?? '']);
  const written = await plainText([...notes, ...(meetingScript?.pages ?? [])].join('<br>'));
  return new Set(wordsOf([meeting.description, record?.name, ...meeting.participants, written].join(' ')));
}

/** Team's terms as far as a speech model reads them. Those that the meeting has to do with come first. */
async function termsFor(store: Store, meeting: Meeting): Promise<string> {
  const known = await knownWords(store, meeting);
  const isLikely = (term: string) => wordsOf(term).some((word) => known.has(word));
  const terms = [...new Set(vocabularyOf(store, meeting.teamId).map(({ term }) => term.trim()))];
  let text = '';
  for (const term of [...terms.filter(isLikely), ...terms.filter((one) => !isLikely(one))]) {
    const longer = text ? `${text}, ${term}` : term;
    if (longer.length <= MOST_TERMS) text = longer;
  }
  return text;
}

/** Hints for a speech model. Of several languages it finds out by itself which one is spoken. */
export async function speechHints(store: Store, meeting: Meeting): Promise<Hints> {
  const [language, ...others] = languagesOf(store, meeting);
  return { language: others.length > 0 ? undefined : language, prompt: await termsFor(store, meeting) };
}
