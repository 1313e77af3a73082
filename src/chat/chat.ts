import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { MeetingIds } from '../meetings/meeting.ts';

const chatPaths = endpoints.v1.teams.meetings.chat;

export interface UserMessage {
  role: 'user';
  text: string;
}

/** Answer of the service, as Markdown. */
export interface ModelMessage {
  role: 'model';
  id: string;
  text: string;
  thoughts?: string[];
  /** Kept and sent back, but never shown; so are the tokens. */
  suggestions: string[];
  tokens: number;
}

export type ChatMessage = UserMessage | ModelMessage;
export type Feedback = 'thumbsUp' | 'thumbsDown';

/** Longest time that an answer may take. */
const ANSWER_MS = 150_000;

/** Asks about a meeting. The service knows only as much of the conversation as `history` tells it. */
export async function postChat({
  teamId,
  meetingId,
  signal,
  ...request
}: MeetingIds & { history: ChatMessage[]; message: UserMessage; chatId?: string; signal?: AbortSignal }) {
  const path = chatPaths.tolvIntelligence(teamId, meetingId);
  return (await instance.post(path, request, { signal, timeout: ANSWER_MS })).data;
}

export async function postFeedback({
  teamId,
  meetingId,
  ...rating
}: MeetingIds & { chatId: string; responseId: string; feedback: Feedback }): Promise<void> {
  await instance.post(chatPaths.postFeedback(teamId, meetingId), rating);
}

async function getPrompts({ teamId, meetingId }: MeetingIds) {
  const path = chatPaths.getPrompts(teamId, meetingId);
  return (await instance.get(path)).data;
}

export const promptsQuery = ({ teamId, meetingId }: MeetingIds) =>
  queryOptions({
    queryKey: ['prompts', teamId, meetingId],
    queryFn: teamId && meetingId ? () => getPrompts({ teamId, meetingId }) : skipToken,
    select: ({ data }) => data.suggestions ?? [],
  });

/** Suggested questions, which this meeting answers. */
export const usePrompts = (ids: MeetingIds) => useQuery(promptsQuery(ids));
