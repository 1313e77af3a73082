import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { isTopic, NEVER_WRITTEN } from './left-out-topics.ts';

/** People for whom texts are written. */
export type Reader = 'candidate' | 'client' | 'colleague' | 'referee';

/** What a prompt asks for, whatever it is a prompt for. */
export interface Request {
  /** Its words without those on what is to be left out. */
  wanted: string;
  /** What is to be left out, each as it is named there: "salary", "names". */
  excluded: string[];
  /** What may be to be left out, in words that aren't understood. */
  unread?: string;
  /** How much is asked for at most: lines, whether as bullets or sentences, or words. */
  most: { lines?: number; words?: number };
  /** Whether it asks for what only a language model can do, such as another language or a rating. */
  isBeyondRules: boolean;
  /** For whom the text is, where it says so. */
  reader?: Reader;
  /** Language that it names for the text, other than English. */
  language?: string;
  /** Whether it wants a letter or the like to be written, and not something noted or answered. */
  isLetter: boolean;
}

const UNITS = {
  lines: 'bullets?|(?:bullet )?points?|lines?|sentences?|statements',
  words: 'words',
};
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

/** Words that give something to a text; "don't" before them keeps it out. */
const VERBS = [
  'add|ask|betray|bring|copy|cover|describ|disclos|discuss|giv|go into|identify|includ|let|list|mention|nam|not|print|put|quot',
  'refer|repeat|report|reveal|say|see|shar|show|speak|stat|talk|tell|touch|us|writ',
].join('|');
const WRITE = `(?:${VERBS})(?:e|es|ing)?`;
const LEADS_ON = '(?: (?:about|any ?thing|away|down|for|in|of|on|to|up))*';

/** Words of those who have something left out. */
const LEAVE_OUT = [
  `(?:(?:do|must|should|shall) ?n(?:o|['’])t|never|please not|not to|instead of|rather than) (?:ever |even )?${WRITE}\\b${LEADS_ON}`,
  '(?:leav|keep|cut|strip|tak)(?:e|ing)? (?:out|away|off)(?: of it)?|spare (?:her|him|me|them|us)',
  'without (?:disclos|giv|includ|mention|nam|reveal|say|show)ing',
  '(?:anonymi[sz]|censor|conceal|delet|disguis|exclud|mask|omit|redact|remov|skip)(?:e|ing|ting|ping)?|black(?:ing)? out|(?:stay|steer) (?:away|clear|off)(?: from| of)?',
  '(?:none|nothing|not a word|no (?:word|questions?|talk|details?|information|mention|references?)) (?:about|of|on|regarding|to)',
].join('|');
/** Words that do so before something that has a name, and else tell what somebody lacks: "what they can do without help". */
const WITHOUT = `without(?: (?:${VERBS})ing\\b${LEADS_ON})?|(?<=\\b(?:all|anything|everything) )but|does(?: not|n['’]t) ${WRITE}\\b${LEADS_ON}|except(?:ing)?(?: for)?|apart from|other than|aside from|minus|free of|avoid(?:ing)?|ignor(?:e|ing)|hid(?:e|ing)|no need (?:for|to ${WRITE}${LEADS_ON})|(?<=\\b(?:i|we) )(?:do not|don['’]t) (?:need|want)`;
const NO = '(?:no(?:thing)?|not|nor)(?! (?:fewer|just|later|less|longer|more|only|too)\\b)';
/** Where "no" may stand for "without". */
const PART = '(?:^|[,;:.(–-]|\\b(?:and|but|or|please|so|with))\\s*';

/** Where the words on what is left out end: with the sentence, or with what the text is to hold after all. */
const END = [
  '[.;:!?()\\n]|$',
  `,? (?:and|then|so) (?:(?:please|also|just|only|then|rather|instead) )*(?:${WRITE}|begin|end|focus|keep|make|start|stick|summari[sz]e)\\b`,
  ",? (?:and|but) (?:do not|don['’]t|never)\\b",
  ', (?:no|without)\\b',
  // "Skip the pay, we did that last time"
  ", (?:he|i|it|she|that|they|this|we|you)(?:['’]\\w+)?\\b(?! (?:and|or)\\b)",
  ',? (?:because|but|(?<!\\bneed )for (?:an?|our|the)|in (?:an?|\\d+|bullets?|one|short|three|two)|just|only|please|since|when|where|while|with)\\b',
].join('|');

