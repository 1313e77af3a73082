import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import type { Reader } from '../reading/read-request.ts';
import { PEOPLE } from '../reading/topics.ts';

const WHO = `(?: (?:(?:for|from|to) )?(?:(?:an?|all|each|my|our|the) )*${PEOPLE})?`;
const TO_READER = (words: string) =>
  words
    .replace(/\b(?:her|his|their)\b/gi, 'your')
    .replace(/ (?:by|in|via) (?:an )?(?:e-?mail|letter|message)\b.*| from the (?:candidate|client)s?\b/i, '');
const OF_ANY = (thing: string) => (/^(?:an?|the|your)\b/i.test(thing) ? thing : `your ${thing}`);

/** Wishes for a sentence of a letter, which a prompt has ready for it: "remind them to send the contract". */
const SENTENCES: [wish: RegExp, say: (words: string) => string][] = [
  [
    new RegExp(`\\bremind\\w*${WHO} (?:by (?:mail|text) )?to (?<words>[^.;!?\\n]+)`, 'i'),
    (deed) => `This is a short reminder to ${TO_READER(deed)}.`,
  ],
  [
    new RegExp(
      `\\bremind\\w*(?: (?:e-?mail|message|letter))?${WHO} (?:about|for|of) (?<words>[^.;!?\\n]+)`,
      'i',
    ),
    (thing) => `This is a short reminder of ${OF_ANY(TO_READER(thing))}.`,
  ],
  [
    new RegExp(`\\b(?:ask|request)(?:s|ing)?${WHO} for (?!.*\\bfeedback\\b)(?<words>[^.;!?\\n]+)`, 'i'),
    (thing) => `Could you please send me ${OF_ANY(TO_READER(thing))}?`,
  ],
  [
    new RegExp(`\\b(?:ask|request)(?:s|ing)?${WHO} to (?<words>[^.;!?\\n]+)`, 'i'),
    (deed) => `Could you please ${TO_READER(deed)}?`,
  ],
];

/** What somebody is told, as a prompt puts it: "tell the client that the candidate withdrew". */
const TOLD = new RegExp(
  `(?:(?:\\b(?:add|explain\\w*|inform\\w*|know|letter|mail|mention\\w*|message|note|say\\w*|tell\\w*|writ\\w+)|${PEOPLE}) that|\\bsaying|[,:](?: and)?(?= (?:I|we)\\b)) (?<words>(?:an?|he|I|it|nobody|our|she|some(?:body|one)?|the|their|there|they|this|we|your?)\\b[^.;!?\\n]+)`,
  'i',
);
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
  let [rest, ofReader] = [prompt, ''];
  const told = TOLD.exec(rest)?.groups?.words;
  if (told && reader !== 'client' && THEY.test(told)) ofReader = told.trim();
  else if (told) lines.push(`${capitalizeFirstLetter(told.trim())}.`);
  if (told) rest = rest.replace(TOLD, '');
  for (const [wish, say] of SENTENCES) {
    const words = wish.exec(rest)?.groups?.words;
    if (!words) continue;
    lines.push(say(words.trim()));
    rest = rest.replace(wish, '');
  }
  return { lines, rest, ofReader };
}
