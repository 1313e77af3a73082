import { NUMBER_WORD, type Span } from './numbers.ts';

/** Time that somebody named: how long something takes, or when it is. */
export interface Time extends Span {
  /** Its words, as in "not before August" and "in four weeks". */
  text: string;
  /** "Four weeks" in "in four weeks"; missing for a date. */
  duration?: string;
  /** Words behind a duration that tell to which day it runs: " to the end of the quarter". */
  runsTo?: string;
}

const COUNT = `(?:(?:(?<!\\d[.,])\\d+|an?|half an?|(?:an?|one) couple(?: of)?|a few|${NUMBER_WORD})(?:[ -](?:and a half|${NUMBER_WORD}))*)`;
const UNIT = '(?:day|week|wk|month|mth|year|yr)s?\\b';
const DURATION = `(?:${COUNT}(?:(?: to | or |(?<=[a-z])(?<!hundred|thousand), (?!an? )|-)${COUNT})? (?:(?:calendar|clear|full|solid|whole|working) )?${UNIT}(?: and a half)?|(?:a|one) fortnight)`;

const ORDINAL =
  '(?:\\d{1,2}(?:st|nd|rd|th)|(?:(?:twenty|thirty)[ -])?(?:first|second|third|fourth|fifth|sixth|seventh|eighth|ninth)|tenth|eleventh|twelfth|(?:thir|four|fif|six|seven|eigh|nine)teenth|twentieth|thirtieth)';
const MONTH =
  '(?:January|February|March|April|May|June|July|August|September|October|November|December|Jan|Feb|Aug|Sept?|Oct|Nov|Dec)';
const WEEKDAY = '(?:(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day)';
const FEAST =
  "(?:(?:(?:the )?(?:autumn|Christmas|Easter|school|spring|summer|winter) )?(?:break|holidays|vacation)|(?:Chinese |Lunar )?New Year(?:[’']s)?|Advent|Carnival|Chuseok|Holi|Hanukkah|Nowruz|Obon|Passover|Songkran|Tet|(?:the )?(?:bank holiday|long weekend)|Christmas|Diwali|Easter(?: (?:Monday|Sunday))?|Eid|half[ -]term|Golden Week|Labou?r Day|Mardi Gras|Memorial Day|(?:Mother|Valentine)[’']s(?: Day)?|Midsummer|Pentecost|Ramadan|Thanksgiving|Whitsun)";
const DATE = `(?:${[
  `${ORDINAL}(?: day)?(?: o[fn])? ${MONTH}\\b(?:,? \\d{4})?`,
  `\\d{1,2} ${MONTH}\\b(?: \\d{4})?`,
  `${MONTH} (?:the )?(?:${ORDINAL}|\\d{1,2}|(?:(?:twenty|thirty) )?(?:one|two|three|four|five|six|seven|eight|nine))\\b(?:,? \\d{4})?`,
  `\\d{4}-\\d\\d-\\d\\d`,
  `${MONTH}(?: \\d{4}| next year)?\\b`,
  `(?:next |this |coming )?${WEEKDAY}(?: week| after ${FEAST})?\\b`,
  `${FEAST}\\b`,
  `(?:(?:spring|summer|autumn|fall|winter)(?: \\d{4})?)\\b`,
  `${ORDINAL} of (?:next|this) month\\b`,
  `${ORDINAL}(?! (?:\\w+ )?(?:and|aid|agency|call|child|class|day|degree|job|interview|language|one|name|part|people|person|place|quarter|question|round|shift|step|thing|thought|time|two|week|weekend|year)\\b)\\b`,
  `(?:the )?week after next\\b`,
  `(?:the )?(?:new|next|coming|following|this) (?:year|month|week|weekend|term|school year|quarter|season)\\b`,
  `(?:the )?(?:month|quarter|season|term|year)\\b`,
].join('|')})`;
const PART =
  '(?:(?:the )?(?:very )?(?:(?:back end|beginning|end|middle|start) of |(?:first half|second half|(?:first|second|third|fourth|last) (?:week|day|weekend|half|Monday)) (?:of |in ))|mid[- ]|early(?: in)? |late(?: in)? )';
