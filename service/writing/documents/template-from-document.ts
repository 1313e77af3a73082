import { askForHtml, unlessRefused } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { asList, escapeHtml } from '../../texts/html.ts';
import { type Line, textOf } from '../../texts/read-document.ts';
import { TEMPLATE_WORDS } from './write-template.ts';

const MARK_WHAT_DIFFERS =
  '<p>[This text stands here as it was uploaded. Please put in square brackets what differs from one meeting to the next, such as names and dates, and delete this line]</p>';

function toHtml({ text, hasColon, isHeading, isItem }: Line): string {
  const words = escapeHtml(hasColon ? `${text}:` : text);
  if (isItem) return asList([words]);
  return isHeading && !hasColon ? `<h3>${words}</h3>` : `<p>${words}</p>`;
}

const asItIs = (lines: Line[]): string =>
  MARK_WHAT_DIFFERS + lines.map(toHtml).join('').replaceAll('</ul><ul>', '');

async function byModel(models: Models, lines: Line[]): Promise<string> {
  const task = `Turn the recruiter's document in <document> into the template from which others of its kind are written. Keep only what would
be as true in a document for somebody else, sent by somebody else: no name, date, place, amount or fact of anybody in it. A
sentence that tells one becomes a request in square brackets, or is left out. ${TEMPLATE_WORDS}`;
  const document = textOf(lines);
  return askForHtml(models, task, { document }, { before: document });
}

/** Makes a follow-up template (HTML) from a document of its kind. Without a model, people mark themselves what differs. */
export async function templateFromDocument(models: Models, lines: Line[]): Promise<string> {
  if (!models.settings.languageModel) return asItIs(lines);
  const template = await unlessRefused(byModel(models, lines), () => '', { isAwaited: true });
  return /\[[^[\]]+\]/.test(template) ? template : asItIs(lines);
}
