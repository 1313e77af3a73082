import { isDeepStrictEqual } from 'node:util';
import type { Meeting } from '../../src/meetings/meeting.ts';
import type { MeetingNote, TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { inTurn } from '../server/in-turn.ts';
import { kind, type Store } from '../server/store.ts';
import type { People } from '../speakers/name-voices.ts';
import { nameVoices } from '../speakers/tasks.ts';
import type { HeardLine, Who } from '../transcripts/hear-recording.ts';
import { wasSaid } from '../transcripts/notices.ts';
import { numberedSpeaker } from '../transcripts/speakers.ts';
import { withSpeakers } from '../writing/tasks.ts';
import { unnamedMeetings, writeLater } from './due-texts.ts';
import { heldCall } from './feeding-sources.ts';
import { isOfTypeAboutGuest, peopleOf, speakersIn } from './meeting-people.ts';
import { meetingContents, meetings } from './meetings.ts';
import { isOwnText, nameOfNote, rememberOwnTexts } from './own-texts.ts';
import { settleRecords } from './settle-records.ts';
import { workForOwner } from './work-for-owner.ts';

/** What voice samples tell of a talk. */
export interface HeardMembers {
  /** Names of the members whose voices are known. */
  known: Map<Who, string>;
  /** Names of the members whose samples are like none of the voices. */
  absent: string[];
}

const NOBODY_KNOWN: HeardMembers = { known: new Map(), absent: [] };

/** Lines that were heard together, by whose voices they are named again once more is known of the meeting. */
interface HeardPart {
  /** Millisecond at which they begin. Earlier ones were heard before. */
  start: number;
  voices: { who: Who; speaker: string }[];
  known: [Who, string][];
  absent: string[];
  /** Names that a model knows by what was said. They count as long as the meeting has these people. */
  told?: [Who, string][];
  /** Whether the linked person is only spoken of, and whether that is a contact. */
  isAboutGuest: boolean;
  isContact?: boolean;
}

/** Whether quotes in notes have to say that they are somebody else's. */
const isAboutCandidate = ({ isAboutGuest, isContact }: HeardPart) => isAboutGuest && !isContact;

/** Voices of the transcripts; the id is the meeting's. */
const heardVoices = kind<{ parts: HeardPart[] }>('heard-voices', { isOfMeeting: true });

async function nameLines(
  { tags }: Pick<Meeting, 'tags'>,
  people: People,
  heard: readonly HeardLine[],
  { known, absent }: HeardMembers,
) {
  // Only the caller speaks on a voicemail.
  const isMessage = tags.includes('voicemail') && heard.every(({ who }) => who === undefined);
  const lines = isMessage ? heard.map((line) => ({ ...line, who: 'guest' as const })) : heard;
  const speaking = [...new Set(lines.flatMap(({ who }) => who ?? []))];
  const { names, isAboutGuest } = await nameVoices(lines, { ...people, known, absent });
  const speakerOf = (who: Who) => names.get(who) ?? numberedSpeaker(speaking.indexOf(who) + 1);
  return {
    named: lines.map(({ who, ...line }) => (who === undefined ? line : { ...line, speaker: speakerOf(who) })),
    voices: speaking.map((who) => ({ who, speaker: speakerOf(who) })),
    isAboutGuest,
    isContact: people.guest?.isCandidate === false,
  };
}

/**
 * Writes in each line who speaks, as far as that is known. A wrong name would put somebody's words into another one's record,
 * so that everybody else is numbered.
 */
export const nameSpeakers = async (
  store: Store,
  meeting: Meeting,
  lines: readonly HeardLine[],
  members = NOBODY_KNOWN,
): Promise<TranscriptSegment[]> => (await nameLines(meeting, peopleOf(store, meeting), lines, members)).named;

/**
 * Names the speakers of a transcript, or of its part from the millisecond `start` on. Their voices are to be remembered when it
 * is stored.
 */
export async function nameForGood(
  store: Store,
  meeting: Meeting,
  start: number,
  lines: readonly HeardLine[],
  { known, absent }: HeardMembers,
): Promise<{ named: TranscriptSegment[]; rememberVoices: () => void }> {
  const { named, ...heard } = await nameLines(meeting, peopleOf(store, meeting), lines, { known, absent });
  const rememberVoices = () => {
    const before = store.get(heardVoices, meeting.$id)?.parts.filter((part) => part.start < start) ?? [];
    const part = { start, ...heard, known: [...known], absent };
    store.save(heardVoices, meeting.$id, { parts: [...before, part] });
  };
  return { named, rememberVoices };
}

/** Whether a meeting's linked person is only spoken of in it. */
export const isGuestAbsent = (store: Store, meeting: Meeting): boolean =>
  isOfTypeAboutGuest(store, meeting) ||
  (store.get(heardVoices, meeting.$id)?.parts.some(({ isAboutGuest }) => isAboutGuest) ?? false);

/**
 * Whether it is known whose words a meeting's texts hold: those of its linked person, or of a talk about them. That person is the
 * other side of a call, and whoever leaves a message. Where only one voice is heard, a member dictates. Where the linked person is
 * heard, documents have nothing of what a third one tells.
 */
export function isGuestKnown(store: Store, meeting: Meeting): boolean {
  const { guest, member, invited = [], otherGuests = [] } = peopleOf(store, meeting);
  const isCall = meeting.tags.includes('voicemail') || heldCall(store, meeting.$id);
  if (!guest || isCall || isGuestAbsent(store, meeting)) return true;
  const said = store.get(meetingContents, meeting.$id)?.speechData?.filter(wasSaid) ?? [];
  const speakers = new Set(said.map(({ speaker }) => speaker));
  if (speakers.size === 0 || speakers.has(guest.name)) return true;
  const isOurs = (name: string) => name === '' || name === member || invited.includes(name);
  return otherGuests.length === 0 && [...speakers].every(isOurs);
}

/** People who may speak in a talk under a number. */
export function possibleSpeakers(store: Store, meeting: Meeting, lines: TranscriptSegment[]): string[] {
  const parts = store.get(heardVoices, meeting.$id)?.parts ?? [];
  // The same number stands for different people in parts that were heard apart.
  if (parts.length !== 1) return [];
  const known = new Set(['?', ...parts[0]!.absent, ...lines.map(({ speaker }) => speaker)]);
  return [...new Set(speakersIn(peopleOf(store, meeting)))].filter((name) => !known.has(name));
}

/** Remembers whose voices a model knows. They get their names when speakers are named again. */
export function knowVoices(store: Store, meetingId: string, names: ReadonlyMap<string, string>): void {
  store.update(heardVoices, meetingId, ({ parts }) => ({
    parts: parts.map((part) => {
      const told = part.voices.flatMap(({ who, speaker }): [Who, string][] => {
        const name = names.get(speaker);
        return name ? [[who, name]] : [];
      });
      return { ...part, told: [...(part.told ?? []), ...told] };
    }),
  }));
}

/**
 * Voices of a transcript from before they were remembered. Of a call with two people, the member's side is known by its
 * name.
 */
function guessPart(store: Store, { $id }: Meeting, lines: TranscriptSegment[], member?: string): HeardPart {
  const speakers = [...new Set(lines.filter(wasSaid).flatMap(({ speaker }) => speaker || []))];
  const isCall = heldCall(store, $id) && speakers.length === 2 && speakers.includes(member ?? '');
  const sideOf = (speaker: string) => (speaker === member ? ('member' as const) : ('guest' as const));
  const voices = speakers.map((speaker, index) => ({ who: isCall ? sideOf(speaker) : index + 1, speaker }));
  return { start: 0, voices, known: [], absent: [], isAboutGuest: false };
}

/** Notes that members have changed, quoting people by the names that they have now. The others are written anew. */
async function renameInNotes(
  store: Store,
  meetingId: string,
  notes: MeetingNote[],
  { names, about }: { names: ReadonlyMap<string, string>; about: Parameters<typeof withSpeakers>[2] },
): Promise<MeetingNote[]> {
  return Promise.all(
    notes.map(async (note) => {
      const { combinedNote } = note;
      const isOwn = !combinedNote || isOwnText(store, meetingId, nameOfNote(note), combinedNote);
      return isOwn ? note : { ...note, combinedNote: await withSpeakers(combinedNote, names, about) };
    }),
  );
}

/** All by which a meeting's speakers are named. Undefined where there is no transcript, or one that people have changed. */
function talkToName(store: Store, meetingId: string) {
  const meeting = store.get(meetings, meetingId);
  const { speechData, meetingNotes } = store.get(meetingContents, meetingId) ?? {};
  if (!meeting || !speechData || !isOwnText(store, meetingId, 'transcript', JSON.stringify(speechData)))
    return undefined;
  const people = peopleOf(store, meeting);
  const { parts } = store.get(heardVoices, meetingId) ?? {
    parts: [guessPart(store, meeting, speechData, people.member)],
  };
  return { tags: meeting.tags, speechData, meetingNotes: meetingNotes ?? [], people, parts };
}

type TalkToName = NonNullable<ReturnType<typeof talkToName>>;

/** The same talk with the names that its speakers have now. */
async function nameTalk({ tags, speechData, people, parts }: TalkToName) {
  const placesOf = ({ start }: HeardPart, index: number) => {
    const end = parts[index + 1]?.start ?? Number.POSITIVE_INFINITY;
    return speechData.flatMap((line, place) =>
      wasSaid(line) && line.start >= start && line.start < end ? [place] : [],
    );
  };
  const renamed = [...speechData];
  const newParts = await Promise.all(
    parts.map(async (part, index) => {
      const places = placesOf(part, index);
      const whoOf = new Map(part.voices.map(({ who, speaker }) => [speaker, who]));
      const lines = places.map(
        (place): HeardLine => ({ ...speechData[place]!, who: whoOf.get(speechData[place]!.speaker) }),
      );
      const { absent, told = [] } = part;
      const known = new Map([...told.filter(([, name]) => speakersIn(people).includes(name)), ...part.known]);
      const { named, ...heard } = await nameLines({ tags }, people, lines, { known, absent });
      for (const [at, place] of places.entries()) renamed[place] = named[at]!;
      return { ...part, ...heard };
    }),
  );
  const names = parts.flatMap(({ voices }, index) =>
    voices.map(({ who, speaker }): [string, string] => {
      const now = newParts[index]!.voices.find((voice) => voice.who === who);
      return [speaker, now?.speaker ?? speaker];
    }),
  );
  const isSame =
    isDeepStrictEqual(renamed, speechData) &&
    newParts.every((part, index) => isAboutCandidate(part) === isAboutCandidate(parts[index]!));
  const about = {
    isGuestAbsent: people.isAboutGuest || newParts.some(({ isAboutGuest }) => isAboutGuest),
    isContact: people.guest?.isCandidate === false,
  };
  return { renamed, newParts, names: new Map(names), about, isSame };
}

/**
 * Names the speakers of a transcript again, as its meeting's type or linked record may tell more than when it was written.
 * Tells whether that has changed what notes tell of them, also to `follow`, whose changes are stored with the names. What
 * people have written themselves stays.
 */
export async function renameSpeakers(
  store: Store,
  meetingId: string,
  follow = (_isChanged: boolean) => {},
): Promise<boolean> {
  for (;;) {
    const talk = talkToName(store, meetingId);
    const now = talk && (await nameTalk(talk));
    const isChanged = now !== undefined && !now.isSame;
    const meetingNotes = talk && isChanged && (await renameInNotes(store, meetingId, talk.meetingNotes, now));
    const isStored = store.transaction(() => {
      // Somebody may have changed any of it meanwhile.
      if (!isDeepStrictEqual(talkToName(store, meetingId), talk)) return false;
      if (now) store.save(heardVoices, meetingId, { parts: now.newParts });
      if (meetingNotes) {
        store.update(meetingContents, meetingId, { speechData: now.renamed, meetingNotes });
        rememberOwnTexts(store, meetingId, [['transcript', JSON.stringify(now.renamed)]]);
      }
      follow(isChanged);
      return true;
    });
    if (isStored) return isChanged;
  }
}

/** Has the speakers named again. Until `nameAgain` has done so, the meeting's linked record gets nothing that quotes them. */
export function nameLater(store: Store, meetingId: string): void {
  if (store.get(meetingContents, meetingId)?.speechData?.some(wasSaid))
    store.save(unnamedMeetings, meetingId, {});
}

/** Names the speakers again. Whatever quotes them is taken back from records where that changes it, written anew, and sent then. */
export const nameAgain = (store: Store, meetingId: string): Promise<void> =>
  inTurn(`names in ${meetingId}`, async () => {
    if (!store.get(unnamedMeetings, meetingId)) return;
    await renameSpeakers(store, meetingId, (isChanged) => {
      store.remove(unnamedMeetings, meetingId);
      if (isChanged) writeLater(store, meetingId, 'summarize');
      settleRecords(store, meetingId, { isWrong: isChanged });
    });
  });

/** Names the speakers of meetings where that was prevented, as by a stop of the service. */
export async function resumeNaming(store: Store): Promise<void> {
  for (const { $id } of store.find(unnamedMeetings))
    await workForOwner(store, $id, () => nameAgain(store, $id));
}
