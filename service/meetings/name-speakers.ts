import type { Meeting } from '../../src/meetings/meeting.ts';
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { findLinkedRecord } from '../integrations/tracking-system.ts';
import { persons } from '../people/persons.ts';
import { accounts } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import type { HeardLine, Who } from '../writing/hear-recording.ts';
import { splitSentences } from '../writing/html.ts';
import { wasSaid } from '../writing/notices.ts';
import { isNamed, numberedSpeaker } from '../writing/speakers.ts';
import { writeLater } from './due-texts.ts';
import { feedingSources, heldCall } from './feeding-sources.ts';
import { meetingContents } from './meetings.ts';
import { isOwnText, rememberOwnTexts } from './own-texts.ts';

/** Name of the member whose microphone or telephone has recorded the meeting; of two, nobody knows which one speaks. */
function recordedMember(store: Store, { $id, accountId, hostName }: Meeting): string | undefined {
  const sources = store.find(feedingSources, { meetingId: $id });
  const members = new Set(sources.map((source) => source.accountId));
  if (members.size > 1) return undefined;
  const [memberId = accountId] = members;
  return store.get(accounts, memberId)?.name || (memberId === accountId ? hostName : undefined);
}

/** Name of the person with whom the meeting was held: of the linked record, or else of the only one who is known. */
function guestOf(store: Store, { teamId, externalContactId, personIds }: Meeting): string | undefined {
  const record = findLinkedRecord(store, teamId, externalContactId ?? '');
  // A company may follow the name in brackets.
  if (record && record.type !== 'job') return record.name.replace(/ \(.*/, '');
  const person = personIds.length === 1 ? store.get(persons, personIds[0]!) : undefined;
  return `${person?.firstName ?? ''} ${person?.lastName ?? ''}`.trim() || undefined;
}

/** Words with which people ask without a question mark. */
const ASKS = /\?$|^(?:(?:and|great|okay|right|so|then|well),? )*(?:talk|tell|walk) me\b/i;

/** Fewest questions by which a member is known, and how many times as many they ask as anybody else. */
const [FEWEST_QUESTIONS, TIMES_AS_MANY] = [3, 2.5];

/** The voice that asks clearly more than any other, as members do in their meetings. */
function findAsker(lines: readonly HeardLine[]): number | undefined {
  const asked = new Map<number, number>();
  for (const { who, text } of lines) {
    if (typeof who !== 'number') continue;
    const questions = splitSentences(text).filter((sentence) => ASKS.test(sentence.trim())).length;
    asked.set(who, (asked.get(who) ?? 0) + questions);
  }
  const [most, second] = [...asked].sort(([, a], [, b]) => b - a);
  const isClear = most && second && most[1] >= Math.max(FEWEST_QUESTIONS, TIMES_AS_MANY * second[1]);
  return isClear ? most[0] : undefined;
}

/**
 * Writes in each line who speaks. `known` holds the members whose voices are known from their samples. In one recording of
 * everybody, the member is else known by their questions, and the guest where only one other person speaks.
 */
export function nameSpeakers(
  store: Store,
  meeting: Meeting,
  lines: readonly HeardLine[],
  known: ReadonlyMap<Who, string> = new Map(),
): TranscriptSegment[] {
  const speaking = [...new Set(lines.flatMap(({ who }) => who ?? []))];
  const names = new Map(known);
  const nameIfKnown = (who: Who | undefined, name: string | undefined) =>
    who !== undefined && name && names.set(who, name);
  const member = recordedMember(store, meeting);
  if (names.size === 0) nameIfKnown(findAsker(lines), member);
  const others = speaking.filter((who) => typeof who === 'number' && !names.has(who));
  if (names.size > 0 && others.length === 1) nameIfKnown(others[0], guestOf(store, meeting));
  nameIfKnown('member', member);
  // Behind the computer's sound, all may sit who were invited.
  if (meeting.personIds.length < 2 || heldCall(store, meeting.$id))
    nameIfKnown('guest', guestOf(store, meeting));
  return lines.map(({ who, ...line }) =>
    who === undefined
      ? line
      : { ...line, speaker: names.get(who) ?? numberedSpeaker(speaking.indexOf(who) + 1) },
  );
}

/**
 * Has the transcript name the person whom the meeting is linked to now, in place of the one before, or of somebody unknown.
 * Notes and documents quote it, so they are written anew.
 */
export function renameGuest(store: Store, before: Meeting, meeting: Meeting): void {
  const { speechData } = store.get(meetingContents, meeting.$id) ?? {};
  const lines = speechData?.filter(wasSaid) ?? [];
  const speakers = [...new Set(lines.map(({ speaker }) => speaker))].filter(Boolean);
  const unknown = speakers.filter((speaker) => !isNamed(speaker));
  const isOneUnknown = unknown.length === 1 && speakers.length > 1;
  const named = speakers.indexOf(guestOf(store, before) ?? '');
  const place = named < 0 && isOneUnknown ? speakers.indexOf(unknown[0]!) : named;
  if (place < 0 || !speechData || !isOwnText(store, meeting.$id, 'transcript', JSON.stringify(speechData)))
    return;
  const speaker = guestOf(store, meeting) ?? numberedSpeaker(place + 1);
  if (speaker === speakers[place]) return;
  const renamed = speechData.map((line) => (line.speaker === speakers[place] ? { ...line, speaker } : line));
  store.update(meetingContents, meeting.$id, { speechData: renamed });
  rememberOwnTexts(store, meeting.$id, [['transcript', JSON.stringify(renamed)]]);
  writeLater(store, meeting.$id, 'summarize');
}
