import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { JOB_TITLE } from '../reading/job-titles.ts';
import { tellsNothing } from './general-words.ts';

const MONTH =
  '(?:Jan(?:uary)?|Feb(?:ruary)?|March|April|May(?! (?:I|we)\\b)|June|July|Aug(?:ust)?|Sept(?:ember)?|Oct(?:ober)?|Nov(?:ember)?|Dec(?:ember)?)\\b';
const NUMBER =
  '(?:\\d+|an?|a few|half an|one|two|three|four|five|six|seven|ten|twelve|fourteen|fifteen|twenty|thirty|forty)';
/** Part of a time, as people write it. */
const PART = `(?:${[
  `(?:\\d{1,2}(?:st|nd|rd|th)? (?:of )?)?${MONTH}(?: \\d{1,2}(?:st|nd|rd|th)?\\b)?(?:,? \\d{4})?`,
  '\\d{4}-\\d\\d-\\d\\d|\\d{1,2}[./]\\d{1,2}[./]\\d{2,4}|\\d{1,2}(?:st|nd|rd|th)',
  "\\d{1,2}(?:[.:]\\d\\d)? ?(?:[ap]\\.?m\\b|o['’]clock)|\\d{1,2}[.:]\\d\\d|noon",
  '(?:(?:this|next|last) )?(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun|[Tt]o|[Yy]ester)day(?: (?:morning|afternoon|evening))?',
  '[Tt]onight|[Tt]omorrow(?: (?:morning|afternoon|evening))?|(?:[Tt]his|[Ll]ast) (?:morning|afternoon|evening|week|month|year)',
  `(?<=(?:in|within) )${NUMBER} (?:working )?(?:day|week|month)s?`,
].join('|')})`;
const TIME = new RegExp(
  `(?:\\b([Aa]t|[Bb]efore|[Bb]y|[Ff]rom|[Ii]n|dated|of|(?:no |not )?later than|[Oo]n|[Oo]ver|[Uu]ntil|[Ww]ithin) (?:the )?)?\\b${PART}(?:,? (?:(?:and|at|from|of|on|or|the|to|until|–|-) )*${PART})*`,
  'gu',
);
const IS_DEADLINE = /^(?:before|by|.*later than|until|within)$/i;
/** What has a time name when something was, in the same part of a sentence, or else that it's soon over. */
const IS_OVER =
  /\b(?:after|application|enjoyed|following|had|last|met|spoke|thank\w*|this|today|tomorrow|tonight|was|were|yesterday)\b/i;

/** Words for the conversation after which a letter is written. */
const CONVERSATION =
  /\b(?:call|chat|conversation|interview|meet(?:ing)?|spoke|speaking|talk(?:ing)?|time)\b/i;

/** How long something is to take: "a 30 minute call", but not "ten minutes early". */
const DURATION = new RegExp(
  `(?:\\b(?:about|around|approximately|up to) )?\\b${NUMBER}(?:(?: to |-)\\d+)?[ -](?:hours?|min(?:ute)?s?)\\b(?! (?:before|earl))`,
  'gi',
);

/** Where somebody can be reached, with the word before it, and where something can be found. */
const CONTACT =
  /\s*\(?(?:\b(?:at|by|on|to|under|via) )?(?:[^\s@]+@[^\s@]+\.\w+|\+?\(?\d[\d ()/-]{7,18}\d)\)?/gi;
const LINK = /(?:https?:\/\/|www\.)\S*[\w/]/gi;

const POSITION = '[Name of the position]';
/** Words with capital letters, which may name a position: "Head of Logistics". */
const CAPITALIZED = /(?<!^|\[)\p{Lu}[\p{L}\d/-]+(?: (?:(?:and|for|of|&) )?\p{Lu}[\p{L}\d/-]+)*/gu;
/** Words before "position". */
const BEFORE_POSITION =
  /(?<=\b(?:an?|our|the|this|your) )(?:[^\s.,;:!?[\]]+ ){1,4}(?=(?:job|opening|position|post|role|vacancy)\b)/gi;

/** Sentence in which prompts ask for what differs from one letter to the next, as far as it can be told. */
export function askForDetails(sentence: string): string {
  const text = sentence
    .replace(LINK, '[Link]')
    .replace(CONTACT, '')
    .replace(CAPITALIZED, (name) => (JOB_TITLE.test(name) ? POSITION : name))
    .replace(BEFORE_POSITION, (words) => (tellsNothing(words.toLowerCase()) ? words : `${POSITION} `))
    .replace(DURATION, '[Duration]')
    .replace(TIME, (time, word = '', index: number, all: string) => {
      if (IS_DEADLINE.test(word)) return `${word.replace(/^within$/i, 'by')} [Deadline]`;
      const part = all.slice(all.lastIndexOf(',', index) + 1, index);
      const isOver = /^(?:dated|in|of)$/i.test(word) || IS_OVER.test(part + time);
      if (!isOver) return `${word && (index === 0 ? 'On ' : 'on ')}[Date and time]`;
      // "[Date]" is that of the conversation.
      if (/^on$/i.test(word) && /\d/.test(time) && CONVERSATION.test(part)) return `${word} [Date]`;
      // "Thank you for spending Saturday with us" can't do without it.
      return !word && /^\p{Lu}/u.test(time) && /^ \w/.test(all.slice(index + time.length)) ? time : '';
    })
    .replace(/ +(?=[.,;!? ]|$)/g, '');
  return /^[,\s]/.test(text) ? capitalizeFirstLetter(text.replace(/^[,\s]+/, '')) : text;
}
