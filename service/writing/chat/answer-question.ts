/*
 * Answers a question about one meeting. Without a language model it corrects the talk and quotes
 * from it through findAnswer; with one it puts transcript, notes and earlier turns into one
 * material and sends that with the task.
 */
import { askForText, FAITHFUL } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { correctTalk } from '../reading/correct-talk.ts';
import { notesText, type TeamTexts } from '../reading/passages.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { findAnswer, type Question } from './find-answer.ts';

const TASK = `Answer the recruiter's question about this meeting, from its transcript, its notes and the documents in <attached>, in
short and as Markdown. Say so when none of them holds the answer. ${FAITHFUL} <conversation> is what was asked and answered
before.`;

/** Answers a question about a meeting, as Markdown. `stopped` ends the work on it. */
export async function answerQuestion(
  models: Models,
  meeting: TeamTexts,
  asked: Question,
  stopped?: AbortSignal,
): Promise<string> {
  if (!models.settings.languageModel) return findAnswer(correctTalk(meeting), asked);
  const conversation = asked.history.map(
    ({ role, text }) => `${role === 'user' ? 'Question' : 'Answer'}: ${text}`,
  );
  // Notes and conversation follow the spread, so they win over keys of the same name from
  // talkMaterial.
  const material = {
    ...talkMaterial(meeting),
    notes: notesText(meeting),
    conversation: conversation.join('\n\n'),
  };
  // The new question goes into the task, so the conversation in the material holds only the
  // history.
  const task = `${TASK}\nThe question is: ${asked.question}`;
  return askForText(models, task, material, { stopped, language: 'Write in the language of the question.' });
}
