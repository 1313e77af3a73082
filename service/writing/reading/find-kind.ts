import { tellingWords } from './telling-words.ts';

/** Where a phrase of a prompt is over. */
export const END = '(?=[,;:.!?()\\n]|$| (?:about|and|ask\\w*|cover\\w*|incl\\w*|to|with)\\b)';

/** Phrases that tell when something is to happen, and so name what a text isn't for: "rejection after an interview". */
export const WHEN = `\\b(?:[\\w-]+ (?:days?|hours?|months?|weeks?|years?) )?(?:after(?! \\w+ (?:days?|months?|weeks?)\\b|(?: \\w+)? start\\b)|before|during|following|since|until) [^,;:.!?()\\n]+?${END}`;

/** Words of those who turn somebody down. */
export const TURNS_DOWN =
  /\b(?:bad news|declin(?:e|ing)\b(?! (?:an?|her|his|our|the|their) (?!applicant|candidate))|reject(?!ed (?:applicant|candidate))\w*|say(?:ing)? no|turn\w* (?:\w+ ){0,3}down|unsuccessful|unfortunately|(?:chose|hired|took|went with) (?:another|some\w*))\b|(?:n['’]?t|\bnot) (?:\w+ )?(?:be|been|chosen|considered|get|getting|going|hired|make|passed|selected|successful|taken?)\b/i;

/** All words of a prompt that name a kind, as a text shows that they were understood. Words between them do not. */
export function namesOf(kind: { words: RegExp } | undefined, prompt: string): string[] {
  if (!kind) return [];
  const { source } = kind.words;
  const found = [...prompt.matchAll(new RegExp(source, 'gi'))].map(([words]) => words.split(' '));
  const isNamed = (word: string, index: number, all: string[]) =>
    index === 0 || index === all.length - 1 || source.includes(word.toLowerCase());
  return found.map((words) => words.filter(isNamed).join(' '));
}

/** Whether words name a kind, and nothing besides: an offer is no topic of an offer letter. */
export const isKindAlone = ({ words }: { words: RegExp }, name: string): boolean =>
  words.test(name) && tellingWords(name.replace(words, '').replace(/\b(?:new|next)\b/gi, '')).size === 0;

/**
 * Kind of text or conversation that a prompt names: the first of some whose words stand before "with", "for" or the like, or else in
 * the first phrase, or anywhere. What follows them tells more of the thing that was named.
 */
export function findKind<Kind extends { words: RegExp }>(kinds: Kind[], prompt: string): Kind | undefined {
  const timeless = prompt.replace(new RegExp(WHEN, 'gi'), '').trim();
  const [phrase = ''] = timeless.split(/[,;:.!?()\n]|\s[-–]\s/);
  const [thing = ''] = phrase.split(/ (?:about|an?|for|from|of|on|our|that|the|to|who|with)\b/i);
  return [thing, phrase, timeless].flatMap((text) => kinds.find(({ words }) => words.test(text)) ?? [])[0];
}
