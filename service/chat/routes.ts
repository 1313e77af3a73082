import { array, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { transcriptSoFar } from '../meetings/hearings.ts';
import { type MeetingContext, mayView } from '../meetings/meeting-access.ts';
import { partTalk } from '../meetings/quotable-talk.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { newId } from '../server/ids.ts';
import { later } from '../server/later.ts';
import { get, LONG_TEXT, post, type Sends } from '../server/routing.ts';
import { kind } from '../server/store.ts';
import { unneeded } from '../server/unneeded.ts';
import type { TeamTexts } from '../writing/reading/passages.ts';
import { answerQuestion, suggestQuestions } from '../writing/tasks.ts';

const { chat } = paths.v1.teams.meetings;

export const chatFeedback = kind<{
  teamId: string;
  meetingId: string;
  accountId: string;
  chatId: string;
  responseId: string;
  feedback: 'thumbsUp' | 'thumbsDown';
}>('chat-feedback', { isOfMeeting: true });

const aMessage = object({
  role: string().oneOf(['user', 'model']).required(),
  text: string().defined(),
  ...unneeded('id', 'thoughts', 'suggestions', 'tokens'),
});

/** Texts of the meeting for the chat, with what was heard so far of a recording that is still being heard. */
async function textsSoFar({ store, meeting }: MeetingContext): Promise<TeamTexts> {
  const texts = teamTextsOf(store, meeting);
  const soFar = await transcriptSoFar(store, meeting, texts.speechData);
  return soFar === texts.speechData || !soFar ? texts : { ...texts, ...partTalk(soFar) };
}

const aQuestion = object({
  history: array(aMessage.required()).default([]),
  message: aMessage.required(),
  chatId: string(),
});

/** Answer to the messages that the request brings. No conversation is kept here. */
async function answer({ body, ...context }: MeetingContext & Sends<typeof aQuestion>) {
  const { history, message, chatId } = await body(aQuestion);
  const asked = { question: message.text, history };
  return later(context, async (patient) => {
    const text = await answerQuestion(patient, await textsSoFar(patient), asked, patient.request.signal);
    return {
      chatId: chatId ?? newId(),
      response: { id: newId(), text, thoughts: [], suggestions: [], tokens: 0 },
    };
  });
}

const aRating = object({
  chatId: string().required(),
  responseId: string().required(),
  feedback: string()
    .oneOf(['thumbsUp', 'thumbsDown'] as const)
    .required(),
});

async function rate({ store, meeting, caller, body }: MeetingContext & Sends<typeof aRating>): Promise<void> {
  const rating = await body(aRating);
  store.insert(chatFeedback, {
    teamId: meeting.teamId,
    meetingId: meeting.$id,
    accountId: caller.account.$id,
    ...rating,
  });
}

export const chatRoutes = [
  post(chat.tolvIntelligence, mayView, answer, LONG_TEXT),
  post(chat.postFeedback, mayView, rate),
  get(chat.getPrompts, mayView, async (context) => ({
    suggestions: await suggestQuestions(await textsSoFar(context)),
  })),
];
