import { number, object, ref, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { LONGEST_SNIPPET_DESCRIPTION, LONGEST_SNIPPET_NAME } from '../../src/core/text-limits.ts';
import { type MeetingContext, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { recordings } from '../recordings/recordings.ts';
import { aLine } from '../server/a-line.ts';
import { Refusal } from '../server/refusal.ts';
import { del, get, post, reply, type Sends } from '../server/routing.ts';
import { unneeded } from '../server/unneeded.ts';
import {
  addSnippet,
  answerThumbnail,
  findSnippet,
  newSnippet,
  removeSnippet,
  snippetAddress,
} from './snippets.ts';

const { snippets } = paths.v1.teams.meetings;

type SnippetContext = MeetingContext<'{recordingSnippetId}'>;

const snippetOf = ({ meeting, params }: SnippetContext) => findSnippet(meeting, params.recordingSnippetId);

const aSnippet = object({
  title: aLine(LONGEST_SNIPPET_NAME).required(),
  description: string().ensure().max(LONGEST_SNIPPET_DESCRIPTION),
  start: number().integer().min(0).required(),
  end: number().integer().moreThan(ref('start')).required(),
  ...unneeded('mediaType'),
});

async function createSnippet(context: MeetingContext & Sends<typeof aSnippet>) {
  const { store, meeting, body } = context;
  if (meeting.private) throw new Refusal(409, 'meeting_private');
  const recording = store.get(recordings, meeting.$id);
  if (!recording) throw new Refusal(404, 'recording_not_found');
  const { title, description, start, end } = await body(aSnippet);
  if (end > Math.ceil(recording.duration)) throw new Refusal(400, 'validation_error');
  const snippet = newSnippet(recording, { title, description, startTime: start, endTime: end });
  addSnippet(context, snippet).catch(console.error);
  return reply(201, snippet);
}

export const snippetRoutes = [
  post(snippets.createRecordingSnippet, mayEdit, createSnippet),
  del(snippets.deleteSnippet, mayEdit, (context) => removeSnippet(context, snippetOf(context))),
  get(snippets.getRecordingSnippet, mayView, snippetOf),
  get(snippets.getRecordingSnippetUrl, mayView, (context) => {
    const snippet = snippetOf(context);
    return snippetAddress(context, snippet, snippet.title);
  }),
  get(snippets.getSnippetThumbnail, mayView, (context) => answerThumbnail(context.files, snippetOf(context))),
];
