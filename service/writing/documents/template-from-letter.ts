import { asList, escapeHtml, splitSentences } from '../../texts/html.ts';
import type { Line } from '../../texts/read-document.ts';
import { isGeneral, LONGEST_SENTENCE, tellsNothing } from './general-words.ts';
import { askForDetails } from './letter-details.ts';
import type { Letter } from './letter-frame.ts';
import { askForName, findIntroduced, withoutPerson } from './letter-names.ts';

/** Kind of letter, with what it asks for where a sentence can't stay. */
interface Kind {
  words: RegExp;
  ask: string;
  /** What a label such as "Location" asks for, with "*" in its place. */
  label?: string;
  /** What stands for a time to come. */
  when?: string;
}

const [WHEN, WHEN_AND_WHERE] = ['[Date and time]', '[Date, time and place]'];
const INTRODUCTION: Kind = {
  words:
    /\b(?:introduc|propos|put forward|submit)\w*\b[^.?!]{0,60}\bcandidates?\b|\battached\b[^.?!]{0,40}\b(?:cvs?|profiles?|r[ée]sum[ée]s?)\b/i,
  ask: '[Summary of the candidate]',
  label: '* of the candidate',
};
const KINDS: Kind[] = [
  {
    words: /\bhas applied\b.{0,500}\brefer(?:ee|ence)\b/is,
    ask: '[Name of the candidate] has applied for a position and named you as a referee.',
  },
  { words: /\boffer(?:ing)? (?:of employment|you)\b/i, ask: '[Agreed terms]', label: 'Agreed *' },
  {
    words: /\binvit|\byour interview\b|\b(?:like|love|want) to (?:meet|see) you\b/i,
    ask: '[Date, time and place of the interview]',
    label: '* of the interview',
    when: WHEN_AND_WHERE,
  },
  { words: /\b(?:progress|search for|status|update)\b/i, ask: '[Summary of the progress]' },
  {
    words:
      /\b(?:enjoyed|good|great|lovely|nice|pleasure|thank\w*)\b[^.?!]{0,40}\b(?:call|chat\w*|conversation|meet\w*|speak\w*|talk\w*|time)\b|\b(?:discussed|met|recap|spoke|talked|you (?:mentioned|said|told))\b/i,
    ask: '[Summary of the conversation]',
  },
];
/** What only whoever sends a letter can tell. */
const OWN_WORDS = '[Your own words]';

