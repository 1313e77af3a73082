import tokenizer from 'llama-tokenizer-js';
import type { Tensor } from 'onnxruntime-node';
import { type Alike, findAlike, overlap } from '../vocabulary/find-alike.ts';
import { BEGINNING, END, SpokenText } from './decoder.ts';

/** Terms that are weighed for a stretch of speech at most. */
const MOST_WEIGHED = 8;

/**
 * How much less sure of a term the model may be than of what it has heard, since it doesn't know that the team uses it: where it
 * has heard a word that doesn't exist, and where all words do.
 */
const [LESS_SURE, LESS_SURE_OF_WORDS] = [6, 4];

/** How sure the model is that a text was said. */
async function weigh(heard: Tensor, text: string): Promise<number> {
  const tokens = tokenizer.encode(text, false, true);
  const certainties = await new SpokenText(heard).add([BEGINNING, ...tokens]);
  return [...tokens, END].reduce((sum, token, index) => sum + certainties[index]![token]!, 0);
}

const replace = (text: string, { term, start, end }: Alike) => text.slice(0, start) + term + text.slice(end);

/** Puts a team's terms where something like them was heard, if the model takes them for what may have been said. */
export async function putTerms(heard: Tensor, text: string, terms: string[]): Promise<string> {
  const alike = findAlike(text, terms).slice(0, MOST_WEIGHED);
  if (alike.length === 0) return text;
  const certainty = await weigh(heard, text);
  const likely: (Alike & { loss: number })[] = [];
  for (const one of alike) {
    const loss = certainty - (await weigh(heard, replace(text, one)));
    if (loss <= (one.areWords ? LESS_SURE_OF_WORDS : LESS_SURE)) likely.push({ ...one, loss });
  }
  const chosen: Alike[] = [];
  for (const one of likely.sort((a, b) => a.loss - b.loss)) {
    if (!chosen.some((other) => overlap(one, other))) chosen.push(one);
  }
  return chosen.sort((a, b) => b.start - a.start).reduce(replace, text);
}
