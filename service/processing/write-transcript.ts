import { BufferTarget } from 'mediabunny';
import { listen } from '../hearing/listen.ts';
import type { Talk } from '../hearing/settle-speakers.ts';
import { tellSpeakers } from '../hearing/tell-speakers.ts';
import { countriesOf } from '../meetings/countries.ts';
import { meetingContents, meetings } from '../meetings/meetings.ts';
import { type HeardMembers, nameForGood } from '../meetings/name-speakers.ts';
import { isOwnText, rememberOwnTexts } from '../meetings/own-texts.ts';
import { ModelFailure, type Models } from '../models/model-server.ts';
import { cutRecording, DECODED } from '../recordings/cut-recording.ts';
import { type FinishedRecording, recordings } from '../recordings/recordings.ts';
import { readSampleTranscript } from '../recordings/sample-talk.ts';
import { isOutOfMemory } from '../server/out-of-memory.ts';
import type { Service } from '../server/routing.ts';
import { BUILT_IN } from '../server/settings.ts';
import { spellAmerican } from '../transcripts/american-spelling.ts';
import { type Heard, type HeardLine, hearRecording } from '../transcripts/hear-recording.ts';
import { notice, wasSaid } from '../transcripts/notices.ts';
import { mendSpellings } from '../vocabulary/mend-spellings.ts';
import { termsOf } from '../vocabulary/vocabulary.ts';
import { endLiveHearing } from './hear-live-meetings.ts';
import { knowVoices } from './know-voices.ts';
import { hearSounds, recallHeard, rememberHeard } from './known-sound.ts';
import { TurnOver } from './late-writer.ts';
import { speechHints } from './speech-hints.ts';
import { DEAF, unheardMeetings, whyUnheard } from './unheard.ts';

/** Time for which one recording is heard before others have their turn. */
const TURN_MS = 2 * 60_000;

async function hear(
  { store, files, ...models }: Service,
  meetingId: string,
  { name: file, duration, sides, sounds }: FinishedRecording,
): Promise<Talk> {
  const isBuiltIn = models.settings.speechModel === BUILT_IN;
  const turn = new AbortController();
  const turnEnd = setTimeout(() => turn.abort(new TurnOver()), TURN_MS);
  const cutInto = async (formats: typeof DECODED | undefined, from: number, to: number) => {
    const target = new BufferTarget();
    try {
      const piece = await cutRecording(files, file, { from, to, sides }, () => target, formats);
      return piece && { ...piece, bytes: new Uint8Array(target.buffer!) };
    } catch (error) {
      if (!(await files.exists(file))) throw error;
      console.warn(`A part of ${file} can't be read:`, error);
      throw isOutOfMemory(error)
        ? new ModelFailure(503, 'model_away', 'out_of_memory')
        : new ModelFailure(422, 'recording_unreadable');
    }
  };
  const meeting = store.get(meetings, meetingId);
  const terms = meeting && termsOf(store, meeting.teamId);
  const forEars = { duration, cut: cutInto.bind(undefined, DECODED), terms, signal: turn.signal };
  const recording = isBuiltIn ? forEars : { ...forEars, cut: cutInto.bind(undefined, undefined) };
  const keep = async (heard: Heard) => {
    await rememberHeard(store, meetingId, recording, heard);
    // The built-in model begins no other piece then, and what it has begun is kept.
    if (!isBuiltIn && heard.until < duration) turn.signal.throwIfAborted();
  };
  try {
    await endLiveHearing(meetingId);
    const before = await recallHeard(store, meetingId, recording);
    await keep(before);
    if (isBuiltIn) {
      const isHeard = before.until >= duration || !sounds;
      const heard = isHeard ? before : await hearSounds(store, { ...forEars, meetingId, sounds }, keep);
      return await listen(recording, heard, keep);
    }
    const hints = meeting && (await speechHints(store, meeting));
    const lines = await hearRecording(models, recording, before, keep, hints);
    // Where all was heard before, a turn lasts as long as this takes, or it would begin anew for ever.
    const signal = before.until < duration ? turn.signal : undefined;
    return await tellSpeakers({ ...forEars, signal }, lines);
  } finally {
    clearTimeout(turnEnd);
  }
}

