import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { forbids } from '../reading/forbids.ts';
import { findReady, NOT_READY, quotePrompt, TOPICS } from '../ready-texts.ts';
import { letterTo, TEMPLATES } from './ready-templates.ts';

const LETTER = /\b(?:e-?mail|letter|mail|message|reply)\b/i;

const FILLERS =
  'template document text letter e mail email message note hiring manager call conversation meeting applicant';

/** The ready template that a prompt names, or else a frame for what it says. Undefined where it forbids something. */
function composeTemplate(prompt: string): string | undefined {
  if (forbids(prompt)) return undefined;
  const write = (topics: string[]) => topics.map((topic) => `<p>${topic}: [${topic}]</p>`).join('');
  const gap = `[${quotePrompt(prompt)}]`;
  return (
    findReady(prompt, TEMPLATES, { fillers: FILLERS, write }) ??
    NOT_READY + (LETTER.test(prompt) ? letterTo(undefined, [gap]).replace(TOPICS, '') : `<p>${gap}</p>`)
  );
}

/** Words that tell a model what a template is. */
export const TEMPLATE_WORDS = `A template holds the words that are the same after every meeting. Whatever differs from one
meeting to the next stands in square brackets, as a short request for it, such as [First name] or [Next steps in two
sentences]. Write the template as HTML.`;

/** A follow-up template (HTML) for a prompt. Undefined where only a language model could follow it. */
export async function writeTemplate(models: Models, prompt: string): Promise<string | undefined> {
  if (!models.settings.languageModel) return composeTemplate(prompt);
  const task = `Write the template of a document that a recruiter sends after a meeting. ${TEMPLATE_WORDS}`;
  return askForHtml(models, `${task} The recruiter tells you which document it is: ${prompt}`, {});
}