const REJECTS =
  /\b(?:to|with) (?:an?|another|other) (?:applicant|candidate)|\bregret\b|(?:not|n['’]t) (?:to )?(?:be(?:en)? )?(?:invit\w+|moving|progress|successful|taking)\b/i;
/** What is asked for in letters of all kinds, by the words of a sentence or above a list. */
const ASKS: [words: RegExp, ask: string][] = [
  [REJECTS, 'Decision'],
  [/\bnext steps?\b|^(?:I|we)(?:['’]ll| will)\b/i, 'Next steps'],
  [/\b(?:following|these|your) questions\b/i, 'Open questions'],
  [/\bplease bring\b|\bdocuments?\b/i, 'Documents'],
];

/** Places at which a sentence may be cut. */
const CUTS =
  /(?=, | [–-] )|(?<!,)(?= (?:about|and|as|at|because|for|from|in|of|on|regarding|to (?:our|the|your|\p{Lu}\S*)|where|which|who|with)\b)(?<!\b(?:ask|look|wait)(?:ing)?)(?![^[]*\])/u;
/** What stays beside something that was cut: another part of the sentence, and what is asked for. */
const STANDS_ALONE = /^(?:, (?!which|who)| [–-] | and )|^ (?:at|by|for|from|on|until) \[[^\]]*\]$/;
/** Conditions say what the rest is worth, so that they can't just be cut. */
const CONDITION = /\b(?:if|not|once|provided|subject|unless|until|when)\b/;
/** What a sentence can't do without: "The position at Tidewell has been filled." */
const HOLDS_VERB =
  /^ (?!and|as|because|where|which|who).*\b(?:are|can|did|do|does|had|has|have|is|was|were|will|would)\b/;
const NEEDS_MORE = /\b(?:are|be|is|was|were)$/;
const FEWEST_WORDS = 4;

/** Sentence without what wouldn't be true for the next reader. Undefined where too little of it would stay. */
function keepGeneral(sentence: string, isFine = isGeneral): string | undefined {
  const [, words = '', end = ''] = /^(.*?)([.!?]?)$/s.exec(sentence)!;
  const [first = '', ...others] = words.split(CUTS);
  let kept = first;
  let isCut = false;
  for (const part of others) {
    if (isCut && !STANDS_ALONE.test(part)) continue;
    isCut = !isFine(kept + part + end);
    if (!isCut) kept += part;
    else if (HOLDS_VERB.test(part) || NEEDS_MORE.test(kept)) return undefined;
    else if (CONDITION.test(part)) kept += `, ${OWN_WORDS}`;
  }
  const whole = kept.replace(/,?(?: and)?$/, '') + end;
  const isEnough = kept === words || kept.split(' ').length >= FEWEST_WORDS;
  return isEnough && isFine(whole) ? whole : undefined;
}

/** Beginning of a title as far as it is general: "Interview" of "Interview: Sales Manager". */
export const generalTitle = (text: string): string =>
  (text.length <= LONGEST_SENTENCE &&
    askForDetails(text)
      .split(/(?=\s*[:|,(]\s*|\s+[–-]\s+)/)
      .reduce((all, part) => (tellsNothing((all + part).toLowerCase()) ? all + part : all), '')) ||
  '';

/** Label of a fact. What ends with a question mark is a sentence: "One favor: would you ring her?" */
const LABEL = /^(?![^:]{0,30}\b(?:are|I|is|we|you)\b)(\p{L}[^:|[\]]{1,30})(?::\s+(?!.*\?)\S| \| [^|]+$)/u;
/** Label of a line such as "Location: Leeds", if it is general. */
const labelOf = (text: string): string | undefined =>
  [LABEL.exec(text)?.[1]].find((label) => label && tellsNothing(label.toLowerCase()));
/** What a label asks for. "Position" alone would ask what somebody told of theirs. */
export const nameLabel = (label: string, name = '*'): string =>
  /^(?:job|position|role|vacancy)$/i.test(label)
    ? 'Name of the position'
    : name.replace('*', name.startsWith('*') ? label : label.toLowerCase());

/** Words that mean what an earlier sentence named. */
const REFERS = /\b(?:bring|check|complete|forget|read|return|send|sign) (?:it|them|these|those)\b/i;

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
 * Template (HTML) from a letter. What would be as true for the next reader stays; all else is asked for in brackets, or isn't
 * there. Undefined where too little stays.
 */
export function templateFromLetter(letter: Letter): string | undefined {
  const { subject, greeting, addressee, sign, goesOn, body, goodbye, sender = '' } = letter;
  const all = body.map(({ text }) => text).join('\n');
  const introduced = findIntroduced(all);
  const isIntroduction = introduced.length > 0 || INTRODUCTION.words.test(all);
  const others = REJECTS.test(all) ? [] : KINDS;
  const kind = isIntroduction ? INTRODUCTION : others.find(({ words }) => words.test(all));
  const ofReader = isIntroduction ? ' of the client' : '';
  const withoutNames = (text: string) =>
    introduced.reduce(
      (rest, name) => withoutPerson(rest, name, ' of the candidate'),
      withoutPerson(text, addressee, ofReader),
    );

  const asked = new Set<string>();
  /** Asks for something, unless the letter does so already. */
  const ask = (text?: string) => (!text || asked.has(text) ? '' : asked.add(text) && text);
  /** Asks for what a text has told. */
  const askInstead = (text: string): string => {
    const [, other] = ASKS.find(([words]) => words.test(text)) ?? [];
    return ask(other ? `[${other}]` : kind?.ask);
  };
  /** What stays of a text that holds names, dates and the like. */
  const generalize = (text: string, isFine = isGeneral): string | undefined => {
    if (text.length > LONGEST_SENTENCE) return undefined;
    const ofAnybody = withoutNames(text).replace(/\b(?:her|him)(?=[.,;!?]| again)/g, 'them');
    return keepGeneral(askForDetails(ofAnybody), isFine)?.replace(WHEN, kind?.when ?? WHEN);
  };

  let [kept, lost] = [0, 0];
  const rewrite = (sentences: string[]): string => {
    let isLost = false;
    const words = sentences.map((sentence) => {
      // Where the sentence before didn't stay, nobody knows what "it" is.
      const general = isLost && REFERS.test(sentence) ? undefined : generalize(sentence);
      // What people have put in brackets themselves is meant to be filled.
      const stays = general ?? sentence.match(/\[[^[\]]+\]/g)?.join(' ');
      isLost = stays === undefined;
      if (isLost) lost++;
      else kept++;
      return stays ?? askInstead(sentence);
    });
    return words.filter(Boolean).join(' ');
  };
  const rewriteList = (intro: string, items: string[]): string => {
    const lead = generalize(intro)?.replace(/(?<![:?])$/, ':');
    const stays = items.flatMap((item) => generalize(item, tellsNothing) ?? []);
    kept += stays.length;
    lost += items.length - stays.length;
    if (lead && stays.length > items.length / 2) return toParagraph(lead) + asList(stays.map(escapeHtml));
    const instead = askInstead(intro);
    return toParagraph(instead && [lead, instead].filter(Boolean).join(' '));
  };

  const paragraphs = paragraphsOf(body);
  const blocks = paragraphs.map(({ text, items }, index) => {
    const next = paragraphs[index + 1];
    const isTitle = index === 0 && next && items.length === 0 && !/[.!?,\]]$|[.!?] \p{Lu}\p{Ll}/u.test(text);
    if (isTitle && !labelOf(next.text)) return toParagraph(generalTitle(withoutNames(text)));
    const label = labelOf(text);
    if (label) return toParagraph(`${label}: [${nameLabel(label, kind?.label)}]`);
    const sentences = splitSentences(text);
    if (items.length === 0) return toParagraph(rewrite(sentences) || ask(OWN_WORDS));
    const intro = sentences.pop()!;
    return toParagraph(rewrite(sentences)) + rewriteList(intro, items);
  });
  const isEnough = kept > 1 || (kept > 0 && (lost === 0 || [...asked].some((one) => one !== OWN_WORDS)));
  if (!isEnough) return undefined;

  const start = toParagraph(
    [greeting, addressee && askForName(addressee, ofReader)].filter(Boolean).join(' ') + sign,
  );
  const template = [
    toParagraph(subject && generalTitle(withoutNames(subject))),
    goesOn && blocks[0] ? start.replace('</p>', ' ') + blocks.shift()!.replace('<p>', '') : start,
    ...blocks,
    toParagraph(goodbye),
    toParagraph(sender && '[My name]'),
  ].join('');
  const isAskedTwice = kind?.when && template.includes(kind.when);
  return isAskedTwice
    ? template.replace(kind.ask, '').replace(/(?<=<p>) | (?=<\/p>)|<p><\/p>/g, '')
    : template;
}
