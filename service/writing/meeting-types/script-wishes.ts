import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { findTopic, isUsual, type Topic } from './script-topics.ts';

/** Topics that a prompt names together, with the number of their questions or minutes where it tells one. */
interface Part {
  topics: Topic[];
  questions?: number;
  minutes?: number;
}

/** What a prompt says of a script's length, its order, and what alone it is to hold. */
export interface Wishes {
  /** How long the conversation takes. */
  minutes?: number;
  /** How many questions stand under each heading. */
  each?: number;
  /** What alone the script is about, if the prompt says so. */
  only: Part[];
  /** Topics with which it begins and ends, and on which it dwells. */
  first: Topic[];
  last: Topic[];
  focus: Topic[];
  /** What it is to ask besides, some with the number of their questions. */
  also: (Topic & { questions?: number })[];
  /** The prompt without these words. */
  rest: string;
  /** Whether it says something else of the kind, which isn't understood. */
  isUnread: boolean;
}

const NUMBER = `(?:\\d{1,3}|(?:${NUMBER_WORD})(?:[ -](?:${NUMBER_WORD}))?)`;
const AT_MOST =
  '(?:about|approx(?:imately|\\.)?|around|at (?:least|most)|exactly|just|max(?:imum)?(?: of)?|(?:no|not) (?:longer|more) than|only|roughly|under|up to|within)';
const TIME = `(?:an hour and a half|half an hour|half[- ]hour|three quarters of an hour|(?:a )?quarter of an hour|(?:an?|one)[ -]hour|${NUMBER}(?: ?(?:-|–|or|to) ?${NUMBER})?[ -]?(?:min(?:ute)?s?|hours?|hrs?|h)\\b)`;
/** What follows other times: "20 minutes away", "10 minutes on the salary". */
const OTHER_TIME =
  '(?:[- ](?:about|ago|away|by|commute|days?|drive|early|for|from|late|notice|of|on|shifts?|trips?|walk|weeks?)\\b| (?:a|each|every|per) (?:day|month|night|week))';
const LENGTH = new RegExp(
  `(?:\\b(?:he|i|it|she|that|they|we|which|who) )?(?:\\b(?:can|has to|may|just|must|only|should|will) )?(?:\\b(?:be|has|have(?: got)?|keep it|last|take)s? )?(?:\\b${AT_MOST} )*\\b(?<time>${TIME})(?!${OTHER_TIME})(?: (?:at most|each|long|max(?:imum)?|tops?)\\b)?`,
  'gi',
);

function readMinutes(time: string): number {
  if (/hour and a half/i.test(time)) return 90;
  if (/three quarters/i.test(time)) return 45;
  if (/quarter/i.test(time)) return 15;
  if (/half/i.test(time)) return 30;
  const count = findNumbers(time).at(-1)?.value ?? 1;
  return /\dh|\bh/i.test(time) ? count * 60 : count;
}

