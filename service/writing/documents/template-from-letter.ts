import { asList, escapeHtml, splitSentences } from '../../texts/html.ts';
import type { Line } from '../../texts/read-document.ts';
import { isGeneral, LONGEST_SENTENCE, tellsNothing } from './general-words.ts';
import { askForDetails } from './letter-details.ts';
import type { Letter } from './letter-frame.ts';
import { askForName, findIntroduced, withoutPerson, withoutPronouns } from './letter-names.ts';

/** Kind of letter. */
interface Kind {
  words: RegExp;
  /** What it asks for where most of its own words stood. */
  ask?: string;
  /** What a label such as "Location" asks for, with "*" in its place. */
  label?: string;
}

/** What only whoever sends a letter can tell. */
const OWN_WORDS = '[Your own words]';
const TERMS = '[Terms and conditions of the offer]';

const REFERENCE = /\bhas applied\b.{0,500}\brefer(?:ee|ence)\b|\ba reference for\b/is;
const REJECTS =
  /\b(?:to|with) (?:an?|another|other) (?:applicant|candidate)|\b(?:chose\w*|(?:job|position|post|role) to) (?:another|some)|\b(?:decided against|regret|unfortunately)\b|\bsorry to (?:inform|say|tell)\b|(?:not|n['’]t) (?:to )?(?:be(?:en)? )?(?:invit\w+|moving|progress|selected|successful|tak\w+)\b/i;
const OFFERS = /\b(?:our offer|offer(?:ing)? (?:of (?:employment|the)|you (?:a|the)))\b/i;
const INVITES = /\binvit|\byour interview\b|\b(?:like|love|want) to (?:meet|see) you\b/i;
const INTRODUCTION: Kind = {
  words:
    /\b(?:introduc|propos|put forward|submit)\w*\b[^.?!]{0,60}\bcandidates?\b|\battached\b[^.?!]{0,40}\b(?:cvs?|profiles?|r[ée]sum[ée]s?)\b/i,
  ask: '[Summary of the candidate]',
  label: '* of the candidate',
};
const KINDS: Kind[] = [
  { words: REFERENCE },
  INTRODUCTION,
  { words: REJECTS },
  { words: OFFERS, ask: TERMS, label: 'Agreed *' },
  { words: INVITES, label: '* of the interview' },
  { words: /\b(?:progress|search for|status|update)\b/i, ask: '[Summary of the progress]' },
  {
    words:
      /\b(?:enjoyed|good(?! time)|great|lovely|nice|pleasure|thank\w*)\b[^.?!]{0,40}\b(?:call|chat\w*|conversation|meet\w*|speak\w*|talk\w*|time)\b|\b(?:discussed|met|recap|spoke|talked|you (?:mentioned|said|told))\b/i,
    ask: '[Summary of the conversation]',
  },
];
/** Paragraph that asks only for what the one above has asked for last. */
const NEEDLESS = /(?<=\[Your own words\]<\/p>)<p>\[Your own words\]<\/p>/g;

/** What is asked for in letters of all kinds, by the words that stood there. */
const ASKS: [words: RegExp, ask: string][] = [
  [REFERENCE, '[Name of the candidate] has applied for a position and named you as a referee.'],
  [REJECTS, '[Decision]'],
  [OFFERS, TERMS],
  [INVITES, '[Date, time and place of the interview]'],
  [/\bnext steps?\b/i, '[Next steps]'],
  [/\bplease bring\b|\bdocuments?\b/i, '[Documents]'],
];

/** Beginning of a title as far as it is general: "Interview" of "Interview: Sales Manager". */
export const generalTitle = (text: string): string =>
  (text.length <= LONGEST_SENTENCE &&
    askForDetails(text)
      .split(/(?=\s*[:|,(]\s*|\s+[–-]\s+)/)
      .reduce((all, part) => (tellsNothing((all + part).toLowerCase()) ? all + part : all), '')) ||
  '';

/** Label of a fact. What ends like a sentence is one: "One favor: would you ring her?" */
const LABEL =
  /^(?![^:]{0,30}\b(?:are|I|is|we|you)\b)(\p{L}[^:|[\]]{1,30})(?::\s+(?!.*(?:[!?]|\.$))\S| \| [^|]+$)/u;
/** Label of a line such as "Location: Leeds", if it is general. */
const labelOf = (text: string): string | undefined =>
  [LABEL.exec(text)?.[1]].find((label) => label && tellsNothing(label.toLowerCase()));
/** What a label asks for. "Position" alone would ask what somebody told of theirs. */
export const nameLabel = (label: string, name = '*'): string =>
  /^(?:job|position|role|vacancy)$/i.test(label)
    ? 'Name of the position'
    : name.replace('*', name.startsWith('*') ? label : label.toLowerCase());

const toParagraph = (text = '') => (text ? `<p>${escapeHtml(text)}</p>` : '');

/** Line of a letter with the list below it. */
interface Paragraph {
  text: string;
  items: string[];
}

function paragraphsOf(lines: Line[]): Paragraph[] {
  const paragraphs: Paragraph[] = [];
  for (const { text, isItem } of lines) {
    if (isItem && paragraphs.length > 0) paragraphs.at(-1)!.items.push(text);
    else paragraphs.push({ text, items: [] });
  }
  return paragraphs;
}

/**
 * Template (HTML) from a letter. A sentence stays if it would be as true for the next reader, with its names, dates and the like in
 * brackets. It is never cut: all others give way to brackets as a whole. Undefined where none stays.
 */
export function templateFromLetter(letter: Letter): string | undefined {
  const { subject, greeting, addressee, sign, goesOn, body, goodbye, sender = '' } = letter;
  const all = body.map(({ text }) => text).join('\n');
  const introduced = findIntroduced(all);
  const kind = KINDS.find((one) => one.words.test(all) || (one === INTRODUCTION && introduced.length > 0));
  const ofReader = kind === INTRODUCTION ? ' of the client' : '';
  const withoutNames = (text: string) =>
    introduced.reduce(
      (rest, name) => withoutPerson(rest, name, ' of the candidate'),
      withoutPerson(text, addressee, ofReader),
    );

  let hasKept = false;
  const generalize = (text: string, isFine = isGeneral): string | undefined => {
    if (text.length > LONGEST_SENTENCE) return undefined;
    const general = askForDetails(withoutPronouns(withoutNames(text)));
    if (!isFine(general)) return undefined;
    hasKept = true;
    return general;
  };
  const asked = new Set<string>();
  /** How much was told where each "[Your own words]" stands. */
  const lengths: number[] = [];
  const askInstead = (text: string): string => {
    // What people have put in brackets themselves is meant to be filled.
    const own = text.match(/\[[^[\]]+\]/g)?.join(' ');
    const ask = own ?? ASKS.find(([words, one]) => words.test(text) && !asked.has(one))?.[1];
    if (ask) asked.add(ask);
    else lengths.push(text.length);
    return ask ?? OWN_WORDS;
  };
  /** Texts that stay, with one gap for all others between two of them. */
  const rewrite = (texts: string[], isFine?: typeof isGeneral): string[] => {
    const parts: string[] = [];
    let lost = '';
    for (const text of texts) {
      const general = generalize(text, isFine);
      if (general && lost) parts.push(askInstead(lost));
      if (general) parts.push(general);
      lost = general ? '' : `${lost} ${text}`;
    }
    return lost ? [...parts, askInstead(lost)] : parts;
  };
  const rewriteList = (intro: string, items: string[]): string => {
    const lead = generalize(intro)?.replace(/(?<![:?])$/, ':');
    const stays = items.filter((item) => generalize(item, tellsNothing));
    const areQuestions = items.every((item) => item.endsWith('?'));
    if (lead && stays.length > (areQuestions ? 0 : items.length / 2)) {
      return toParagraph(lead) + asList(rewrite(items, tellsNothing).map(escapeHtml));
    }
    return toParagraph([lead, askInstead([intro, ...items].join(' '))].filter(Boolean).join(' '));
  };

  const paragraphs = paragraphsOf(body);
  const blocks = paragraphs.map(({ text, items }, index) => {
    const next = paragraphs[index + 1];
    const isTitle = index === 0 && next && items.length === 0 && !/[.!?,\]]$|[.!?] \p{Lu}\p{Ll}/u.test(text);
    if (isTitle && !labelOf(next.text))
      return toParagraph(generalTitle(withoutNames(text)) || askInstead(text));
    const label = labelOf(text);
    if (label) return toParagraph(`${label}: [${nameLabel(label, kind?.label)}]`);
    const sentences = splitSentences(text);
    const intro = items.length > 0 && sentences.pop();
    return toParagraph(rewrite(sentences).join(' ')) + (intro ? rewriteList(intro, items) : '');
  });
  if (!hasKept) return undefined;

  const start = toParagraph(
    [greeting, addressee && askForName(addressee, ofReader)].filter(Boolean).join(' ') + sign,
  );
  const longest = lengths.indexOf(Math.max(...lengths));
  const ofKind = kind?.ask && !asked.has(kind.ask) ? kind.ask : OWN_WORDS;
  let place = 0;
  return [
    toParagraph(subject && generalTitle(withoutNames(subject))),
    goesOn && blocks[0] ? start.replace('</p>', ' ') + blocks.shift()!.replace('<p>', '') : start,
    ...blocks,
    toParagraph(goodbye),
    toParagraph(sender && '[My name]'),
  ]
    .join('')
    .replaceAll(OWN_WORDS, () => (place++ === longest ? ofKind : OWN_WORDS))
    .replace(NEEDLESS, '');
}
