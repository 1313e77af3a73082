import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { forbids } from './forbids.ts';

/** What a prompt asks for, whatever it is a prompt for. */
export interface Request {
  /** How much is asked for at most: lines, whether as bullets or sentences, or words. */
  most: { lines?: number; words?: number };
  /** Whether it asks for what only a language model can do, such as another language, a rating or a letter. */
  needsModel: boolean;
}

const LINES = 'bullets?|(?:bullet )?points?|lines?|sentences?|statements';
const NUMBER = `(?:\\d{1,4}|(?:${NUMBER_WORD})(?:[ -](?:${NUMBER_WORD})){0,3})`;

/** Number of things that a prompt asks for, as in "three or four short bullets". "Two lines each" limit no whole. */
function readMost(prompt: string, unit: string): number | undefined {
  const pattern = new RegExp(
    `\\b(${NUMBER})(?: ?(?:-|–|or|to) ?(${NUMBER}))?[ -](?:\\p{L}+ )?(?:${unit})\\b(?! (?:about|each|for (?:all|each|every)|on|per)\\b)`,
    'iu',
  );
  const [, first, last] = pattern.exec(prompt) ?? [];
  return findNumbers(last ?? first ?? '')[0]?.value;
}

/** Pattern for the languages that people ask for. */
const LANGUAGE =
  '(?:arabic|chinese|czech|danish|dutch|farsi|finnish|french|german|greek|hebrew|hindi|hungarian|italian|japanese|korean|mandarin|norwegian|polish|portuguese|romanian|russian|spanish|swedish|tagalog|turkish|ukrainian|urdu|vietnamese|welsh)';
/** Words of those who want what no rules can write, however the text is put together. */
const BEYOND_RULES = new RegExp(
  [
    `\\btranslat(?:e|ion) (?:\\w+ ){0,4}(?:in)?to\\b`,
    `\\b(?:answer|put|summar(?:y|i[sz]e)|write|written)\\b[^.?!\\n]{0,60}\\bin(?:to)? ${LANGUAGE}\\b`,
    `(?:^|[.,;]\\s*)in ${LANGUAGE}(?: please)?(?:[.,;!]|$)`,
    '\\b(?:grade|rank|rate|score) (?:(?:each|every|him|her|his|how|the|their|them|this)\\b|(?:\\w+ ){1,4}(?:from|on|out of))',
    '\\b(?:from|scale of) (?:0|1|one|zero) to (?:5|6|10|100|five|six|ten)\\b|\\bout of (?:5|10|100|five|ten)\\b',
  ].join('|'),
  'i',
);

const WRITES_LETTER =
  /(?:^|[.!?\n]|\b(?:can|could|would) you|\band|\bplease)\s*(?:please )?(?:compose|create|draft|prepare|put together|send|word|write)\b(?! (?:down|what|whether|who|why|if))[^.?!\n]{0,60}\b(?:advert(?:isement)?|(?:e-?)?mail|invitation|invite|job ad|letter|linkedin (?:message|post)|message|(?:blog|social media) post|press release|rejection|reply|sms|text message|thank[- ]you|tweet)\b/i;

/** Reads what a prompt asks for. */
export const readRequest = (prompt: string): Request => ({
  most: { lines: readMost(prompt, LINES), words: readMost(prompt, 'words') },
  needsModel: BEYOND_RULES.test(prompt) || WRITES_LETTER.test(prompt) || forbids(prompt),
});
