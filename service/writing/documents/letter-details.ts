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
  '(?:(?:this|next|last) )?(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun|[Tt]o|[Yy]ester)day\\b(?: (?:morning|afternoon|evening))?',
  '[Tt]onight|[Tt]omorrow(?: (?:morning|afternoon|evening))?|(?:[Tt]his|[Ll]ast) (?:morning|afternoon|evening|week|month|year)',
  '(?<=\\b[Aa]t )\\d{1,2}\\b',
  `(?<=(?:in|within) )${NUMBER} (?:working )?(?:day|week|month)s?`,
].join('|')})`;
const TIME = new RegExp(
  `(?<!\\bevery (?:other )?)(?:\\b([Aa]fter|[Aa]t|[Bb]efore|[Bb]etween|[Bb]y|[Ff]rom|[Ii]n|dated|of|(?:no |not )?later than|[Oo]n|[Oo]ver|[Uu]ntil|[Ww]ithin) (?:the )?)?\\b${PART}(?:,? (?:(?:after|and|at|before|between|from|of|on|or|the|to|until|–|-) )*${PART})*`,
  'gu',
);
const IS_DEADLINE = /^(?:before|by|.*later than|until|within)$/i;
/** What has a time name when something was, in the same part of a sentence. */
const IS_OVER =
  /\b(?:after|application|enjoyed|following|had|last|met|pleasure|spoke|thank\w*|was|were)\b|^(?:good|great|lovely|nice)\b/i;

/** Words for the conversation after which a letter is written. */
const CONVERSATION =
  /\b(?:call|chat|conversation|interview|meet(?:ing)?|spoke|speak(?:ing)?|talk(?:ing)?|time)\b/i;

/** How long something is to take: "a 30 minute call", but not "ten minutes early". */
const DURATION = new RegExp(
  `(?:\\b(?:about|around|approximately|up to) )?\\b${NUMBER}(?:(?: to |-)\\d+)?[ -](?:hours?|min(?:ute)?s?)\\b(?! (?:before|earl))`,
  'gi',
);

const POSITION = '[Name of the position]';
/** Words with capital letters, which may name a position: "Head of Logistics". */
const CAPITALIZED = '\\p{Lu}[\\p{L}\\d&/-]+(?: (?:(?:and|for|of|&) )?\\p{Lu}[\\p{L}\\d/-]+)*';
const TITLE = new RegExp(`(?<!^|\\[)${CAPITALIZED}`, 'gu');
const NAMES_POSITION = /\b(?:job|position|post|role|vacancy) (?:as|for|of) (?:an? )?$/;
/** Whom or what a recruiter names on business. Elsewhere, a name tells of the reader: "your time in Dubai". */
const NAME = new RegExp(
  `(?<=\\b(?:ask for|meet|(?:behalf|call|coming|interest|interview|meeting|offices?|opening|opportunity|position|recruiter|role|team|vacancy|work) (?:at|for|from|in|of|to|with)) |\\] (?:at|for|in|with) )${CAPITALIZED}`,
  'gu',
);
/** Words before "position". */
const BEFORE_POSITION =
  /(?<=\b(?:an?|our|the|this|your) )(?:(?!(?:an?|for|my|the|their|to) )[^\s.,;:!?[\]'’]+ ){1,4}(?=(?:job|opening|position|post|role|vacancy)\b)/gi;

/** Sentence in which prompts ask for what differs from one letter to the next, as far as it can be told. */
export const askForDetails = (sentence: string): string =>
  sentence
    .replace(/(?:https?:\/\/|www\.)\S*[\w/]/gi, '[Link]')
    .replace(/[^\s@()]+@[^\s@]+\.\w+/g, '[My email address]')
    .replace(DURATION, '[Duration]')
    .replace(TIME, (time, word = '', index: number, all: string) => {
      if (IS_DEADLINE.test(word)) return `${word.replace(/^within$/i, 'by')} [Deadline]`;
      const part = all.slice(all.lastIndexOf(',', index) + 1, index);
      // "[Date]" is that of the conversation.
      const asked = IS_OVER.test(part) && CONVERSATION.test(part) ? '[Date]' : '[Date and time]';
      if (/^(?:dated|from|of)$/i.test(word)) return `${word} ${asked}`;
      const isOn = word || /^(?:last|this|to|yes)/i.test(time);
      return isOn ? `${index === 0 ? 'On' : 'on'} ${asked}` : asked;
    })
    .replace(/\+?\(?\d[\d ()/-]{7,18}\d/g, '[My phone number]')
    .replace(TITLE, (name, index: number, all: string) =>
      JOB_TITLE.test(name) || NAMES_POSITION.test(all.slice(0, index)) ? POSITION : name,
    )
    .replace(NAME, (name) => (tellsNothing(name) ? name : '[Person, company or place]'))
    .replace(BEFORE_POSITION, (words) => (tellsNothing(words.toLowerCase()) ? words : `${POSITION} `));