/** Recordings that are being heard, by the names of their files. */
const underWay = new Map<string, Promise<Talk>>();

/**
 * Hears a recording, or waits for whoever is hearing it already. After the deadline that goes on, for whoever asks next: a slow
 * server would have to begin anew.
 */
async function hearInTime(
  { deadline, ...service }: Service & Models,
  meetingId: string,
  recording: FinishedRecording,
): Promise<Talk> {
  const { name } = recording;
  const hearing =
    underWay.get(name) ?? hear(service, meetingId, recording).finally(() => underWay.delete(name));
  underWay.set(name, hearing);
  if (deadline === undefined) return hearing;
  const over = Promise.withResolvers<never>();
  const timer = setTimeout(() => over.reject(new TurnOver()), deadline - Date.now());
  try {
    return await Promise.race([hearing, over.promise]);
  } finally {
    clearTimeout(timer);
  }
}

const moveLines = (lines: HeardLine[], by: number) =>
  lines.map((line) => ({ ...line, start: line.start + by, end: line.end + by }));

/**
 * Writes the transcript, unless members have changed it since. A notice stands in its place where nothing can hear the
 * recording, or `standIn` for one that is not to be heard now.
 */
export async function writeTranscript(
  service: Service & Models,
  meetingId: string,
  standIn?: string,
): Promise<void> {
  const { store } = service;
  const recording = store.get(recordings, meetingId);
  const meeting = store.get(meetings, meetingId);
  if (!recording || !meeting) return;
  const start = (recording.follows ?? 0) * 1000;
  const reason = recording.isSample ? undefined : (standIn ?? whyUnheard(service, meeting));
  const isHeard = store.get(meetingContents, meetingId)?.speechData?.some(wasSaid);
  // No notice replaces a transcript.
  if (reason && isHeard && start === 0) return;
  let lines: HeardLine[];
  let members: HeardMembers | undefined;
  // The words of a sample talk are known.
  if (recording.isSample) lines = readSampleTranscript(recording);
  else if (reason) lines = [notice(reason, 0, recording.duration)];
  else {
    const talk = await hearInTime(service, meetingId, recording);
    const isAmerican = countriesOf(store, meeting)[0] === 'US';
    lines = isAmerican
      ? talk.lines.map((line) => (wasSaid(line) ? { ...line, text: spellAmerican(line.text) } : line))
      : talk.lines;
    members = await knowVoices(service, meeting, talk.voices);
  }
  // Names are spelled as the team does before people are known by them.
  const heard: HeardLine[] = mendSpellings(store, meetingId, moveLines(lines, start));
  // Sound that has arrived meanwhile belongs to it.
  if (store.get(recordings, meetingId)?.name !== recording.name) {
    return writeTranscript(service, meetingId, standIn);
  }
  // The meeting may have been linked to somebody meanwhile.
  const current = store.get(meetings, meetingId) ?? meeting;
  const written = members && (await nameForGood(store, current, start, heard, members));
  store.transaction(() => {
    if (reason && !standIn) store.save(unheardMeetings, meetingId, { isPassing: reason === DEAF });
    const before = store.get(meetingContents, meetingId)?.speechData ?? [];
    const isOwn = !before.some(wasSaid) || isOwnText(store, meetingId, 'transcript', JSON.stringify(before));
    if (!isOwn && start === 0) return;
    written?.rememberVoices();
    // Earlier lines stay: their sound was discarded, so that nothing else is left of it.
    const transcript = [...before.filter((line) => line.start < start), ...(written?.named ?? heard)];
    store.update(meetingContents, meetingId, { speechData: transcript });
    if (isOwn) rememberOwnTexts(store, meetingId, [['transcript', JSON.stringify(transcript)]]);
  });
}
