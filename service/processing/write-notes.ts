import type { Meeting } from '../../src/meetings/meeting.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { hasText } from '../../src/ui/text.ts';
import { dueTexts } from '../meetings/due-texts.ts';
import { meetingContents } from '../meetings/meetings.ts';
import {
  forgetTextsLeft,
  isOwnText,
  keepTextLeft,
  nameOfNote,
  promptOf,
  rememberOwnTexts,
  textLeft,
  wasWritten,
} from '../meetings/own-texts.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { eachForItself, textsAtOnce } from '../models/each-for-itself.ts';
import type { Models } from '../models/model-server.ts';
import { rewriteNotes } from '../notes/notes.ts';
import { letOthersWork } from '../server/let-others-work.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { mergeSent } from '../texts/merge-sent.ts';
import { saysNothing } from '../writing/reading/empty-notes.ts';
import { writeNote } from '../writing/tasks.ts';

/** Material that a model wrote a note from. While that is the same, it isn't asked for the note again. */
const sourceOf = (store: Store, meetingId: string, note: MeetingNote): [name: string, text: string] => [
  `source of ${nameOfNote(note)}`,
  JSON.stringify([store.get(meetingContents, meetingId)?.speechData, note.manualNote, note.prompt]),
];

/** What members have typed, and then what the service writes, like words that were typed during the meeting. */
async function joinChange(left: string | null, changed: string, written: string): Promise<string> {
  const typed = saysNothing(left) ? changed.replace(left!, '') : changed;
  if (!hasText(typed)) return written;
  if (saysNothing(written)) return typed;
  const isFirst = !hasText(left ?? '') || saysNothing(left);
  return isFirst ? typed + written : (await mergeSent([left!], changed, written)).text;
}

/** Writes one of the notes, unless a member has. Tells whether it has changed. */
async function writeOneNote(
  service: Service & Models,
  meeting: Meeting,
  before: MeetingNote,
  isDue: (note: MeetingNote) => boolean,
): Promise<boolean> {
  const { store, settings } = service;
  const meetingId = meeting.$id;
  let text: string | undefined;
  let written = '';
  let source: [name: string, text: string] | undefined;
  await rewriteNotes(
    store,
    meetingId,
    async (note) => {
      source = settings.languageModel && sourceOf(store, meetingId, note);
      written = await writeNote(service, note, teamTextsOf(store, meeting));
      const left = textLeft(store, meetingId, note);
      const isChanged = left !== note.combinedNote;
      text = isChanged ? await joinChange(left, note.combinedNote ?? '', written) : written;
      return { ...note, combinedNote: text };
    },
    (note) => note.$id === before.$id && isDue(note),
  );
  const notes = store.get(meetingContents, meetingId)?.meetingNotes;
  const isThere = notes?.some((note) => note.$id === before.$id && note.combinedNote === text);
  if (text === undefined || !isThere) return false;
  rememberOwnTexts(store, meetingId, [
    [nameOfNote(before), written],
    promptOf(before),
    ...(source ? [source] : []),
  ]);
  if (text !== written) keepTextLeft(store, meetingId, before, written);
  return text !== before.combinedNote;
}

/**
 * Writes the notes that are not there yet, and anew those that are still as the service wrote them from another prompt or,
 * unless `isOnlyNew`, transcript. What a model wrote is left to a model. Tells whether any is new.
 */
export async function writeNotes(
  service: Service & Models,
  meeting: Meeting,
  isOnlyNew = false,
): Promise<boolean> {
  const { store, settings } = service;
  const { $id } = meeting;
  const isDue = (note: MeetingNote) => {
    const left = textLeft(store, $id, note);
    // Typed words go to people's records, so they are not mixed with a sample.
    if (meeting.hasSampleTalk && left !== note.combinedNote && hasText(note.combinedNote ?? '')) return false;
    if (left === null) return true;
    if (!isOwnText(store, $id, nameOfNote(note), left)) return false;
    const source = sourceOf(store, $id, note);
    if (!settings.languageModel && wasWritten(store, $id, source[0])) return false;
    const prompt = promptOf(note);
    if (wasWritten(store, $id, prompt[0]) && !isOwnText(store, $id, ...prompt)) return true;
    return !isOnlyNew && !(settings.languageModel && isOwnText(store, $id, ...source));
  };
  const notes = store.get(meetingContents, $id)?.meetingNotes ?? [];
  let isAnyNew = false;
  const write = async (note: MeetingNote) => {
    // Each note reads and stores all of the meeting's texts, which takes a while after a long meeting.
    await letOthersWork();
    if (await writeOneNote(service, meeting, note, isDue)) isAnyNew = true;
  };
  await eachForItself(notes, write, textsAtOnce(service));
  // From now on, what members change stays as they leave it.
  const due = store.get(dueTexts, $id)?.from;
  if (meeting.status === 'completed' ? due !== 'transcrpt' : !due) forgetTextsLeft(store, $id);
  return isAnyNew;
}
