import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { Refusal } from '../../server/refusal.ts';
import { areSame, followPrompt } from './follow-prompt.ts';

function byModel(models: Models, html: string, prompt: string): Promise<string> {
  const task = `Change the recruiter's text in <text> as its author asks, and leave the rest word for word as it is.
Write the whole text, as HTML. This is what the author asks for: ${prompt}`;
  return askForHtml(models, task, { text: html }, { length: html.length });
}

/** Follows a member's instruction for texts (HTML). Fails when it can't be followed, or changes none of them. */
export async function rewrite(models: Models, texts: string[], prompt: string): Promise<string[]> {
  const changed = models.settings.languageModel
    ? await Promise.all(texts.map((text) => byModel(models, text, prompt)))
    : await followPrompt(texts, prompt);
  if (!changed) throw new Refusal(422, 'prompt_not_followed');
  if (await areSame(changed, texts)) throw new Refusal(422, 'prompt_changed_nothing');
  return changed;
}
