import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import type { Reader } from '../reading/read-request.ts';
import { COLLEAGUES, PEOPLE } from '../reading/topics.ts';

const WHO = `(?: (?:(?:for|from|to) )?(?:(?:an?|all|each|my|our|the) )*(?:${PEOPLE}|${COLLEAGUES}))?`;
const REST = '(?<words>(?:\\([^)]*\\)|[^,.;!?\\n(])+)';

const toReader = (words: string) =>
  words
    .replace(/\b(?:her|his|their)\b/gi, 'your')
    .replace(/ (?:by|in|via) (?:an )?(?:e-?mail|letter|message)\b.*| from the (?:candidate|client)s?\b/i, '');
const ofReader = (thing: string) =>
  /^(?:an?|more|some|the|two|three|your|\d+)\b/i.test(thing) ? toReader(thing) : `your ${toReader(thing)}`;

/** Wishes for a sentence of a letter, which a prompt has ready for it: "remind them to send the contract". */
const SENTENCES: [wish: string, say: (words: string) => string][] = [
  [`\\bremind\\w*${WHO} to ${REST}`, (deed) => `This is a short reminder to ${toReader(deed)}.`],
  [
    `\\bremind\\w*(?: (?:e-?mail|message|letter))?${WHO}(?: (?:about|for|of))? (?!to )${REST}`,
    (thing) => `This is a short reminder of ${ofReader(thing)}.`,
  ],
  [
    `\\b(?:ask|request)(?:s|ing)?${WHO} for (?!.*\\bfeedback\\b)${REST}`,
    (thing) => `Could you please give me ${ofReader(thing)}?`,
  ],
  [
    `\\bask(?:s|ing)?${WHO} (?=(?:how|if|what|when|where|whether|which|who|why) )${REST}`,
    (question) => `[Ask ${question}]`,
  ],
  [`\\bask(?:s|ing)?${WHO} to ${REST}`, (deed) => `Could you please ${toReader(deed)}?`],
  [
    '\\b(?<words>(?!feedback)[\\w-]+) request\\b',
    (thing) => `Could you please give me a ${thing.toLowerCase()}?`,
  ],
];

const BEGINS =
  '(?=(?:an?|he|her|his|I|it|my|nobody|our|she|some(?:body|one)?|the|their|there|they|this|we|your?)\\b)';
const SAYS =
  /\b(?:am|are|can|can['’]t|could|did|does|follows|got|had|has|have|is|must|starts|was|were|will|won['’]t|would)\b|\w['’](?:d|ll|m|re|s|ve)\b|\w{3}ed (?:by|for|on|to|until)\b/i;
/** "That", but not in "a letter that I can send to anybody". */
const THAT =
  '(?:(?<!\\b(?:letter|mail|message|note|text) )|(?!that (?:\\S+ ){1,2}(?:can|could|may|might|must|should|will|would)\\b))that';
/** What somebody is told, as a prompt puts it: "tell the client that the candidate withdrew". */
const TOLD = [
  `(?:\\b(?:add|explain\\w*|inform\\w*|know|letter|mail|mention\\w*|message|note|say\\w*|tell\\w*|writ\\w+)(?: \\S+){0,3}?|${PEOPLE}) ${THAT} ${BEGINS}`,
  `\\b(?:let|tell)(?:ing)?${WHO}(?: know)? ${BEGINS}`,
  `\\bsaying ${BEGINS}`,
];
const END_OF_TOLD = '(?=,|[.;!?\\n]| and (?:add|ask|mention|offer|say|tell)\\b|$)';
/** Sentence in a list: "contract is attached". One on the text itself is none: "it has to be short". */
const SENTENCE =
  /(?<=(?:[,:.;] ?| [-–] )(?:and |but )?)(?!(?:and|but|how|if|it|keep|make|that|this|what|when|where|which|who|why)\b)(?=\p{L})[^,:.;!?\n]+?(?= and |[,:.;!?\n]|$)/giu;
/** Sentence that speaks to a letter's reader. Others may tell how to write it: "no words that could hurt". */
const TO_READER = /^(?!(?:never|no|nothing|you)\b).*\byour?\b/i;
/** Wish for what only the letter's writer can say: "offer another job". */
const DEED =
  /(?:^|(?<=[,:.;]\s*|\b(?:and|but|please|to) ))(?:apologi[sz]e|attach|bring|congratulate|describe|explain|give|offer (?=an|her|him|the|to)|promise|repeat|say (?!what)|suggest|tell|wish)\b[^,:.;!?\n]*?(?= and |[,:.;!?\n]|$)/gi;
/** Words that mean a letter's reader where it goes to a candidate. */
const THEY = /\b(?:he|her|him|his|she|their|them|they)\b/i;

/** Sentences that a prompt has ready for a letter. */
interface OwnLines {
  lines: string[];
  /** The prompt without them. */
  rest: string;
  /** What the reader is told of themselves, in words that only suit somebody else. */
  ofReader: string;
}

/** Finds what a prompt has ready for a letter. */
export function findOwnLines(prompt: string, reader: Reader | undefined): OwnLines {
  const lines: string[] = [];
  const own: string[] = [];
  const tell = (words: string) => {
    if (reader !== 'client' && THEY.test(words)) own.push(words.trim());
    else lines.push(`${capitalizeFirstLetter(words.trim())}.`);
    return ' ';
  };
  let rest = prompt;
  for (const lead of TOLD)
    rest = rest.replace(new RegExp(`${lead}(?<words>.+?)${END_OF_TOLD}`, 'i'), (whole, ...found) => {
      const { words } = found.at(-1) as { words: string };
      return lead.includes(THAT) || SAYS.test(words) ? tell(words) : whole;
    });
  rest = rest.replace(SENTENCE, (words) => {
    if (!SAYS.test(words)) return words;
    const isOnReader = reader !== 'client' && THEY.test(words);
    return isOnReader || TO_READER.test(words) ? tell(words) : ' ';
  });
  for (const [wish, say] of SENTENCES)
    rest = rest.replace(new RegExp(wish, 'i'), (_, ...found) => {
      lines.push(say((found.at(-1) as { words: string }).words.trim()));
      return '';
    });
  rest = rest.replace(DEED, (deed) => {
    lines.push(`[${capitalizeFirstLetter(deed.trim())}]`);
    return ' ';
  });
  return { lines, rest, ofReader: own.join(', and that ') };
}
