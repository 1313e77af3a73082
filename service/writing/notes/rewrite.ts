import { askForHtml } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import { Refusal } from '../../server/refusal.ts';
import { plainText, splitSentences } from '../../texts/html.ts';
import { LANGUAGE } from '../reading/read-request.ts';
import { besideTalk } from '../talk-threads.ts';
import { shareIn, stemsOf } from './keeps-typed.ts';

const { followPrompt, areSame } = besideTalk<typeof import('./follow-prompt.ts')>(
  new URL('./follow-prompt.ts', import.meta.url),
);

/** What models say of their changes: "I've changed the salary as you asked.", "[The rest remains unchanged]". */
const ON_CHANGES =
  /\bI(?:['’]ve| have)? (?:\w+ )?(?:adjusted|amended|changed|corrected|deleted|edited|modified|removed|replaced|reworded|rewr\w+|shortened|translated|updated)\b|\b(?:as|you(?:['’]ve| have)?) (?:asked|requested)\b|\b(?:as before|remains? the same|(?:is|left|remains?|stays?) (?:unchanged|untouched)|unchanged\W*$)/i;

/** Wishes for a change in one place, and words of those who mean more of a text than that. */
const WANTS_CHANGE =
  /\b(?:add|change|correct|fix|include|insert|mention|rename|replace|spelling|swap|typos?|update)\b/i;
const WANTS_MORE = new RegExp(
  `\\b(?:all|bullets?|brief\\w*|concise|cut|delete|drop|english|everything|just|leave|less|lines?|no|only|paragraphs?|remove|sections?|sentences?|short\\w*|summar\\w+|translat\\w+|whole|without|${LANGUAGE})\\b`,
  'i',
);

const linesOf = (html: string) => plainText(html).split('\n').flatMap(splitSentences);

/** Whether a changed text is one, and no remark on it, and still has what its author didn't mean. */
function keepsRest(changed: string, html: string, prompt: string): boolean {
  const [before, after] = [linesOf(html), linesOf(changed)];
  const known = new Set(before);
  if (after.some((line) => !known.has(line) && ON_CHANGES.test(line))) return false;
  const [old, own] = [html, changed].map((text) => stemsOf(plainText(text))) as [Set<string>, Set<string>];
  // A translation is as long as its text, and a short text has its words.
  if (shareIn(own, old) < 1 / 3 && plainText(changed).length < plainText(html).length / 2) return false;
  if (!WANTS_CHANGE.test(prompt) || WANTS_MORE.test(prompt)) return true;
  const lost = before.filter((line) => shareIn(stemsOf(line), own) < 0.5);
  return lost.length <= Math.max(1, before.length / 4);
}

async function byModel(models: Models, html: string, prompt: string): Promise<string> {
  const task = `Change the recruiter's text in <text> as its author asks, and leave the rest word for word as it is.
Write the whole text, as HTML. This is what the author asks for: ${prompt}`;
  const changed = await askForHtml(models, task, { text: html }, { length: html.length });
  if (!keepsRest(changed, html, prompt)) throw new ModelFailure(422, 'model_refused');
  return changed;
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
