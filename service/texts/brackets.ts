import { plainText } from './html.ts';

/** Bracket that asks for words, or a tag: brackets within one belong to an address or the like, not to the text. */
export const TAG_OR_BRACKET = /<[^<>]*>|\[((?:<[^<>]*>|[^[\]<])*)\]/g;

/** Whether a document still asks for something in brackets, so that a person has to see it first. */
export const hasGaps = (html: string): boolean =>
  [...html.matchAll(TAG_OR_BRACKET)].some(([, prompt]) => prompt && /\p{L}/u.test(plainText(prompt)));
