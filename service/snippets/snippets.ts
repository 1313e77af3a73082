import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { FilePathTarget } from 'mediabunny';
import type { Meeting, RecordingSnippet } from '../../src/meetings/meeting.ts';
import { meetings } from '../meetings/meetings.ts';
import { cutRecording } from '../recordings/cut-recording.ts';
import { type FinishedRecording, recordings, showsPicture } from '../recordings/recordings.ts';
import { onceThereIsRoom } from '../server/disk-full.ts';
import { type Files, fileEnding } from '../server/files.ts';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { kind, type Store, type Stored } from '../server/store.ts';
import { drawCard, readFrame } from './thumbnail.ts';

/** Files of snippets; the id is the snippet's. Without a content type, the snippet is still being cut. */
const snippetFiles = kind<{ meetingId: string; contentType?: string }>('snippet-files', {
  isOfMeeting: true,
});

const fileName = (meetingId: string, snippetId: string) => `snippets/${meetingId}/${snippetId}`;
const pictureName = (meetingId: string, snippetId: string) => `${fileName(meetingId, snippetId)}-picture`;

function changeSnippets(
  store: Store,
  meetingId: string,
  change: (snippets: RecordingSnippet[]) => RecordingSnippet[],
): void {
  store.update(meetings, meetingId, ({ recordingSnippets }) => ({
    recordingSnippets: change(recordingSnippets),
  }));
}

export function findSnippet(meeting: Meeting, snippetId: string): RecordingSnippet {
  const snippet = meeting.recordingSnippets.find(({ $id }) => $id === snippetId);
  if (!snippet) throw new Refusal(404, 'snippet_not_found');
  return snippet;
}

type Chosen = Pick<RecordingSnippet, 'title' | 'description' | 'startTime' | 'endTime'>;

/** New snippet of a recording, still to be cut. */
export function newSnippet(recording: FinishedRecording & Stored, chosen: Chosen): RecordingSnippet {
  const now = new Date().toISOString();
  return {
    $id: newId(),
    meetingId: recording.$id,
    ...chosen,
    mediaType: showsPicture(recording) ? 'video' : 'audio',
    status: 'processing',
    $createdAt: now,
    $updatedAt: now,
  };
}

/** Cuts a snippet out of its meeting's recording. This can be repeated. */
async function cut(service: Service, { $id, meetingId, startTime, endTime, mediaType }: RecordingSnippet) {
  const { store, files } = service;
  const recording = store.get(recordings, meetingId);
  if (!recording) throw new Refusal(404, 'recording_not_found');
  const folder = await mkdtemp(path.join(tmpdir(), 'snippet-'));
  try {
    const file = path.join(folder, $id);
    const stretch = { from: startTime, to: endTime, withPicture: mediaType === 'video' };
    const made = await cutRecording(files, recording.name, stretch, () => new FilePathTarget(file));
    if (!made) throw new Error('The recording has nothing there.');
    await files.upload(fileName(meetingId, $id), file);
    const frame = mediaType === 'video' ? await readFrame(file) : undefined;
    if (frame) await files.write(pictureName(meetingId, $id), frame);
    return made.contentType;
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

async function removeFiles(files: Files, { $id, meetingId }: RecordingSnippet): Promise<void> {
  await files.remove(fileName(meetingId, $id));
  await files.remove(pictureName(meetingId, $id));
}

/** Cuts a snippet and stores whether it is completed or failed. */
async function completeOrFail(service: Service, snippet: RecordingSnippet): Promise<void> {
  const { store, files } = service;
  const { $id, meetingId } = snippet;
  let contentType: string | undefined;
  try {
    contentType = await onceThereIsRoom(() => cut(service, snippet));
  } catch (error) {
    console.error(`Snippet ${$id} can't be cut:`, error);
  }
  const isKept = store.transaction(() => {
    // The snippet may have been deleted meanwhile.
    if (!store.get(snippetFiles, $id)) return false;
    if (contentType) store.update(snippetFiles, $id, { contentType });
    else store.remove(snippetFiles, $id);
    const end = {
      status: contentType ? 'completed' : 'failed',
      $updatedAt: new Date().toISOString(),
    } as const;
    changeSnippets(store, meetingId, (all) => all.map((one) => (one.$id === $id ? { ...one, ...end } : one)));
    return true;
  });
  if (!isKept) await removeFiles(files, snippet);
}

/** Adds a snippet to its meeting at once. Settles when it has been cut or has failed. */
export function addSnippet(service: Service, snippet: RecordingSnippet): Promise<void> {
  const { store } = service;
  const { $id, meetingId } = snippet;
  store.transaction(() => {
    store.insert(snippetFiles, { $id, meetingId });
    changeSnippets(store, meetingId, (all) => [...all, snippet]);
  });
  return completeOrFail(service, snippet);
}

export async function removeSnippet({ store, files }: Service, snippet: RecordingSnippet): Promise<void> {
  const { $id, meetingId } = snippet;
  store.transaction(() => {
    store.remove(snippetFiles, $id);
    changeSnippets(store, meetingId, (all) => all.filter((one) => one.$id !== $id));
  });
  await removeFiles(files, snippet);
}

/** Picture of a snippet: a frame of its video, or a drawn card. */
export async function answerThumbnail(files: Files, snippet: RecordingSnippet): Promise<Response> {
  const name = pictureName(snippet.meetingId, snippet.$id);
  return (await files.exists(name))
    ? new Response(new Uint8Array(await files.read(name)), { headers: { 'Content-Type': 'image/jpeg' } })
    : new Response(drawCard(snippet), { headers: { 'Content-Type': 'image/svg+xml' } });
}

/** Address from which a player reads a snippet. Browsers save it under the title. */
export function snippetAddress(
  { store, files }: Pick<Service, 'store' | 'files'>,
  { $id, meetingId }: RecordingSnippet,
  title: string,
  lifetimeMs?: number,
): string {
  const { contentType } = store.get(snippetFiles, $id) ?? {};
  if (!contentType) throw new Refusal(404, 'snippet_not_found');
  return files.address(fileName(meetingId, $id), 'read', {
    lifetimeMs,
    contentType,
    download: title + fileEnding(contentType),
  });
}

/** Goes on with the snippets that were being cut when the service last stopped. */
export function resumeCutting(service: Service): void {
  const { store } = service;
  for (const { $id, meetingId, contentType } of store.find(snippetFiles)) {
    const snippet = store.get(meetings, meetingId)?.recordingSnippets.find((one) => one.$id === $id);
    if (snippet && !contentType) completeOrFail(service, snippet).catch(console.error);
  }
}
