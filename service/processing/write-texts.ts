import type { Meeting, MeetingStatus } from '../../src/meetings/meeting.ts';
import { writeFirstDocuments } from '../documents/deliver.ts';
import { readNewAttachments, writeAttachmentsNote } from '../meetings/attached-documents.ts';
import {
  type DueTexts,
  dueTexts,
  FRESH,
  isTextAwaited,
  NEVER,
  retryFailed,
  WRITING_STATUSES,
  type WritingStatus,
  writeLater,
} from '../meetings/due-texts.ts';
import { openTypes } from '../meetings/meeting-type.ts';
import { meetings } from '../meetings/meetings.ts';
import { renameSpeakers } from '../meetings/name-speakers.ts';
import { settleRecords } from '../meetings/settle-records.ts';
import { eachForItself } from '../models/each-for-itself.ts';
import { ModelFailure, type Models } from '../models/model-server.ts';
import { preferencesOf } from '../preferences/preferences.ts';
import { isDiskFull } from '../server/disk-full.ts';
import { everySecond } from '../server/every-second.ts';
import { inTurn } from '../server/in-turn.ts';
import { letOthersWork } from '../server/let-others-work.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { LATE_TRANSCRIPT, REFUSED_TRANSCRIPT } from '../transcripts/notices.ts';
import { resumeAnnouncing, tellOnceWritten } from './announce-meeting.ts';
import { fillPersonFields } from './fill-person-fields.ts';
import { discardOnceHeard } from './keep-recording.ts';
import { nameByModel } from './know-speakers.ts';
import { planRetry, startLateWriter } from './late-writer.ts';
import { predictType } from './predict-type.ts';
import { rememberPromises } from './remember-promises.ts';
import { replaceMadeUpName } from './replace-made-up-name.ts';
import { writeNotes } from './write-notes.ts';
import { writeTranscript } from './write-transcript.ts';

/** Time for which people wait for texts. They see what is there then, and what a slow model still writes follows. */
export const LONGEST_WAIT_MS = 30_000;

type Step = (service: Service & Models, meeting: Meeting) => unknown;

/** Steps that write each state's texts. All can run again, for a service that stopped in between. */
const STEPS: Record<WritingStatus, Step[]> = {
  transcrpt: [(service, { $id }) => writeTranscript(service, $id)],
  summarize: [
    predictType,
    nameByModel,
    // The type may tell who can't have spoken.
    ({ store }, { $id }) => renameSpeakers(store, $id),
    (service, { $id }) => readNewAttachments(service, $id),
    (service, meeting) => writeNotes(service, meeting),
    (service, { $id }) => writeAttachmentsNote(service, $id),
  ],
  'doc-gen': [
    // Notes don't wait for documents.
    ({ store }, { $id }) => settleRecords(store, $id),
    replaceMadeUpName,
    (service, meeting) => writeFirstDocuments(service, meeting),
    ({ store }, { $id }) => settleRecords(store, $id),
    fillPersonFields,
    rememberPromises,
    (service, meeting) => inTurn(meeting.$id, () => discardOnceHeard(service, meeting)),
  ],
};

/** Steps that write only notes and documents that a meeting never had: a type that is chosen afterwards brings some. */
const STEPS_FOR_NEW: Step[] = [
  (service, meeting) => writeNotes(service, meeting, true),
  (service, meeting) => writeFirstDocuments(service, meeting, true),
  ({ store }, { $id }) => settleRecords(store, $id),
  (service, { $id }) => writeAttachmentsNote(service, $id),
];

const write = (service: Service & Models, meeting: Meeting, steps: Step[]): Promise<void> =>
  eachForItself(steps, async (step) => {
    // With long texts, each step takes a while.
    await letOthersWork();
    await step(service, meeting);
  });

export const isWriting = (status: MeetingStatus): status is WritingStatus =>
  WRITING_STATUSES.some((one) => one === status);

/** The service without its models, so that plain rules write. */
const withoutModels = (service: Service): Service => ({
  ...service,
  settings: { ...service.settings, speechModel: undefined, languageModel: undefined },
});

/** Writes what people see until a state's texts are there. Documents wait, since they are sent. */
async function writePreliminary(service: Service, meeting: Meeting, status: WritingStatus): Promise<void> {
  const plain = withoutModels(service);
  if (status === 'transcrpt') await writeTranscript(plain, meeting.$id, LATE_TRANSCRIPT);
  else if (status === 'summarize') await write(plain, meeting, STEPS.summarize);
}

/**
 * Writes the texts of a meeting's state while people wait for its page. What a model hasn't written by the deadline, it
 * writes afterwards.
 */
export async function writeTexts(
  service: Service,
  meeting: Meeting,
  status: WritingStatus,
  deadline: number,
): Promise<void> {
  const { store } = service;
  const { $id } = meeting;
  // Texts made from one that is still due would have to be written again.
  const due = store.get(dueTexts, $id);
  if (due && !due.isOnlyNew) return writePreliminary(service, meeting, status);
  try {
    await write({ ...service, deadline }, meeting, STEPS[status]);
  } catch (error) {
    if (isDiskFull(error)) throw error;
    writeLater(store, $id, status);
    // Whoever is only slow hasn't failed.
    if (Date.now() < deadline) planRetry(store, $id, error);
    await writePreliminary(service, meeting, status);
  }
}

