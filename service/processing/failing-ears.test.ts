/*
 * Checks what becomes of a recording when hearing it fails: where the cause lies with the
 * computer, the sound stays and is heard later, while a damaged piece costs only itself. The
 * mocked hearPiece and areEarsMissing play the failures, and the service runs in memory, with its
 * files in the stored map. Three tests end a meeting through endMeeting and read its texts and
 * files; the last drives listen directly with a made-up recording. All share one store and the
 * same mocks, so each test sets the answers it needs.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { areEarsMissing, hearPiece, PieceFailure } from '../hearing/ears.ts';
import { listen } from '../hearing/listen.ts';
import { dueTexts } from '../meetings/due-texts.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { ModelFailure } from '../models/model-server.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { recordingName } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { BUILT_IN } from '../server/settings.ts';
import { type Heard, NOTHING_HEARD } from '../transcripts/hear-recording.ts';
import { LATE_TRANSCRIPT, PART_REFUSED } from '../transcripts/notices.ts';
import { hearUnheard } from './unheard.ts';
import { startLateWriters } from './write-texts.ts';

// Only these three are replaced. PieceFailure stays the real class, so the one thrown below is the
// one that the service's own checks know.
vi.mock(import('../hearing/ears.ts'), async (importOriginal) => ({
  ...(await importOriginal()),
  areEarsMissing: vi.fn(() => false),
  hearPiece: vi.fn(),
  prepareEars: vi.fn(),
}));

const { service, store, stored, ask, add } = serviceInMemory();
service.settings.speechModel = BUILT_IN;

/** Ends a meeting with a talk of two and a half minutes, whose owner keeps no recordings. */
async function endMeeting() {
  const anna = add('Contributor');
  const { teamId, $id } = makeMeeting(store, anna);
  // With this preference the files go once the speech is heard, so an empty files() below shows
  // that hearing went through.
  savePreferences(store, memberPreferencesId(teamId, anna.accountId), { discardAudioRecording: true });
  stored.set(recordingName($id, 'local'), readTalk(BROUGHT_TALK));
  await ask(anna, 'POST', endpoints.v1.teams.meetings.finishMeeting(teamId, $id));
  await vi.waitFor(() => expect(store.get(meetings, $id)?.status).toBe('completed'));
  return {
    $id,
    texts: () => store.get(meetingContents, $id)?.speechData?.map(({ text }) => text),
    files: () => [...stored.keys()].filter((name) => name.includes($id)),
  };
}

/**
 * An answer reaches second 60 of its piece, so a talk of 150 seconds takes three pieces, and Hello
 * is expected three times.
 */
const hello = { lines: [{ start: 1, end: 2, text: 'Hello' }], turns: [], isUnclear: false, until: 60 };

it('keeps a recording while the speech model can’t run, although its owner keeps none, and hears it later', async () => {
  vi.mocked(areEarsMissing).mockReturnValue(true);
  const { texts, files } = await endMeeting();
  expect(texts()).toEqual([expect.stringContaining('tried again every few minutes')]);
  expect(files()).not.toEqual([]);

  vi.mocked(areEarsMissing).mockReturnValue(false);
  vi.mocked(hearPiece).mockResolvedValue(hello);
  const stopWriting = startLateWriters(service);
  hearUnheard(service);
  await vi.waitFor(() => expect(files()).toEqual([]));
  stopWriting();
  expect(texts()).toEqual(['Hello', 'Hello', 'Hello']);
});

it('gives no recording up because of the computer: it is heard after the next start', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.mocked(hearPiece).mockRejectedValue(new Error('no space left on device'));
  const { $id, texts, files } = await endMeeting();
  // Starts the count at two failures with no waiting time left, so that giving up comes within the
  // wait below.
  store.update(dueTexts, $id, { failures: 2, notBefore: 0 });
  let stopWriting = startLateWriters(service);
  await vi.waitFor(() => expect(store.get(dueTexts, $id)?.isGivenUp).toBe(true));
  stopWriting();
  expect(texts()).toEqual([LATE_TRANSCRIPT]);
  expect(files()).not.toEqual([]);

  vi.mocked(hearPiece).mockResolvedValue(hello);
  // Starting the writers anew takes up even a text marked as given up, as a restart of the service
  // would.
  stopWriting = startLateWriters(service);
  await vi.waitFor(() => expect(files()).toEqual([]));
  stopWriting();
  expect(texts()).toEqual(['Hello', 'Hello', 'Hello']);
});

it('opens a meeting after half a minute with what is there, while other recordings are being heard', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.mocked(hearPiece).mockImplementation((_, { signal } = {}) => {
    // setImmediate isn't faked, so it still fires, moves the faked timeouts on by 30 seconds and
    // then brings the real ones back.
    setImmediate(() => vi.advanceTimersByTime(30_000).useRealTimers());
    // Never settles by itself, so only an abort can end this hearing.
    return new Promise((_, fail) => signal?.addEventListener('abort', () => fail(signal.reason)));
  });
  const { texts, files } = await endMeeting();
  expect(texts()).toEqual([LATE_TRANSCRIPT]);
  expect(files()).not.toEqual([]);
});

/** Recording of three minutes whose second one can't be read, or ends the process that hears. */
const listenTo = (cut: () => Promise<void>, heard = NOTHING_HEARD) => {
  // Holds the starting state and each later one, so a run that breaks off can hand on how far it
  // got.
  const kept = [heard];
  const recording = {
    duration: 180,
    cut: async (from: number, to: number) => {
      if (from === 60) await cut();
      return { bytes: new Uint8Array(), timeOf: (second: number) => second, hasSides: false, to };
    },
  };
  const listening = listen(recording, heard, (now) => kept.push(now));
  // A run that goes through gives an array of texts, a failed one the last state kept. The loop
  // below tells them apart by that.
  return listening.then(({ lines }) => lines.map(({ text }) => text)).catch(() => kept.at(-1)!);
};

it('loses no more than the piece that is damaged, or with which the process ends again and again', async () => {
  vi.mocked(hearPiece).mockResolvedValue(hello);
  const rest = ['Hello', PART_REFUSED, 'Hello'];
  expect(await listenTo(() => Promise.reject(new ModelFailure(422, 'recording_unreadable')))).toEqual(rest);

  const fail = () => Promise.reject(new PieceFailure());
  let tries = 0;
  // Each round goes on from the state the failed one left. Four runs fail, and the fifth gives the
  // texts.
  for (let heard: unknown = NOTHING_HEARD; !Array.isArray(heard); tries++) {
    heard = await listenTo(fail, heard as Heard);
    if (Array.isArray(heard)) expect(heard).toEqual(rest);
  }
  expect(tries).toBe(5);
});
