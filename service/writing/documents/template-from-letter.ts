import { asList, escapeHtml, splitSentences } from '../../texts/html.ts';
import type { Line } from '../../texts/read-document.ts';
import { CURRENCY_NAME } from '../amounts/name-currency.ts';
import { JOB_TITLE } from '../reading/job-titles.ts';
import { isGeneral, LONGEST_SENTENCE } from './general-words.ts';
import { askForDetails } from './letter-details.ts';
import type { Letter } from './letter-frame.ts';

/** Kind of letter, with what it asks for where a sentence can't stay: the first words that such a sentence holds count. */
interface Kind {
  words: RegExp;
  asks: [words: RegExp, ask: string][];
  /** What a label such as "Location" asks for. */
  nameLabel?: (label: string) => string;
}

const MONEY = new RegExp(`\\p{Sc}|\\b(?:bonus|compensation|pay|rate|salary|wage|${CURRENCY_NAME})\\b`, 'iu');
const TIME_OR_PLACE =
  /\d|\b(?:address|building|desk|floor|located|location|office|parking|reception|room|street|studio|takes? place)\b/i;
const WHEN_AND_WHERE = 'Date, time and place: [Date, time and place of the interview]';
const FEEDBACK: Kind['asks'][number] = [
  /\b(?:client|manager|panel|team|their|they)\b.*\b(?:feedback|felt|impressed|less sure|liked|loved)\b/i,
  'Feedback: [Feedback of the client]',
];
const REJECTS =
  /\b(?:another (?:applicant|candidate|person)|some(?:body|one) else|(?:chosen|decided) to (?:go|move|proceed) (?:ahead |forward |on )?with (?:an?|other)|(?:not|n['’]t) (?:be moving|be progressing|be taking|(?:been )?(?:selected|shortlisted|successful)|moving? (?:ahead|forward|on))|offer(?:ed)? (?:it|(?:the|this) (?:job|position|post|role)) to|gone with (?:an?|some(?:body|one))|not able to give (?:it|you) a positive|(?:no|n['’]t have (?:any|an?)) (?:suitable )?(?:openings?|positions?|roles?|vacanc(?:y|ies))|other (?:applicants|candidates)|regret|reject\w*|sorry to (?:say|tell)|unsuccessful|won['’]t be (?:moving|taking))\b/i;

const ASKS_REFEREE =
  /\b(?:gave|given|list(?:ed|s)|name[ds]?)\b[^.?!]{0,60}\b(?:referee|reference)\b|\bhas applied\b[^.?!]{0,150}\b(?:contact you|referee|reference)\b/i;

const KINDS: Kind[] = [
  { words: REJECTS, asks: [[REJECTS, '[Decision]']] },
  {
    words: ASKS_REFEREE,
    asks: [[ASKS_REFEREE, '[Name of the candidate] has applied for a position and named you as a referee.']],
  },
  {
    words:
      /\b(?:contract of employment|job is yours|(?:extend|make) (?:you )?an offer|offer (?:letter|of employment|you (?:a|the))|(?:delighted|happy|pleased) to offer|they (?:would like to )?offer)\b/i,
    asks: [
      [MONEY, 'Salary: [Agreed salary]'],
      [/\b(?:begin|first day|join|start)\b/i, 'Start: [Start date]'],
      [/\b(?:benefits?|holidays?|hours|insurance|leave|pension|week)\b/i, 'Other terms: [Agreed terms]'],
    ],
    nameLabel: (label) => {
      if (/\b(?:compensation|pay|salary|wage)\b/i.test(label)) return 'Agreed salary';
      return /^start/i.test(label) ? 'Start date' : `Agreed ${label.toLowerCase()}`;
    },
  },
  {
    words:
      /\b(?:interview(?: confirmation|ers?| is| takes)|invit\w+|(?:confirm|for) (?:an|your) interview|(?:like|love|want) to (?:meet|see) you|trial day|your interview)\b/i,
    asks: [
      [
        /\binvit(?:e|ing) you\b|\binvitation to\b|\b(?:like|love) to (?:meet|see) you\b/i,
        'We would like to invite you to an interview on [Date, time and place].',
      ],
      FEEDBACK,
      [TIME_OR_PLACE, WHEN_AND_WHERE],
    ],
    nameLabel: (label) => (/interview/i.test(label) ? label : `${label} of the interview`),
  },
  {
    words:
      /\b(?:progress (?:on|report)|search for (?:a|an|the|your)|(?:current|week['’]s) status|status (?:of|report)|(?:search|status|weekly) update|update on)\b/i,
    asks: [[/(?:)/, '[Summary of the progress]']],
  },
];
const SUMMARY = '[Summary of the conversation]';
/** Letter after any other conversation. */
const OTHER: Kind = {
  words: /(?!)/,
  asks: [
    [
      /^(?:(?:and|in the meantime|so|then),? )*(?:I|we)(?:['’]ll| will| am going to| are going to)\b/i,
      'Next steps: [Next steps]',
    ],
    FEEDBACK,
    [
      /\b(?:as discussed|hear(?:ing)? about|learn(?:ing)? (?:about|more)|recap|we (?:discussed|spoke|talked)|you(?:['’]re| are) looking|you (?:asked|mentioned|need|said|told|want))\b/i,
      SUMMARY,
    ],
  ],
  nameLabel: (label) => (/^date$/i.test(label) ? 'Date of the appointment' : label),
};
/** Letter that brings somebody to its reader, or tells of them. */
const INTRODUCTION: Kind = {
  words: /(?!)/,
  asks: [[/(?:)/, '[Summary of the candidate]']],
  nameLabel: (label) => `${label} of the candidate`,
};

const NAME = "\\p{Lu}[\\p{L}'’-]+";
const INTRODUCES = new RegExp(
  `\\b(?:[Ii]ntroduc(?:e|ing)|[Pp]resent(?:ing)?|[Rr]ecommend|[Ss]uggest|[Pp]ropose|[Cc]andidate|(?:CV|cv|[Pp]rofile|[Rr][ée]sum[ée]|[Rr]eference) (?:for|of))\\b(?:,| \\p{Ll}+){0,5} (?:(?:Mr|Mrs|Ms|Miss|Dr|Prof)\\.? )?(${NAME} ${NAME})`,
  'gu',
);
/** The same without names. */
const BRINGS_SOMEBODY =
  /\b(?:introduc\w+|present\w*|propos\w+|put(?:ting)? forward|recommend\w*|submit\w*|suggest\w*)\b[^.?!]{0,60}\bcandidates?\b|\battach(?:ed)? (?:both|her|his|the|their|three|two) [^.?!]{0,30}\b(?:cvs?|profiles?|r[ée]sum[ée]s?)\b/i;
/** Who is brought to the reader of a letter, by name. */
const findIntroduced = (text: string): string[] =>
  [...text.matchAll(INTRODUCES)].map(([, name = '']) => name).filter((name) => !JOB_TITLE.test(name));

const TITLE = '\\b(?:Mr|Mrs|Ms|Miss|Mx|Dr|Prof|Professor|Sir|Dame|Lord|Lady|Rev|Herr|Frau)\\b\\.?';
const TITLES = new RegExp(`${TITLE} (?:(?:and|&) ${TITLE} )?`, 'g');
const TITLED = new RegExp(`${TITLE} \\[(?:First n|Last n|N)ame`, 'g');

/** What asks for somebody, by the parts of their name. */
function promptsFor(person: string, whose = ''): [string, string][] {
  if (!person) return [];
  const isFormal = person.search(TITLES) >= 0;
  const [first = '', ...others] = person
    .replace(TITLES, '')
    .split(' ')
    .filter((word) => /^\p{L}/u.test(word));
  return [
    [first, `[${isFormal ? 'Name' : 'First name'}${whose}]`],
    ...others.map((word): [string, string] => [word, `[Last name${whose}]`]),
  ];
}

/** Text in which prompts stand for people. A name that is a word, too, is none at the beginning of a sentence. */
const withoutNames = (text: string, prompts: Map<string, string>) =>
  text
    .replace(/(?<!\[[^\]]{0,80})\p{Lu}[\p{L}-]*(?:['’]\p{Lu}[\p{L}-]*)*/gu, (word, index: number) => {
      const isWord = index === 0 && text.charAt(word.length) !== ',' && isGeneral(word.toLowerCase());
      return (!isWord && prompts.get(word)) || word;
    })
    .replace(/\[First name([^\]]*)\](?: \[Last name\1\])+/g, '[Name$1]')
    .replace(/(\[My name\])(?: \[My name\])+/g, '$1')
    .replace(TITLED, '[Name');

/** Label of a fact. What ends with a question mark is a sentence: "One favor: would you ring her?" */
const LABEL = /^(?![^:]{0,30}\b(?:are|I|is|we|you)\b)(\p{L}[^:|[\]]{1,30})(?::\s+(?!.*\?)\S| \| [^|]+$)/u;
/** What a label asks for. "Position" alone would ask what somebody told of theirs. */
export const nameLabel = (label: string, name = (words: string) => words): string =>
  /^(?:job|position|role|vacancy)$/i.test(label) ? 'Name of the position' : name(label);

/** Label of a line such as "Location: Leeds", if it is general. */
function labelOf(text = ''): string | undefined {
  const label = LABEL.exec(text)?.[1];
  return label && isGeneral(label.toLowerCase(), true) ? label : undefined;
}

/** What stands for a list of which little is general, by the words above it. */
const LISTS: [words: RegExp, ask: string][] = [
  [/\bactions?\b|\bhappens?\b|\bnext\b|\bsteps?\b|\bwill\b/i, 'Next steps'],
  [/\bneed from you\b|\bquestions?\b/i, 'Open questions'],
  [/\bdocuments?\b|\bbring\b/i, 'Documents'],
  [/\b(?:discuss\w*|points|recap\w*|spoke|summar\w+|talk\w*)\b/i, 'Summary of the conversation'],
];

/** Words above a list. */
const toIntro = (words: string) => words.replace(/(?<![?:])$/, ':');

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

/** Words that mean what an earlier sentence named. */
const REFERS =
  /^(?:if (?:not|so)|no rush)\b|\b(?:it(?! (?:has been|is|was|would be) (?:an? |so |really |very )*(?:good|great|lovely|nice|pleasure)\b)|them|they|these|those|yours)\b|\b(?:this|that)(?=[.,;!?]|$|['’]s\b| (?:is|means|was|will|would)\b)/i;

/** Sentence with two halves, of which the second can stand alone. */
const SECOND_HALF = /^((?:I|We) )(?!.*\bnot\b).{1,200}? and ((?:hope|look|will|wish|would) .*)$/;

const THANKS = /^(?:(?:many|so much|and) )?(?:thanks|thank you|(?:I|we) (?:really )?appreciate)\b/i;

/** Conditions, which say nothing alone, and words whose "and" parts nothing. */
const [CONDITION, PAIRS] = [
  /^(?:although|as|because|if|once|should|since|when|while)\b[^,]*(?:,|$)/i,
  /\b(?:between|both)\b/i,
];
const FEWEST_WORDS = 4;
/** "The pleasant" of "the pleasant and informative talk", unless what follows is a part of its own. */
const IN_PHRASE = /\b(?:an?|our|the|this|your) (?:\w+ )?\w+$/i;
const IS_PART =
  /^(?:an?|for|have|hope|I|it|look|our|please|take|that|the|thank|to|we|will|wish|would|you|your)\b/i;

/** Sentence with ever fewer of the things that it says: "Thank you for your time and for the tour of the bakery." */
function withoutLast(sentence: string): string[] {
  const between = THANKS.test(sentence) ? /,? (?:and|as well as) |, /g : /,? and /g;
  const [{ length } = ''] = CONDITION.exec(sentence) ?? [];
  return [...sentence.matchAll(between)]
    .filter(
      ({ index, 0: { length: size } }) =>
        !IN_PHRASE.test(sentence.slice(0, index)) || IS_PART.test(sentence.slice(index + size)),
    )
    .map(({ index }) => sentence.slice(0, index))
    .filter((start) => start.length > length && !PAIRS.test(start) && start.split(' ').length >= FEWEST_WORDS)
    .map((start) => start + (/[.!?]$/.exec(sentence)?.[0] ?? ''))
    .toReversed();
}

/** Beginning of a title as far as it is general: "Interview" of "Interview: Sales Manager". */
export function generalTitle(text: string): string {
  if (text.length > LONGEST_SENTENCE) return '';
  const parts = askForDetails(text).split(/(?=\s*[:|,(]\s*|\s+[–-]\s+)/);
  const end = parts.findIndex((part) => !isGeneral(part.toLowerCase()));
  return parts.slice(0, end < 0 ? undefined : end).join('');
}

const toParagraph = (text = '') => (text ? `<p>${escapeHtml(text)}</p>` : '');

/** What is asked for below a paragraph: "Salary: [Agreed salary]". */
const IN_OWN_LINE = /^[^[\]]+: \[/;

/** What only whoever sends a letter can tell. */
const OWN_WORDS = '[Your own words]';

/** Least share of a document that must be understood: the rest of one that says something else is no template. */
const LEAST_UNDERSTOOD = 1 / 3;
/** Fewest sentences of a letter that must be. */
const FEWEST_UNDERSTOOD = 2;

/**
 * Template (HTML) from a letter. What would be as true for the next reader stays; all else is asked for in brackets, or isn't
 * there. Undefined where too little stays.
 */
export function templateFromLetter(letter: Letter): string | undefined {
  const { subject, greeting, addressee, sign, goesOn, body, goodbye, sender = '' } = letter;
  const all = body.map(({ text }) => text).join('\n');
  const introduced = findIntroduced(all);
  const isIntroduction = introduced.length > 0 || BRINGS_SOMEBODY.test(all);
  const kind = isIntroduction ? INTRODUCTION : (KINDS.find(({ words }) => words.test(all)) ?? OTHER);
  const reader = promptsFor(addressee, isIntroduction ? ' of the client' : '');
  const prompts = new Map([
    ...promptsFor(sender).map(([name]) => [name, '[My name]'] as const),
    ...introduced.flatMap((name) => promptsFor(name, ' of the candidate')),
    ...reader,
  ]);
  const asked = new Set<string>();
  /** Asks for something, unless the letter does so already. */
  const ask = (text = '') => (asked.has(text) ? '' : asked.add(text) && text);
  const counts = { all: 0, understood: 0, kept: 0 };
  /** Whether the last sentence couldn't stay. */
  let isLost = false;

  /** What stays of a sentence, with its details asked for. Undefined where it tells of somebody. */
  const generalize = (sentence: string, isAsked?: boolean): string | undefined => {
    if (sentence.length > LONGEST_SENTENCE) return undefined;
    const ofAnybody = sentence.replace(
      /\b(?:her|him)(?=[.,;!?]|$| (?:again|as|at|for|in|on|soon|to|without)\b)/g,
      'them',
    );
    const text = askForDetails(withoutNames(ofAnybody, prompts));
    if (/^\[[^\]]*candidate\](?!.*\?)/.test(text)) return undefined;
    // "We liked your bridge and would like to invite you"
    const [, who = '', second = ''] = SECOND_HALF.exec(text) ?? [];
    // What a letter is for is not what it may lose.
    const shorter = withoutLast(text).filter(
      (words) => !kind.words.test(text) || kind.words.test(words.slice(0, -1)),
    );
    return [text, second && who + second, ...shorter].find((words) => words && isGeneral(words, isAsked));
  };

  /** Sentence that tells what the letter is for, as far as it is general: "We're pleased to offer you the post". */
  const keepCore = (sentence: string): string | undefined => {
    if (sentence.length > LONGEST_SENTENCE) return undefined;
    const parts = sentence.split(/(?=[,;:]\s|\s[–-]\s)/);
    const starts = parts.map((_, index) => parts.slice(0, -1 - index).join(''));
    const core = starts.find((start) => kind.words.test(start) && generalize(start) !== undefined);
    if (!core) return undefined;
    const rest = sentence.slice(core.length);
    const [, instead = OWN_WORDS] = kind.asks.find(([pattern]) => pattern.test(rest)) ?? [];
    asked.add(instead);
    const kept = generalize(core)!;
    // A sentence that asks for the date asks for the place, too.
    if (/\[Date/.test(kept) && /\[Date/.test(instead))
      return `${kept.replace('[Date and time]', '[Date, time and place]')}.`;
    return `${kept}, ${instead.replace(/^.*(?=\[)/, '')}.`;
  };

  const rewriteText = (text: string): string => {
    if (!text) return '';
    const lines: string[] = [];
    let isKnown = false;
    /** Whether the last sentences sum up what was said, as the next ones then do, too. */
    let isSummary = false;
    const words = splitSentences(text).map((sentence) => {
      const general = isLost && REFERS.test(sentence) ? undefined : generalize(sentence);
      // What people have put in brackets themselves is meant to be filled.
      const stays = general ?? keepCore(sentence) ?? sentence.match(/\[[^[\]]+\]/g)?.join(' ');
      const asks = kind.asks.filter(([pattern]) => pattern.test(sentence)).map(([, one]) => one);
      const isUnderstood = stays !== undefined || asks.length > 0 || isSummary;
      isSummary = stays === undefined && (isSummary || asks.includes(SUMMARY));
      isKnown ||= isUnderstood;
      counts.all++;
      if (isUnderstood) counts.understood++;
      isLost = false;
      if (stays !== undefined) counts.kept++;
      if (stays !== undefined) return stays;
      const inline = asks.find((one) => !IN_OWN_LINE.test(one));
      // A summary may well be what the next sentence speaks of.
      isLost = !inline;
      if (!inline) lines.push(...asks.map(ask));
      return ask(inline);
    });
    const kept = [words.filter(Boolean).join(' '), ...lines].map(toParagraph).join('');
    return isKnown ? kept : toParagraph(ask(OWN_WORDS));
  };

  const rewriteList = (intro: string, items: string[]): string => {
    const stays = items.map((item) => generalize(item, true)).filter((item) => item !== undefined);
    const instead = LISTS.find(([words]) => words.test(intro))?.[1];
    const lead = generalize(intro);
    counts.all += 1 + items.length;
    counts.understood += stays.length;
    counts.kept += stays.length;
    if (stays.length <= items.length / 2 && instead) {
      counts.understood += 1 + items.length - stays.length;
      return toParagraph(ask(`${toIntro(lead ?? instead)} [${instead}]`));
    }
    return lead && stays.length > 0 ? toParagraph(toIntro(lead)) + asList(stays.map(escapeHtml)) : '';
  };

  const paragraphs = paragraphsOf(body);
  const blocks = paragraphs.map(({ text, items }, index) => {
    const isBeforeLabel = labelOf(paragraphs[index + 1]?.text) !== undefined;
    const isTitle =
      index === 0 && paragraphs.length > 1 && items.length === 0 && !/[.!?](?:\s|$)|[,\]]$/.test(text);
    if (isTitle && !isBeforeLabel) return toParagraph(generalTitle(withoutNames(text, prompts)));
    const label = labelOf(text);
    if (label) return toParagraph(ask(`${label}: [${nameLabel(label, kind.nameLabel)}]`));
    if (items.length === 0)
      return rewriteText(text).replace(/(?<=\p{L})(?=<\/p>$)/u, isBeforeLabel ? ':' : '');
    const sentences = splitSentences(text);
    return rewriteText(sentences.slice(0, -1).join(' ')) + rewriteList(sentences.at(-1)!, items);
  });
  const least = Math.max(Math.min(FEWEST_UNDERSTOOD, counts.all), counts.all * LEAST_UNDERSTOOD);
  const isUnderstood = (counts.kept > 0 || asked.has(SUMMARY)) && counts.understood >= least;
  if (!isUnderstood) return undefined;

  const name = reader.length > 1 ? reader[0]![1].replace('First name', 'Name') : reader[0]?.[1];
  const start = toParagraph([greeting, name].filter(Boolean).join(' ') + sign);
  const template = [
    toParagraph(subject && generalTitle(subject)),
    goesOn && blocks[0] ? start.replace('</p>', ' ') + blocks.shift()!.replace('<p>', '') : start,
    ...blocks,
    toParagraph(goodbye),
    toParagraph(sender && '[My name]'),
  ].join('');
  const isTimeAsked = /\[(?:Date, time and place|\w+ of the interview)\]/.test(template);
  return isTimeAsked ? template.replace(toParagraph(WHEN_AND_WHERE), '') : template;
}