/** Goes on to the next of the texts that a meeting lacks. Those that a model has refused come last. */
async function finishDue(service: Service, due: DueTexts, refused = due.refused): Promise<void> {
  const { store } = service;
  const { $id: meetingId, from, isOnlyNew, $updatedAt } = due;
  store.transaction(() => {
    const now = store.get(dueTexts, meetingId);
    // Something may have become due meanwhile.
    if (now?.from !== from || now.$updatedAt !== $updatedAt) return;
    const next = isOnlyNew ? undefined : WRITING_STATUSES[WRITING_STATUSES.indexOf(from) + 1];
    if (next) store.update(dueTexts, meetingId, { ...FRESH, from: next, refused });
    else if (refused) store.update(dueTexts, meetingId, { ...refused, isGivenUp: true, refused: undefined });
    else store.remove(dueTexts, meetingId);
  });
  // Documents that members have changed return to their record only when no others are due.
  if (!isTextAwaited(store, meetingId)) settleRecords(store, meetingId);
  await tellOnceWritten(service, meetingId);
}

/** Whether a meeting may still get its type, and other notes with that, from what was said. */
const isTypeToCome = (store: Store, { $id, teamId }: Meeting): boolean =>
  store.get(openTypes, $id) !== undefined &&
  String(preferencesOf(store, teamId).isMeetingTypeAutoAssignPredictionEnabled) === 'true';

/** Writes the first of the texts that a completed meeting still lacks. */
async function writeDueText(service: Service, meetingId: string): Promise<void> {
  const due = service.store.get(dueTexts, meetingId);
  const meeting = service.store.get(meetings, meetingId);
  if (!due || !meeting) return;
  await write(service, meeting, due.isOnlyNew ? STEPS_FOR_NEW : STEPS[due.from]);
  // People have waited for the transcript, and needn't wait for a model, too.
  const isModelNext = due.from === 'transcrpt' && service.settings.languageModel !== undefined;
  if (isModelNext && !isTypeToCome(service.store, meeting)) {
    await writePreliminary(service, meeting, 'summarize');
  }
  await finishDue(service, due);
}

/**
 * Has plain rules write what a model hasn't, so that it can be sent. Notes can be written without a transcript. One that
 * has refused a text still writes the others. It isn't asked for that one again before the next start, which may bring
 * another model.
 */
async function giveUp(service: Service, meetingId: string, error: unknown): Promise<void> {
  const { store } = service;
  const due = store.get(dueTexts, meetingId);
  const meeting = store.get(meetings, meetingId);
  if (!due || !meeting) return;
  const plain = withoutModels(service);
  const mayEnd = error instanceof ModelFailure && error.mayEnd;
  // What is wrong with the computer says nothing about the sound.
  if (due.from === 'transcrpt' && error instanceof ModelFailure && !mayEnd) {
    await writeTranscript(plain, meetingId, REFUSED_TRANSCRIPT);
    return finishDue(service, due);
  }
  const isOfText = due.from !== 'transcrpt' && error instanceof ModelFailure && !error.isOfServer;
  const steps =
    isOfText || due.from === 'doc-gen' ? STEPS[due.from] : [...STEPS.summarize, ...STEPS['doc-gen']];
  await write(plain, meeting, due.isOnlyNew ? STEPS_FOR_NEW : steps).catch((reason) => {
    if (isDiskFull(reason)) throw reason;
    console.error(`Meeting ${meetingId} does without a text:`, reason);
  });
  if (isOfText) {
    const { from, failures, advice } = due;
    const notBefore = mayEnd ? due.notBefore : NEVER;
    return finishDue(service, due, due.refused ?? { from, failures, notBefore, advice });
  }
  store.update(dueTexts, meetingId, { isGivenUp: true, ...(!mayEnd && { notBefore: NEVER }) });
  settleRecords(store, meetingId);
  await tellOnceWritten(service, meetingId);
}

/** Begins to write what completed meetings lack, now and later. Gives a function that ends it. */
export function startLateWriters(service: Service): () => void {
  const { store } = service;
  let isFirst = true;
  const tell = () => {
    if (isFirst) retryFailed(store);
    isFirst = false;
    // Each look also finds what was restored since.
    return resumeAnnouncing(service);
  };
  const stops = [everySecond(tell)];
  // Transcripts take long, and what fails may fail for ever: neither holds anything else up.
  for (const texts of [['transcrpt'], ['summarize', 'doc-gen']] as const) {
    for (const isRetrying of [false, true]) {
      const write = (meetingId: string) => writeDueText(service, meetingId);
      const doWithout = (meetingId: string, error: unknown) => giveUp(service, meetingId, error);
      stops.push(startLateWriter({ store, texts, isRetrying, write, giveUp: doWithout }));
    }
  }
  return () => {
    for (const stop of stops) stop();
  };
}
