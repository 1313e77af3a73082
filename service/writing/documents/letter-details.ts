import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { NUMBER_WORD } from '../amounts/numbers.ts';
import { findTimes } from '../amounts/times.ts';
import { JOB_TITLE } from '../reading/job-titles.ts';
import { isGeneral } from './general-words.ts';

const CLOCK =
  /\b(?:(?:at|from|until|till|by|before|after|around|between) )?(?:\d{1,2}(?:[.:]\d\d)?\s?(?:[ap]m\b|[ap]\.m\.|o['’]clock|h\b)|\d{1,2}[.:]\d\d|(?:noon|midday|lunch ?time)\b)(?: [A-Z]{2,4}\b)?|\b(?:at|from|until|till) (?:\d{1,2}|one|two|three|four|five|six|seven|eight|nine|ten|eleven|twelve)\b/g;
const DAY =
  /\b(?:(?:by|until|before|from|since|over|during) )?(?:today|tonight|tomorrow|yesterday|(?:this|last|next|the following) (?:morning|afternoon|evening|(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day|week|month|year|weekend)|\d{4}-\d\d-\d\d|\d{1,2}[./]\d{1,2}[./]\d{2,4}|the \d{1,2}(?:st|nd|rd|th))\b/gi;
/** What stands between the parts of one time, as in "Thursday, 12 March 2026 at 10 am". */
const BETWEEN_TIMES = /^[,\s]*(?:(?:and|at|from|of|on|or|the|to|until|–|-)[\s,]*)*$/i;
/** What tells a time in particular, unlike "any time" and "a good break". */
const CERTAIN =
  /\d|^(?:in|within)\b|\b(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day|\b(?:January|February|March|April|May|June|July|August|September|October|November|December)\b|\b(?:coming|following|new|next|this) (?:month|week|weekend|year)\b/i;
/** From when a time is counted. */
const OF_LETTER = /^ (?:from|of) (?:(?:receiving|receipt of|the date of) )?this (?:e?mail|letter)\b/i;
const DEADLINE = /^(?:by|until|till|before)\b/i;
const NO_LATER = /\b(?:no|not) later than (?:the )?$/i;
/** Words for the conversation after which a letter is written. */
const CONVERSATION =
  /\b(?:call|chat|conversation|interview|meet(?:ing)?|spoke|speaking|talk(?:ing)?|time|visit)\b/i;
const PAST = /\b(?:after|discussed|earlier|enjoyed|following|further to|had|met|spoke|thank\w*|was|were)\b/i;

/** Beginning of "stopping by today", which is no deadline. */
const VISITS = /\b(?:com(?:e|ing)|dropp(?:ed|ing)|popp(?:ed|ing)|stopp(?:ed|ing)|swing(?:ing)?) $/i;

const DECIDES =
  /\b(?:choice|choose|chose|chosen|decided|decision|go(?:ne|ing)?|mov(?:e|ing)|offered|proceed\w*|selected)\b/i;

interface Span {
  start: number;
  end: number;
}

/** Times in a sentence, each with all of its parts. */
function findWholeTimes(sentence: string): Span[] {
  const found = [
    // "Three months" alone tells how long something takes.
    ...findTimes(sentence).filter(
      ({ text, duration }) => CERTAIN.test(text) && (!duration || /^(?:in|within)\b/i.test(text)),
    ),
    ...[CLOCK, DAY].flatMap((pattern) =>
      [...sentence.matchAll(pattern)].map(({ 0: { length }, index }) => ({
        start: index,
        end: index + length,
      })),
    ),
  ].toSorted((one, other) => one.start - other.start);
  const whole: Span[] = [];
  for (const { start, end } of found) {
    const last = whole.at(-1);
    const isPart = last && (start <= last.end || BETWEEN_TIMES.test(sentence.slice(last.end, start)));
    if (isPart) last.end = Math.max(last.end, end);
    else whole.push({ start, end });
  }
  return whole;
}

/** Leaves out when something was, and asks when it will be. */
function askForTimes(sentence: string): string {
  const isPast = PAST.test(sentence);
  return findWholeTimes(sentence).reduceRight((text, { start, end }) => {
    const words = text.slice(start, end);
    // May is a name, too.
    if (start === 0 && words === 'May') return text;
    // "Thanks for stopping by today"
    if (VISITS.test(text.slice(0, start)))
      return text.slice(0, start) + text.slice(start, end).replace(/ .*/, '') + text.slice(end);
    const [deadline = ''] = DEADLINE.exec(words) ?? [];
    const isDate = /\d/.test(words) && CONVERSATION.test(sentence);
    const isOver = isPast || /\b(?:today|yesterday|last|this morning)\b/i.test(words);
    const before = text.slice(0, start);
    const after = text.slice(end);
    if (/^within\b/i.test(words)) return `${before}by [Deadline]${after.replace(OF_LETTER, '')}`;
    if (deadline || NO_LATER.test(before)) return `${before}${deadline && `${deadline} `}[Deadline]${after}`;
    if (isOver && !isDate) return before.trimEnd() + after;
    const [lead = ''] = /^(?:after|around|at|for|from|in|on|within)\b/i.exec(words) ?? [];
    // "[Date]" is that of the conversation.
    return `${before}${lead && `${lead} `}${isOver ? '[Date]' : '[Date and time]'}${after}`;
  }, sentence);
}

/** How long something is to take: "a 30 minute call", but not "ten minutes early". */
const DURATION = new RegExp(
  `(?:\\b(?:about|approximately|around|roughly|up to) )*\\b(?:half an|an|one|(?:\\d+|${NUMBER_WORD})(?:[ -](?:to )?(?:\\d+|${NUMBER_WORD}))?)[ -]?(?:hours?|min(?:ute)?s?)\\b(?: and a half)?(?! (?:after|ago|before|earl(?:ier|y)|from|late)\\b)`,
  'gi',
);
const LASTS = /\b(?:allow|appointment|call|chat|conversation|interview|last|meeting|plan|take|talk|visit)\b/i;

/** Where somebody can be reached, with the word before it. */
const CONTACT =
  /\s*\(?\b(?:(?:at|by|here|on|to|under|via) )?(?:[^\s@<(]{1,64}@[^\s@]{1,200}\.\w{2,20}|(?:https?:\/\/|www\.)[^\s<>]*[\w/])\)?|\s*\bon extension \d+|\s*(?:\b(?:at|on|under) )?(?<![\w[])\(?\+?\d[\d ()./-]{7,18}\d\b/gi;

const CAPITALIZED = "\\p{Lu}(?:[\\p{L}\\d'’&.-]*[\\p{L}\\d])?";
const PROPER = `(?:the )?${CAPITALIZED}(?: (?:(?:of|and|&|for|the|de|van|von) )?${CAPITALIZED}){0,6}`;
/** Where or with whom something is, if the sentence can do without it. */
const PLACE = new RegExp(
  `,? ((?<=\\b(?:[Aa]pply|[Aa]pplying|came|come|coming|over|up|visit|[Ww]elcome) )to|(?<=\\] )(?:from|of)|(?<=\\b(?:gave|provided|reference|wrote) )for|about|at|in|with) ${PROPER}(?:, ${PROPER})*(?=[.,;!?)]|$| (?:as|at|by|earlier|for|if|in|is|last|on|this|to|today|was|when|where|which|will|yesterday)\\b| and (?:for|hope|I|look|thank|to|we|will|wish|would)\\b)`,
  'gu',
);

/** For whom somebody writes, and of which day a letter is. */
const ON_BEHALF = new RegExp(`^[Oo]n behalf of ${PROPER}, `, 'u');
const DATED =
  /,? (?:dated|of) (?=(?:\d{1,2}(?:st|nd|rd|th)? )?(?:January|February|March|April|May|June|July|August|September|October|November|December)\b)/g;

/** What somebody has applied for, where nothing but its name would be lost. */
const APPLIED = /\b(application|applying|interest) (?:for|in|to) ([^.,;:!?[\]]{2,60}?)(?=[.,;!?]|$| and )/gi;

/** Names of positions behind the word for them, and before it. */
const OF_POSITION =
  /\b((?:opening|position|post|role|job|vacancy) (?:as|for|of) (?:an? |our |the )?)((?:(?!(?:and|at|for|in|on|to|which|with|who)\b)[^\s.,;:!?]+ ?){1,7})(?=[ .,;:!?]|$)/gi;
const BEFORE_POSITION =
  /\b(an?|our|the|this|your) ((?:(?!(?:about|an?|and|as|at|by|for|from|in|of|on|or|the|to|with|your)\b)[^\s.,;:!?[\]]+ ){1,5})(?=(?:job|opening|position|post|role|vacancy)\b)/gi;
/** Positions that are named without such a word. */
const SOUGHT =
  /\b(as|be|find|for|hire|hiring|is) (an?|our(?: next)?|the|your(?: next| new)?) ((?:(?!(?:I|my|our|that|they|we|which|who|you|your)\b)[^\s.,;:!?]+ ?){1,6})(?=[.,;:!?]|$)/gi;

const APPLIED_AS =
  /\b(application|applying) as (?:an? |our |the |your )?[^.,;:!?[\]]{2,60}?(?=[.,;:!?]|$| (?:and|at|in|on|to|which|with) )/gi;

/** Why somebody else was chosen, which is another matter each time: "a candidate who speaks Dutch". */
const CHOSEN =
  /\b(?:an?|another) (?:other )?((?:\w+ )?(?:applicant|candidate|person)),? (?:that|who(?:se)?|with) [^.;:!?]+/gi;

const POSITION = '[Name of the position]';

function askForPositions(sentence: string): string {
  return sentence
    .replace(OF_POSITION, (whole, word: string, name: string) =>
      isGeneral(name) && !JOB_TITLE.test(name) ? whole : `${word}${POSITION}${/ $/.test(name) ? ' ' : ''}`,
    )
    .replace(BEFORE_POSITION, (whole, article: string, words: string) =>
      isGeneral(words.toLowerCase()) ? whole : `${article.replace(/^an$/i, 'a')} `,
    )
    .replace(SOUGHT, (whole, word: string, article: string, name: string) =>
      JOB_TITLE.test(name) ? `${word} ${article.replace(/^an$/i, 'a')} ${POSITION}` : whole,
    );
}

/** Sentence in which prompts ask for what differs from one letter to the next, as far as it can be told. */
export function askForDetails(sentence: string): string {
  let isSomewhere = false;
  const positions = askForPositions(
    sentence
      .replace(APPLIED_AS, '$1')
      .replace(CHOSEN, (whole, who: string) => (DECIDES.test(sentence) ? `another ${who}` : whole))
      .replace(CONTACT, '')
      .replace(ON_BEHALF, '')
      .replace(DATED, ' on '),
  ).replace(APPLIED, (whole, word, what) => (isGeneral(what) ? whole : word));
  const anywhere = positions.replace(PLACE, (_, word: string) => {
    isSomewhere ||= word === 'at' || word === 'in';
    return '';
  });
  const isToCome = LASTS.test(anywhere) && !PAST.test(anywhere);
  const timeless = askForTimes(isToCome ? anywhere.replace(DURATION, '[Duration]') : anywhere);
  const changed = isSomewhere ? timeless.replace('[Date and time]', '[Date, time and place]') : timeless;
  const words = changed
    .replace(/\s+/g, ' ')
    .replace(/ (?=[.,;!?])/g, '')
    .trim();
  // Where the beginning is gone, another word begins the sentence.
  return /^[,;]/.test(words) ? capitalizeFirstLetter(words.replace(/^[,;\s]+/, '')) : words;
}