/** Numbers in other words, and things that are questions. */
const toPlain = (prompt: string) =>
  prompt
    .replace(/\bhalf a dozen\b/gi, 'six')
    .replace(/\b(?:a|one) dozen\b/gi, 'twelve')
    .replace(/\b(?:don['’]?t|do not|never|no|not)(?: (?:ask|have|include|use))? more than\b/gi, 'at most')
    .replace(/\bmax(?:imum)?(?: of)? (\d+)(?=[.,;!?]|$)/gi, 'at most $1 questions')
    .replace(/\b(?:(?:has to|must|needs to|please|should) )?include\b/gi, 'covering')
    .replace(/\bq['’]?s\b/gi, 'questions')
    .replace(/ (?:y\/n|yes or no)\b/gi, '')
    .replace(/\bnothing more\b/gi, 'nothing else')
    .replace(/\b(personal|technical) questions\b/gi, 'questions on $1')
    .replace(new RegExp(`\\b(${NUMBER}) (?:items|things)\\b`, 'gi'), '$1 questions')
    .replace(/\b(call|conversation|interview(?:er)?) (?:guide|outline|sheet)\b/gi, '$1')
    .replace(new RegExp(`\\b(${NUMBER}) of them\\b(?! (?:about|on))`, 'gi'), '$1 questions')
    .replace(/\bhalf (?:an? |the )?page\b/gi, 'eight questions')
    .replace(/\b(?:an?|one)[- ]page(?:r\b| (?:at most|long|max(?:imum)?)\b|\b)/gi, '')
    .replace(
      /\b(?:the )?(?:others?|rest) (?:(?:as|is|like|stays?) )+(?:always|normal|standard|usual)\b/gi,
      '',
    )
    .replace(/(?<=\p{L}{3})\/(?=\p{L}{3})/gu, ', ');

/** What parts the phrases of a prompt, each of which may name one topic. */
const BETWEEN = /(\s*(?:[,;:!?()\n&]|\.(?=\s|$)|\b(?:(?<!\bhealth )and|as well as|or|plus)\b)\s*)/i;

const ABOUT = '(?:about|concerning|covering|on|regarding)';
const ASK = `(?:(?:${ABOUT}|ask(?:ing)?|cover|discuss(?:ing)?|find out|being|focus(?:ing)?(?: on)?|hear|her|him|include|(?:it )?should be|know|need|questions?|talk(?:ing)?|the question|them|to|want|with)\\b ?)*`;
type List = 'first' | 'last' | 'focus' | 'only';
/** Words that say where the topics behind them belong. Weak ones may mean something else: "first interview", "just a call". */
const MARKS: { list: List; words: string; isWeak?: boolean }[] = [
  { list: 'first', words: `(?:begin|kick off|open|start)(?:n?ing)?(?: off)? (?:by|on|with) ${ASK}` },
  {
    list: 'last',
    words: `(?:close|conclude|end|finish|wrap up)(?:ing)?(?: it)?(?: off| up)? (?:by|on|with) ${ASK}`,
  },
  { list: 'first', words: 'in (?:the|this) (?:following )?order(?: of)?(?: |$)' },
  { list: 'focus', words: `(?:above all|especially|mainly|mostly|particularly|primarily) ${ASK}` },
  { list: 'focus', words: `(?:at least )?half (?:of (?:it|them|the questions|the time) )?${ABOUT} ` },
  {
    list: 'focus',
    words: `(?:concentrat|focus)(?:e|es|ed|ing|sing)? on (?!only|just)|(?:emphasis|focus) on `,
  },
  { list: 'only', words: `(?<!\\bnot )(?:exclusively|nothing (?:but|except)|only|purely|solely) ${ASK}` },
  { list: 'only', words: `(?:all ${ABOUT}|straight (?:into|to)) ` },
  { list: 'only', words: `just ${ASK}`, isWeak: true },
  {
    list: 'last',
    words: `(?:ask )?(?:at the (?:very )?end|finally|last(?:ly)?(?: (?:one|question|of all))?) ${ASK}`,
    isWeak: true,
  },
  { list: 'first', words: `first(?:ly| of all)? ${ASK}`, isWeak: true },
];
/** The same behind a topic: "salary first". */
const BEHIND: { list: List; words: string }[] = [
  { list: 'only', words: '(?:alone|exclusively|only)' },
  { list: 'first', words: '(?:first|next|second|third)' },
  { list: 'last', words: '(?:last|at the (?:very )?end)' },
];
const COUNTED = new RegExp(
  `^(?<before>.*?)(?:\\b${AT_MOST} )*(?<!\\blast )\\b(?<count>${NUMBER})(?: (?:\\w+ )?(?<unit>questions?|min(?:ute)?s?))?(?: ${ABOUT}|(?<=min(?:ute)?s?)(?= (?!(?:ago|at most|away|by|drive|early|each|for|from|in|late|long|max|of|tops|walk|with)\\b))) (?<words>.+)$`,
  'i',
);
/** "Four of them about the budget" */
const SHARE = new RegExp(`^(?<count>${NUMBER}) of (?:them|these|those|which) ${ABOUT} (?<words>.+)$`, 'i');
/** Beginning of a prompt that asks for nothing but questions on a topic. */
const QUESTIONS_ON = new RegExp(
  `^(?<before>)\\W*(?:(?:give|i|interview|make|me|need|please|some|want|write) )*questions ${ABOUT} (?<words>.+)$`,
  'i',
);

const EACH = new RegExp(
  `\\b(${NUMBER}) (?:questions? )?(?:each|(?:for|in|per|under|on) (?:each |every )?(?:heading|part|section|topic))\\b`,
  'gi',
);
const PARTS = new RegExp(
  `(?:\\b(?:in|with) )?\\b(${NUMBER}) (?:blocks|headings|parts|sections|topics)\\b`,
  'i',
);
/** Question about somebody that a prompt wants to be asked. */
const ASKED =
  /^(?:can|could|did|do|does|has|have|how|is|was|what|when|where|whether|which|who|why|will|would)\b.*\b(?:he|she|they)\b/i;

const CONVERSATION = '(?:call|chat|conversation|interview|meeting|screen(?:ing)?|script|talk)';
/** Where a topic's name is over. */
const AFTER_TOPIC = new RegExp(
  ` (?:(?:at|during|for|in|with) (?:(?:an?|each|my|our|the|this|your) )?(?:[\\w-]+ ){0,3}${CONVERSATION}\\b|(?:for|with) (?:an?|our|the) |(?:because|please|since|so|this time|while)\\b).*$`,
  'i',
);
/** Words before a topic's name that aren't part of it. */
const BEFORE_TOPIC = new RegExp(`^(?:then )?${ASK}(?=\\S)`, 'i');

/** What is left of such words when all that is understood was taken out. */
const UNREAD = new RegExp(
  `\\b(?:above all|half of|last (?:one|question)|mainly|mostly|nothing else|the last should|(?!one )${NUMBER} of (?:them|these|those|which)|only|solely|exclusively|purely|nothing but|in (?:that|this|the following) order|(?:min(?:ute)?s?|hours?)(?!${OTHER_TIME})|min(?:ute)?s? for|(?:two|three|four|\\d)[- ]pages?|pages|in order of|per|each(?! other)|finally|lastly|at the (?:very )?end|answers|yes[ /-](?:or )?no|(?:behaviou?ral|closed|creative|difficult|hard|hypothetical|killer|provocative|tough|tricky|unusual|open|open-ended|situational|trick) (?:ones|questions)|scor(?:e|es|ing)|scorecard|ratings?|table|checklist|star method)\\b`,
  'i',
);

/** Phrase that ends with a topic: "questions for a referee about punctuality". */
const NAMED_LAST = new RegExp(`^(.*) ${ABOUT} (.+)$`, 'i');

/** What one phrase of a prompt says of a list of topics. */
interface Said {
  list: List;
  /** Topic that it names; missing where it isn't understood. */
  topic?: Topic;
  /** Number of questions or minutes on the topic. */
  questions?: number;
  minutes?: number;
  /** Words that say nothing of the kind. */
  rest: string;
  /** Whether it also speaks of the topics before it, as in "pay and notice only". */
  isOfAll?: boolean;
}

/** Topic with which some words begin, and what follows it. */
const readTopic = (words: string) => ({
  topic: findTopic(words.replace(AFTER_TOPIC, '').replace(BEFORE_TOPIC, '')),
  after: AFTER_TOPIC.exec(words)?.[0] ?? '',
});

/** Reads "ask about salary first". */
function readBehind(phrase: string): Said | undefined {
  for (const { list, words } of BEHIND) {
    const found = new RegExp(
      `^(?:(?<lead>.*)\\b(?:${ABOUT}|ask(?: her| him| them)?) )?(?<name>.+) ${words}$`,
      'i',
    ).exec(phrase);
    const { lead, name = '' } = found?.groups ?? {};
    const { topic } = readTopic(name);
    if (topic && (isUsual(topic) || lead !== undefined))
      return { list, topic, rest: lead ?? '', isOfAll: list === 'only' && lead === undefined };
  }
  return undefined;
}

/** Reads "five questions on night shifts". A number alone counts what the one before it did. */
function readCounted(phrase: string, isInMinutes: boolean): Said | undefined {
  const found = COUNTED.exec(phrase) ?? QUESTIONS_ON.exec(phrase);
  const {
    before = '',
    count = '',
    unit = isInMinutes ? 'minutes' : 'questions',
    words = '',
  } = found?.groups ?? {};
  const { topic, after } = readTopic(words);
  const number = findNumbers(count)[0]?.value;
  return (
    topic && {
      list: 'only',
      topic,
      [/^q/i.test(unit) ? 'questions' : 'minutes']: number,
      rest: before + after,
    }
  );
}

/** Reads "start with the salary". */
function readMark(phrase: string): Said | undefined {
  for (const { list, words, isWeak } of MARKS) {
    const found = new RegExp(`\\b(?:${words})`, 'i').exec(phrase);
    if (!found) continue;
    const before = phrase.slice(0, found.index);
    const { topic, after } = readTopic(phrase.slice(found.index + found[0].length));
    const isDenied = /\b(?:do not|don['’]?t|never|not|without)\s*$/i.test(before);
    if (!isWeak || (topic && isUsual(topic)))
      return { list, topic: isDenied ? undefined : topic, rest: before + after };
  }
  return undefined;
}

const SHARED_TIME = new RegExp(`^\\W*${TIME} (?:${ABOUT} )?[\\w ]{3,30}(?:,| and|, and) ${TIME} \\w`, 'i');

/** Reads how long the conversation takes, and how many questions stand under each heading. */
function readLength(prompt: string): Pick<Wishes, 'minutes' | 'each' | 'rest'> {
  let minutes: number | undefined;
  let each: number | undefined;
  const rest = toPlain(prompt)
    .replace(LENGTH, (whole, ...found) => {
      const [index, all, { time }] = found.slice(-3) as [number, string, { time: string }];
      // "20 minutes leadership, 20 minutes budgets"
      if (minutes || SHARED_TIME.test(all.slice(index))) return whole;
      minutes = readMinutes(time);
      // "Half an hour with a candidate"
      return /^ with\b/.test(all.slice(index + whole.length)) ? ' call' : '';
    })
    .replace(EACH, (_, count: string) => {
      each = findNumbers(count)[0]?.value;
      return '';
    });
  return { minutes, each, rest };
}

/** Reads what a prompt for a script says of its length and its order. */
export function readWishes(prompt: string): Wishes {
  const length = readLength(prompt);
  const wishes: Wishes = { ...length, only: [], first: [], last: [], focus: [], also: [], isUnread: false };
  const pieces = length.rest.split(BETWEEN);
  /** Phrases that say nothing of the kind, each with what stands before it. */
  const others: string[] = [];
  /** Where a topic belongs that is named next. */
  let list: List | undefined;
  /** How many parts the prompt speaks of. */
  let parts = 0;
  const add = (said: Said, isNew = said.list !== list) => {
    const { topic, questions, minutes } = said;
    list = said.list;
    if (!topic) return;
    if (list !== 'only') wishes[list].push(topic);
    else if (isNew || questions || minutes) wishes.only.push({ topics: [topic], questions, minutes });
    else wishes.only.at(-1)!.topics.push(topic);
  };
  /** Topics that the last phrases named, before it was known what is to become of them. */
  const takeBack = (to: List, isAny = false) => {
    const topics: Topic[] = [];
    for (let last = others.at(-1); last; last = others.at(-1)) {
      const [, lead, name] = (isAny && NAMED_LAST.exec(last)) || [undefined, '', last];
      const topic = findTopic(name!.replace(/^\W*(?:and )?/i, ''));
      if (!topic || !(isAny || isUsual(topic))) break;
      topics.unshift(topic);
      others.pop();
      if (!lead) continue;
      others.push(lead);
      break;
    }
    for (const topic of topics) add({ list: to, topic, rest: '' });
    return topics.length > 0;
  };

  for (let place = 0; place < pieces.length; place += 2) {
    const [before = '', whole = '', after = ''] = [pieces[place - 1], pieces[place], pieces[place + 1]];
    const phrase = whole
      .replace(PARTS, (_, count: string) => {
        parts = findNumbers(count)[0]!.value;
        return '';
      })
      .trim();
    const keep = (words: string) => {
      if (!/^\s*(?:the)?\s*$/i.test(words)) others.push(before + words);
    };
    // "Only this: weekends ok? when can she start?"
    if (/[.;!\n]/.test(before)) list = undefined;
    if (/^(?:exactly )?in (?:that|this|the following) order$/i.test(phrase)) {
      if (!list) takeBack('first');
      continue;
    }
    if (/^(?:just|only)$/i.test(phrase) && after.includes(':')) {
      list = 'only';
      continue;
    }
    if (/^nothing else$/i.test(phrase) && takeBack('only', true)) continue;

    const share = SHARE.exec(phrase)?.groups;
    const shared = share && readTopic(share.words!).topic;
    if (shared) {
      wishes.also.push({ ...shared, questions: findNumbers(share.count!)[0]!.value });
      continue;
    }
    const said = readBehind(phrase) ?? readCounted(phrase, !!wishes.only.at(-1)?.minutes) ?? readMark(phrase);
    const { topic, after: more } = readTopic(phrase);
    // "Screening questions: licence, tools and overtime"
    if (before.includes(':') && !list && !said && topic && isUsual(topic)) list = 'only';
    if (said) {
      keep(said.rest);
      if (said.isOfAll && list !== said.list) takeBack(said.list);
      // "Only the hard facts: pay and notice"
      wishes.isUnread ||= !said.topic && !after.includes(':');
      add(said);
    } else if (parts > 0 && after.includes(':')) {
      keep(phrase);
      list = 'only';
    } else if (ASKED.test(phrase) && !list) {
      // "Can he drive, when could he start?"
      if (topic && isUsual(topic)) wishes.also.push(topic);
      else wishes.isUnread = true;
    } else if (list && topic) {
      add({ list, topic, rest: '' }, wishes.only.length === 0);
      keep(more);
    } else {
      list = undefined;
      keep(phrase);
    }
  }
  const rest = others.join('').trim();
  const named = wishes.only.flatMap(({ topics }) => topics).length;
  const isUnread = wishes.isUnread || UNREAD.test(rest) || (parts > 0 && parts !== named);
  return { ...wishes, rest, isUnread };
}
