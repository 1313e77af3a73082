import { askForHtml, FAITHFUL } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { Refusal } from '../../server/refusal.ts';
import { notesText, type TeamTexts } from '../reading/passages.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { isFormal } from './edit-form.ts';
import { areSame, followPrompt } from './follow-prompt.ts';

const LANGUAGE = 'Write in the language of <text>, unless its author asks for another.';

function byModel(models: Models, html: string, prompt: string, meeting?: TeamTexts): Promise<string> {
  // Who wants another form or length needs nothing of the talk, which a small computer reads for minutes.
  const known = meeting && !isFormal(prompt) && { ...talkMaterial(meeting), notes: notesText(meeting) };
  const task = `Change the recruiter's text in <text> as its author asks, and leave the rest word for word as it is. What is to be added
comes from the meeting. ${FAITHFUL} Write the whole text, as HTML. This is what the author asks for: ${prompt}`;
  return askForHtml(models, task, { ...known, text: html }, { before: html, language: LANGUAGE });
}

/** Follows a member's instruction for texts (HTML) on a meeting. Fails when it can't be followed, or changes none of them. */
export async function rewrite(
  models: Models,
  texts: string[],
  prompt: string,
  meeting?: TeamTexts,
): Promise<string[]> {
  const changed = models.settings.languageModel
    ? await Promise.all(texts.map((text) => byModel(models, text, prompt, meeting)))
    : followPrompt(texts, prompt);
  if (!changed) throw new Refusal(422, 'prompt_not_followed');
  if (areSame(changed, texts)) throw new Refusal(422, 'prompt_changed_nothing');
  return changed;
}