const AT =
  '(?:(?:(?:not |never )?(?:about|after|around|at|before|by|for|from|in|on|since|till|until|within)(?: about| around)? )?)';
const IMMEDIATE =
  '(?:immediate(?:ly)?|right away|straight ?away|at once|as soon as (?:possible|(?:you|they|we) (?:can|like))|asap|tomorrow|any ?time(?! (?:after|from))|whenever(?: you (?:like|want|need(?: me)?))?|right now)';

const TIME = new RegExp(
  `\\b(?:${AT}(?:the )?(?:${PART}(?:the )?)?${DATE}(?: onwards?| at the (?:earliest|latest))?|${DURATION} from (?:now|today|${WEEKDAY})|(?:in |within |after )?(?:about |around )?(${DURATION})|${IMMEDIATE}\\b)`,
  'gi',
);

/** "The year" and the like, which are no date by themselves. */
const NO_DATE =
  /^(?:(?:by|for|in|on) )?(?:the )?(?:month|quarter|season|term|year)$|^(?:the )?(?:first|second)$/i;
/** "May" and "march" that are no months. */
const NO_MONTH = /^(?:may|march)$/;
/** What a time is counted from: "a week after the project ends". */
const COUNTED_FROM = /^ (?:after|before|from|once)\b(?! (?:now|today)\b)[^,.;:!?]{0,50}/i;

const SPAN = '(?:half(?:[- ]year)?|month|quarter|season|semester|term|year)';
/** Day of each month, quarter and the like to which a notice may run: "the end of a quarter", "month end". */
const LAST_DAY = `(?:(?:beginning|close|end|fifteenth|first|last(?: \\w+)?|middle|start) of (?:\\w+ ){0,3}?${SPAN}|${SPAN}(?:['’]?s)?[- ](?:close|end))\\b`;
/** What tells behind a notice to which day it runs. */
const RUNS_TO = new RegExp(
  `^(?:['’]?s?)?(?: notice)?,?(?: (?:always|and|but|counted|ending|only|running))* (?:after|before|by|from|till|to|until) (?=[^.,;:!?]{0,40}\\b(?:${LAST_DAY}|${DATE}))(?:(?! (?:and I|because|but|if|so|then|which)\\b)[^.,;:!?–—]){1,80}`,
  'i',
);
/** Words that tell it apart from the notice: "Three months. But only to the end of a quarter." */
const TELLS_LAST_DAY = new RegExp(
  `\\b(?:always|be|only|to) (?:(?:at|by|for|from|on|till|to|until) )?(?:the )?(?:very )?${LAST_DAY}`,
  'i',
);

/** Whether a sentence names the day to which a notice runs. */
export const tellsLastDay = (sentence: string): boolean => TELLS_LAST_DAY.test(sentence);

/** Negation of what stands behind it in the same part of a sentence. */
const NOT = /(?:\b(?:cannot|never|not)\b|n['’]t\b)[^,.;:]*$/i;

/** Times in a sentence. What somebody means by them depends on the talk. */
export const findTimes = (sentence: string): Time[] =>
  [...sentence.matchAll(TIME)].flatMap(({ 0: text, 1: duration, index }) => {
    const after = sentence.slice(index + text.length);
    const isNone =
      (!duration && (NO_DATE.test(text) || NO_MONTH.test(text))) ||
      (text === 'May' && /^ (?:I|we)\b/.test(after));
    // "I couldn't come before August"
    const isNot =
      /^(?:before|till|until)\b/i.test(text) && NOT.test(sentence.slice(Math.max(0, index - 80), index));
    const [from = ''] = (duration && COUNTED_FROM.exec(after)) || [];
    const words = `${isNot ? 'not ' : ''}${text.trim()}${from}`;
    const [runsTo] = (duration && RUNS_TO.exec(after)) || [];
    return isNone ? [] : [{ start: index, end: index + text.length, text: words, duration, runsTo }];
  });