const EXCLUDES = new RegExp(
  `(?:(?<!\\b(?:can['’]t|cannot|did|not|to|we|who) )\\b(?:${LEAVE_OUT})|(?<weak>(?<!\\bor )\\b(?:${WITHOUT})|${PART}${NO})) (?<after>[^.;:!?()\\n]{1,200}?)(?=${END})|\\b(?:leave|keep|cut|strip|take) (?<within>[^.;:!?()\\n]{1,80}?) (?:out|away|private|secret|to yourself)\\b(?: of (?:it|this|the \\w+))?|(?<hidden>(?:(?!\\b(?:cut|keep|leave|omit|remove|skip|without)\\b)[^,.;:!?()\\n]){1,80}?) (?:(?:(?:is|are|be) )?(?:anonymi[sz]ed|black(?:ed)? out|censored|crossed out|deleted|excluded|hidden|left out|masked|omitted|redacted|removed|replaced|taken out|(?:can|may|must|should)(?: not|n['’]t) (?:appear|be|go|stand))|(?:is|are|be|stays?) (?:confidential|none of \\w+ business|nobody['’]s business|off limits|private|secret))\\b`,
  'gi',
);

/** Words before a thing that don't tell it from others. */
const BEFORE_NAMES =
  /^(?:(?:about|all|also|an?|any|anything|details?|either|even|every|everything|for|her|his|info|information|its|mention|minus|need for|no|nor|not|nothing|of|on|our|parts?|please|questions?|references?|regarding|related to|stuff|talk|that are|that is|the|(?:applicant|candidate)['’]s|their|things?|to do with|whatever|which is|without|words?)\b\s*)+/i;

const AFTER_NAMES =
  /(?<!\bcontact)\s+(?:bits?|details?|information|parts?|questions?|sections?|side|stuff|things?|topics?)$|\s+in$/i;

/** Sentences that leave nothing out: they tell what to do where something is missing, or ask about the talk. */
const LEAVES_NOTHING =
  /\b(?:if|in case|unless)\b.*(?:n['’]t|\b(?:missing|no|not|nothing|unclear|unknown))\b|^(?!\W*(?:can|could|please|will|would)\b.*\byou\b).*\?$/i;

export const LANGUAGE =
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

const READERS: [Reader, string][] = [
  ['candidate', 'applicants?|apprentices?|candidates?|graduates?|interns?|trainees?'],
  ['client', 'clients?|compan(?:y|ies)|customers?|employers?|hiring managers?'],
  ['referee', 'referees?|references?(?! letter)'],
  ['colleague', 'boss|colleagues?|managers?|team'],
];

/** For whom a text is: "to the client", or else "client email". */
export function readReader(prompt: string): Reader | undefined {
  const isFor = (before: string, after: string) =>
    READERS.find(([, names]) =>
      new RegExp(`${before}(?:${names})\\b(?!['’]s)${after}`, 'i').test(prompt),
    )?.[0];
  return (
    isFor(
      '\\b(?:ask|convinc|inform|invit|remind|tell|thank|to)(?:e|ing)? (?:(?:an?|all|each|every|my|our|the|\\w+ed) ){0,3}',
      '',
    ) ??
    isFor('\\b', ' (?:(?:e-?)?mail|follow-?up|letter|message|update)\\b') ??
    isFor('\\b(?:for|let) (?!references?\\b)(?:(?:an?|my|our|the) )?', '')
  );
}

const IN_LANGUAGE = new RegExp(`(?<!\\b(?:experience|fluent|native|skills) )\\bin (${LANGUAGE})\\b`, 'i');
const WRITES_LETTER =
  /(?:^|[.!?\n]|\b(?:can|could|would) you|\band|\bplease)\s*(?:please )?(?:compose|create|draft|prepare|put together|send|word|write)\b(?! (?:down|what|whether|who|why|if))[^.?!\n]{0,60}\b(?:advert(?:isement)?|(?:e-?)?mail|invitation|invite|job ad|letter|linkedin (?:message|post)|message|(?:blog|social media) post|press release|rejection|reply|sms|text message|thank[- ]you|tweet)\b/i;

/** Beginning of a wish to leave something out, but not of one for a short text. */
const UNREAD = new RegExp(
  `${PART}(?:(?:do not|don['’]t|except|hide|never|nothing|omit|skip|without)|(?:leave|keep) (?:\\w+ ){1,5}(?:off|out|private|secret)|(?:no|not)(?! (?:fewer|just|later|less|longer|more|only|too)))\\b(?! (?:delay|else|forget|mind|more|too)\\b)[^.;!?\\n]{2,}`,
  'i',
);

/** Things that people often want left out, and words that may say so. Both in one sentence leave a doubt. */
const [DELICATE, DOUBTFUL] = [
  /\b(?:address|age|compensation|diagnosis|divorce|earnings|employers?|famil(?:y|ies)|health|ill(?:ness(?:es)?)?|kids|money|names?|pay|religion|salar(?:y|ies)|wages?)\b/i,
  /\b(?:already|business|confidential|except|minus|never|no|nobody|none|not|nothing(?! else)|private|secret|without)\b|n['’]t\b/i,
];

/** Words for a text that tells nobody who somebody is. */
const ANONYMOUS = /\b(?:anonym\w+|blind(?= (?:cv|profile|resume|résumé|summary)\b))/i;

/** Short forms that people type, with what they stand for. */
const SHORT_FORMS: [RegExp, string][] = [
  [/\bw\/o(?:ut)?\b/gi, 'without'],
  [/\bw\/ ?/gi, 'with '],
  [/\b(do|does|did|should|must)nt\b/gi, '$1n’t'],
];

export const spellOut = (prompt: string): string =>
  SHORT_FORMS.reduce((text, [short, long]) => text.replace(short, long), prompt);

/** Reads what a prompt asks for. */
export function readRequest(typed: string): Request {
  const prompt = spellOut(typed);
  const excluded = ANONYMOUS.test(prompt) ? ['names'] : [];
  const wanted = prompt
    .replace(ANONYMOUS, '')
    .split(/(?<=[.;!?\n])/)
    .map((sentence) => {
      if (LEAVES_NOTHING.test(sentence)) return sentence;
      return sentence.replace(EXCLUDES, (whole, ...found) => {
        const { weak, after, within, hidden = '' } = found.at(-1) as Record<string, string | undefined>;
        // "A profile with the name blacked out"
        const [lead = ''] = /^.*\b(?:because|but|have|since|so|that|want|with)\b/i.exec(hidden) ?? [];
        const things = after ?? within ?? hidden.slice(lead.length).trim();
        const parts = things.split(/\s*(?:,|\/|&|\b(?:and|or|nor|as well as)\b)\s*/i);
        const names = parts.map((part) => part.replace(BEFORE_NAMES, '').replace(AFTER_NAMES, '').trim());
        // "No small talk, straight to the salary"
        const end = names.findIndex((name) => name && !isTopic(name) && !NEVER_WRITTEN.test(name));
        const isLeft = names.map(
          (name, place) => name !== '' && (!(weak || hidden) || (isTopic(name) && (end < 0 || place < end))),
        );
        if (!isLeft.some(Boolean)) return whole;
        excluded.push(...names.filter((_, place) => isLeft[place]));
        // "No salary, ten questions": what isn't left out is wanted.
        const rest = parts.filter((_, place) => names[place] && !isLeft[place]);
        return `${lead} ${rest.join(', ')} `;
      });
    })
    .join('')
    .replace(/[^\S\n]+/g, ' ')
    .trim();
  const statements = wanted.split(/(?<=[.;!?\n])/).filter((sentence) => !LEAVES_NOTHING.test(sentence));
  const isDoubtful = (sentence: string) => DELICATE.test(sentence) && DOUBTFUL.test(sentence);
  const [unread] = statements.flatMap(
    (sentence) => UNREAD.exec(sentence)?.[0] ?? (isDoubtful(sentence) ? sentence : []),
  );
  const most = Object.entries(UNITS).map(([kind, unit]) => [kind, readMost(prompt, unit)]);
  return {
    wanted,
    excluded: [...new Set(excluded)],
    unread: unread && !NEVER_WRITTEN.test(unread) ? unread.replace(/^\W+/, '').trim() : undefined,
    most: Object.fromEntries(most),
    reader: readReader(wanted),
    language: IN_LANGUAGE.exec(wanted)?.[1],
    isBeyondRules: BEYOND_RULES.test(wanted),
    isLetter: WRITES_LETTER.test(wanted),
  };
}
