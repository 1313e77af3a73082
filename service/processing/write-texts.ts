import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { writeFirstDocuments } from '../documents/deliver.ts';
import { readNewAttachments, writeAttachmentsNote } from '../meetings/attached-documents.ts';
import {
  dueTexts,
  retryRefused,
  WRITING_STATUSES,
  type WritingStatus,
  writeLater,
} from '../meetings/due-texts.ts';
import { meetings } from '../meetings/meetings.ts';
import { renameSpeakers } from '../meetings/name-speakers.ts';
import { readTalk } from '../meetings/pass-on-talk.ts';
import { settleRecords } from '../meetings/settle-records.ts';
import { ModelFailure, type Models } from '../models/model-server.ts';
import { isDiskFull } from '../server/disk-full.ts';
import { inTurn } from '../server/in-turn.ts';
import { letOthersWork } from '../server/let-others-work.ts';
import type { Service } from '../server/routing.ts';
import { LATE_TRANSCRIPT, REFUSED_TRANSCRIPT } from '../transcripts/notices.ts';
import { resumeAnnouncing, tellOnceWritten } from './announce-meeting.ts';
import { fillPersonFields } from './fill-person-fields.ts';
import { discardOnceHeard } from './keep-recording.ts';
import { LateWriter } from './late-writer.ts';
import { predictType } from './predict-type.ts';
import { rememberPromises } from './remember-promises.ts';
import { replaceMadeUpName } from './replace-made-up-name.ts';
import { writeNotes } from './write-notes.ts';
import { writeTranscript } from './write-transcript.ts';

/** Limit for the models while a meeting is processed, since people wait for its page. */
const LONGEST_WAIT_MS = 5 * 60_000;

type Step = (service: Service & Models, meeting: Meeting) => unknown;

/** Steps that write each state's texts. All can run again, for a service that stopped in between. */
const STEPS: Record<WritingStatus, Step[]> = {
  transcrpt: [(service, { $id }) => writeTranscript(service, $id)],
  summarize: [
    predictType,
    // The type may tell who can't have spoken.
    ({ store }, { $id }) => renameSpeakers(store, $id),
    (service, { $id }) => readNewAttachments(service, $id),
    (service, meeting) => writeNotes(service, meeting),
    (service, { $id }) => writeAttachmentsNote(service, $id),
  ],
  'doc-gen': [
    replaceMadeUpName,
    ({ store }, { $id }) => readTalk(store, $id),
    writeFirstDocuments,
    ({ store }, { $id }) => settleRecords(store, $id),
    fillPersonFields,
    rememberPromises,
    (service, meeting) => inTurn(meeting.$id, () => discardOnceHeard(service, meeting)),
  ],
};

async function write(service: Service & Models, meeting: Meeting, status: WritingStatus): Promise<void> {
  for (const step of STEPS[status]) {
    // With long texts, each step takes a while.
    await letOthersWork();
    await step(service, meeting);
  }
}

export const isWriting = (status: MeetingStatus): status is WritingStatus =>
  WRITING_STATUSES.some((one) => one === status);

/** Writes a state's texts as well as it goes without a model. `notice` stands in the transcript's place. */
function writeByRules(service: Service, meeting: Meeting, status: WritingStatus, notice: string) {
  const settings = { ...service.settings, speechModel: undefined, languageModel: undefined };
  const plain = { ...service, settings };
  return status === 'transcrpt' ? writeTranscript(plain, meeting.$id, notice) : write(plain, meeting, status);
}

/** Writes the texts of a meeting's state. What a model can't write now, it is asked for again later. */
export async function writeTexts(service: Service, meeting: Meeting, status: WritingStatus): Promise<void> {
  const { store } = service;
  const { $id } = meeting;
  // Texts made from one that is still due would have to be written again.
  if (store.get(dueTexts, $id)?.isOnlyNew === false) {
    return writeByRules(service, meeting, status, LATE_TRANSCRIPT);
  }
  try {
    await write({ ...service, deadline: Date.now() + LONGEST_WAIT_MS }, meeting, status);
  } catch (error) {
    if (isDiskFull(error)) throw error;
    if (!(error instanceof ModelFailure)) console.error(`A text of meeting ${$id} can't be written:`, error);
    writeLater(store, $id, status);
    await writeByRules(service, meeting, status, LATE_TRANSCRIPT);
  }
}

/** Writes the first of the texts that a completed meeting still lacks. Fails when a model gives none. */
async function writeDueText(service: Service, meetingId: string, byRules = false): Promise<void> {
  const { store } = service;
  const due = store.get(dueTexts, meetingId);
  const meeting = store.get(meetings, meetingId);
  if (!due || !meeting) return;
  if (byRules) await writeByRules(service, meeting, due.from, REFUSED_TRANSCRIPT);
  else if (due.isOnlyNew) {
    // A type that is chosen after the meeting brings documents along with its notes.
    await writeNotes(service, meeting, true);
    await writeFirstDocuments(service, meeting, true);
    settleRecords(store, meetingId);
    await writeAttachmentsNote(service, meetingId);
  } else await write(service, meeting, due.from);
  store.transaction(() => {
    const { from, $updatedAt } = store.get(dueTexts, meetingId) ?? due;
    // Something may have become due meanwhile.
    if (from !== due.from || $updatedAt !== due.$updatedAt) return;
    const next = due.isOnlyNew ? undefined : WRITING_STATUSES[WRITING_STATUSES.indexOf(from) + 1];
    if (next) store.update(dueTexts, meetingId, { from: next, refusals: 0, notBefore: 0 });
    else store.remove(dueTexts, meetingId);
  });
  // Documents that members have changed return to their record only when no others are due.
  if (!store.get(dueTexts, meetingId)) settleRecords(store, meetingId);
  tellOnceWritten(service, meetingId);
}

/** Goes on without the text that a model refuses: notes can be written without a transcript, nothing without notes. */
async function giveUp(service: Service, meetingId: string, isRefused: boolean): Promise<void> {
  const { store } = service;
  const due = store.get(dueTexts, meetingId);
  const meeting = store.get(meetings, meetingId);
  if (!due || !meeting) return;
  const isTranscript = due.from === 'transcrpt';
  if (isTranscript && isRefused) return writeDueText(service, meetingId, true);
  // What is wrong with the computer says nothing about the sound, which is heard after the next start.
  const rest =
    due.isOnlyNew || isTranscript ? [] : WRITING_STATUSES.slice(WRITING_STATUSES.indexOf(due.from));
  for (const status of rest) await writeByRules(service, meeting, status, REFUSED_TRANSCRIPT);
  store.update(dueTexts, meetingId, { isGivenUp: true });
  tellOnceWritten(service, meetingId);
}

/**
 * Begins to write what completed meetings lack, now and later. Transcripts take long, so they have a writer of their
 * own. Gives a function that ends it.
 */
export function startLateWriters(service: Service): () => void {
  const writers = ([['transcrpt'], ['summarize', 'doc-gen']] as const).map(
    (texts) =>
      new LateWriter({
        store: service.store,
        texts,
        write: (meetingId) => writeDueText(service, meetingId),
        giveUp: (meetingId, isRefused) => giveUp(service, meetingId, isRefused),
      }),
  );
  // Each look also finds what was restored since.
  const telling = setInterval(() => resumeAnnouncing(service), 1000).unref();
  retryRefused(service.store);
  for (const writer of writers) writer.start();
  return () => {
    clearInterval(telling);
    for (const writer of writers) writer.stop();
  };
}
