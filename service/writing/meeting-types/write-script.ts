import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { asList } from '../../texts/html.ts';
import { forbids } from '../reading/forbids.ts';
import { findReady, NOT_READY, quotePrompt } from '../ready-texts.ts';
import { frameFor, SCRIPTS } from './ready-scripts.ts';

const FILLERS =
  'script call chat conversation headings meeting question talk video former hiring manager referee applicant initial previous employer job';

const write = (topics: string[]) => `<h3>Your Topics</h3>${asList(topics)}`;

const TASK = `Write the script from which a recruiter holds a conversation: short headings, and under each a list of what to ask or
say, in its order. It fits on one page. The recruiter tells you which conversation it is:`;

/**
 * Writes a page of a script (HTML): without a model, the ready one that the prompt names, or else a frame for what it says.
 * Undefined where it forbids something, which only a model can heed.
 */
export async function writeScript(models: Models, prompt: string): Promise<string | undefined> {
  if (models.settings.languageModel) return askForHtml(models, `${TASK} ${prompt}`, {});
  if (forbids(prompt)) return undefined;
  return findReady(prompt, SCRIPTS, { fillers: FILLERS, write }) ?? NOT_READY + frameFor(quotePrompt(prompt));
}
