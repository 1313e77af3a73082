import { isDeepStrictEqual } from 'node:util';
import { array, number, object, string } from 'yup';
import { LONGEST_REWRITE_PROMPT } from '../../src/core/text-limits.ts';
import { DETAIL_BUTTONS } from '../../src/meeting-types/note-category.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import type { SavedNote } from '../../src/notes/notes.ts';
import { hasText } from '../../src/ui/text.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { areNotesDue } from '../meetings/due-texts.ts';
import { holdMeeting, SENDING_MS } from '../meetings/held-meetings.ts';
import type { MeetingContext } from '../meetings/meeting-access.ts';
import { meetingContents, nameOfMeeting } from '../meetings/meetings.ts';
import { isOwnText, keepTextLeft, nameOfNote, rememberOwnTexts, textLeft } from '../meetings/own-texts.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { refuseTooLong } from '../meetings/text-limit.ts';
import type { Models } from '../models/model-server.ts';
import { later } from '../server/later.ts';
import { letOthersWork } from '../server/let-others-work.ts';
import { type MailText, sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import { Refusal } from '../server/refusal.ts';
import type { Sends } from '../server/routing.ts';
import { someOf } from '../server/some-of.ts';
import type { Store } from '../server/store.ts';
import { mergeSent } from '../texts/merge-sent.ts';
import { readableText } from '../texts/tasks.ts';
import { saysNothing } from '../writing/reading/empty-notes.ts';
import { keepMark, withoutKeptParts } from '../writing/reading/kept-parts.ts';
import { restyle, rewrite, typedNote } from '../writing/tasks.ts';

/** Changes the stored notes of a meeting. */
export function changeNotes(
  store: Store,
  meetingId: string,
  change: (notes: MeetingNote[]) => MeetingNote[],
): void {
  store.update(meetingContents, meetingId, ({ meetingNotes }) => ({
    meetingNotes: change(meetingNotes ?? []),
  }));
}

/** Rewrites notes, which may take a while. Notes that somebody changes meanwhile are written once more. */
export async function rewriteNotes(
  store: Store,
  meetingId: string,
  write: (note: MeetingNote) => Promise<MeetingNote>,
  isWanted: (note: MeetingNote) => boolean = () => true,
): Promise<void> {
  let open = (store.get(meetingContents, meetingId)?.meetingNotes ?? []).filter(isWanted);
  while (open.length > 0) {
    const before = new Map(open.map((note) => [note.$id, note]));
    const after = new Map((await Promise.all(open.map(write))).map((note) => [note.$id, note]));
    // All of the meeting's texts are stored with them, which takes a while where they are long.
    await letOthersWork();
    const overtaken: MeetingNote[] = [];
    changeNotes(store, meetingId, (notes) =>
      notes.map((note) => {
        const written = after.get(note.$id);
        if (!written || isDeepStrictEqual(note, before.get(note.$id))) return written ?? note;
        if (isWanted(note)) overtaken.push(note);
        return note;
      }),
    );
    open = overtaken;
  }
}

/** Rewrites the note with this id. */
export async function rewriteNote(
  store: Store,
  meetingId: string,
  noteId: string,
  write: (note: MeetingNote) => Promise<MeetingNote>,
): Promise<void> {
  const notes = store.get(meetingContents, meetingId)?.meetingNotes ?? [];
  if (!notes.some(({ $id }) => $id === noteId)) throw new Refusal(404, 'note_not_found');
  await rewriteNotes(store, meetingId, write, ({ $id }) => $id === noteId);
}

/**
 * Note with words that were typed after it was written. They replace the typed text that they correct. If
 * members have changed that text in the note, both stay.
 */
async function addLateWords(note: MeetingNote, manualNote: string): Promise<string> {
  const written = note.combinedNote ?? '';
  if (manualNote === note.manualNote) return written;
  const before = await typedNote(note);
  const now = await typedNote({ ...note, manualNote });
  return before && written.includes(before) ? written.replace(before, () => now) : written + now;
}

/** Remembers a changed note as the service's own when its words were, so that it may still be rewritten. */
export function keepOwn(
  store: Store,
  meetingId: string,
  before: MeetingNote,
  after: MeetingNote,
): MeetingNote {
  const name = nameOfNote(before);
  if (isOwnText(store, meetingId, name, before.combinedNote ?? '')) {
    rememberOwnTexts(store, meetingId, [[name, after.combinedNote ?? '']]);
  }
  return after;
}

interface SentTexts {
  manualNote?: string;
  combinedNote?: string;
  /**
   * Texts that the sent one may replace: the stored one first, then those that were sent without an answer.
   */
  basis?: string[];
}

/** The texts to be stored: what somebody else has written since one was begun is merged with it. */
async function mergeStored(note: MeetingNote, { basis = [], ...texts }: SentTexts) {
  const merged = await Promise.all(
    Object.entries(texts).map(async ([kind, text]) => {
      const stored = note[kind as keyof typeof texts] ?? '';
      return { kind, ...(await mergeSent(basis, text, stored)) };
    }),
  );
  const changes: Partial<MeetingNote> = Object.fromEntries(merged.map(({ kind, text }) => [kind, text]));
  return { changes, isDisputed: merged.some(({ isDisputed }) => isDisputed) };
}

const someTexts = object({
  manualNote: string(),
  combinedNote: string(),
  basis: array(string().defined()),
}).test(...someOf('manualNote', 'combinedNote'));

/** Changes the sent texts of one note, and answers with the note as it is then. */
export async function updateNote({
  store,
  caller,
  meeting,
  params,
  body,
}: MeetingContext<'{meetingNoteId}'> & Sends<typeof someTexts>): Promise<SavedNote | undefined> {
  const sent = await body(someTexts);
  holdMeeting(meeting.$id, caller.account.$id, SENDING_MS);
  let answer: SavedNote | undefined;
  await rewriteNote(store, meeting.$id, params.meetingNoteId, async (note) => {
    const { changes, isDisputed } = await mergeStored(note, sent);
    for (const kind of ['manualNote', 'combinedNote'] as const) {
      refuseTooLong(store, meeting.$id, note[kind] ?? '', changes[kind] ?? '');
    }
    let after = { ...note, ...changes };
    if (changes.combinedNote != null && areNotesDue(store, meeting)) {
      // What the service is going to write joins the changed text.
      keepTextLeft(store, meeting.$id, note, textLeft(store, meeting.$id, note));
    }
    const isLate = !isLive(meeting) && changes.manualNote != null;
    // A note that is still due will be written from these words anyway.
    const isDue = note.combinedNote === null && areNotesDue(store, meeting);
    if (isLate && !isDue) {
      after = { ...after, combinedNote: await addLateWords(note, changes.manualNote ?? ''), ...changes };
      keepOwn(store, meeting.$id, note, after);
    }
    answer = { ...after, ...(isDisputed && { isDisputed }) };
    return after;
  });
  return answer;
}

/** Note in the style of its detail level. Notes that are only typed by hand keep their form. */
export async function styled(models: Models, note: MeetingNote): Promise<MeetingNote> {
  if (note.manualOnly) return note;
  const before = note.combinedNote ?? '';
  if (saysNothing(before)) return note;
  return { ...note, combinedNote: keepMark(before, await restyle(models, before, note.detailLevel)) };
}

const STYLES = DETAIL_BUTTONS.map(({ value }) => value);

const aDetailLevel = object({ detailLevel: number().oneOf(STYLES).required() });

export async function changeDetailLevel(context: MeetingContext & Sends<typeof aDetailLevel>): Promise<void> {
  const { detailLevel } = await context.body(aDetailLevel);
  const { store, meeting } = context;
  store.update(meetingContents, meeting.$id, { noteStyle: detailLevel });
  await rewriteNotes(store, meeting.$id, async (note) =>
    keepOwn(store, meeting.$id, note, await styled(context, { ...note, detailLevel })),
  );
}

const aPrompt = object({
  noteCategories: array(object({ name: string().defined(), note: string().defined() }).required()).required(),
  prompt: string().trim().required().max(LONGEST_REWRITE_PROMPT),
});

/** Answers with the rewritten notes, which the member may then store. */
export async function followPrompt({ body, ...context }: MeetingContext & Sends<typeof aPrompt>) {
  const { noteCategories, prompt } = await body(aPrompt);
  const written = noteCategories.filter(({ note }) => !saysNothing(note));
  if (written.length === 0) throw new Refusal(422, 'prompt_changed_nothing');
  const texts = written.map(({ note }) => note);
  const talk = teamTextsOf(context.store, context.meeting);
  return later(context, async (patient) => {
    const rewritten = await rewrite(patient, texts, prompt, talk);
    return noteCategories.map((category) => {
      const { name, note } = category;
      return { name, note: keepMark(note, rewritten[written.indexOf(category)] ?? note) };
    });
  });
}

async function notesMail(store: Store, meeting: Meeting): Promise<MailText> {
  const notes = withoutKeptParts(store.get(meetingContents, meeting.$id)?.meetingNotes).filter(
    ({ combinedNote }) => hasText(combinedNote) && !saysNothing(combinedNote),
  );
  const texts = notes.map(async ({ name, combinedNote }) => `${name}\n${await readableText(combinedNote)}`);
  return mailTexts.notes(nameOfMeeting(meeting), (await Promise.all(texts)).join('\n\n'));
}

/** Mails the written notes to the caller. */
export async function mailNotes({ store, caller, meeting }: MeetingContext): Promise<void> {
  if (meeting.private) throw new Refusal(403, 'forbidden');
  const mail = await notesMail(store, meeting);
  if (!mail.text) throw new Refusal(409, 'notes_empty');
  sendMail(store, { to: caller.account.email, ...mail });
}

/**
 * Mail with the notes of an ended meeting for its owner. A meeting type decides for its meetings; the words of a voicemail are
 * mailed anyway.
 */
export async function firstNotesMail(store: Store, meeting: Meeting): Promise<MailText | undefined> {
  const type = store.get(meetingTypes, meeting.meetingTypeId ?? '');
  const isMailed = type ? type.noteTemplate?.email : !meeting.tags.includes('voicemail');
  // Notes of private meetings aren't mailed, as their page says, and a sample talk stays here.
  if (!isMailed || meeting.private || meeting.hasSampleTalk) return undefined;
  const mail = await notesMail(store, meeting);
  return mail.text ? mail : undefined;
}
