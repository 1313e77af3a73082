import { number, object, ref, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { type MeetingCall, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { recordings } from '../recordings/recordings.ts';
import { Refusal } from '../server/refusal.ts';
import { del, get, post, type Route, reply } from '../server/routing.ts';
import {
  addSnippet,
  answerThumbnail,
  findSnippet,
  newSnippet,
  removeSnippet,
  snippetAddress,
} from './snippets.ts';

const { snippets } = paths.v1.teams.meetings;

type SnippetCall = MeetingCall<'{recordingSnippetId}'>;

const snippetOf = ({ meeting, params }: SnippetCall) => findSnippet(meeting, params.recordingSnippetId);

async function createSnippet(call: MeetingCall): Promise<Response> {
  const { store, meeting, body } = call;
  if (meeting.private) throw new Refusal(409, 'meeting_private');
  const recording = store.get(recordings, meeting.$id);
  if (!recording) throw new Refusal(404, 'recording_not_found');
  const { title, description, start, end } = await body(
    object({
      title: string().required().matches(/\S/).max(50),
      description: string().ensure().max(250),
      start: number().integer().min(0).required(),
      end: number().integer().moreThan(ref('start')).max(Math.ceil(recording.duration)).required(),
    }),
  );
  const snippet = newSnippet(recording, { title, description, startTime: start, endTime: end });
  addSnippet(call, snippet).catch(console.error);
  return reply(201, snippet);
}

export const snippetRoutes: Route[] = [
  post(snippets.createRecordingSnippet, mayEdit, createSnippet),
  del(snippets.deleteSnippet, mayEdit, (call) => removeSnippet(call, snippetOf(call))),
  get(snippets.getRecordingSnippet, mayView, snippetOf),
  get(snippets.getRecordingSnippetUrl, mayView, (call) => {
    const snippet = snippetOf(call);
    return snippetAddress(call, snippet, snippet.title);
  }),
  get(snippets.getSnippetThumbnail, mayView, (call) => answerThumbnail(call.files, snippetOf(call))),
];
