import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import { PEOPLE } from './topics.ts';

/** Where a topic belongs: it alone is wanted, it stands first or last, it is dwelt on, or it is there besides. */
type Place = 'only' | 'first' | 'last' | 'focus' | 'also';

/** Topic that a prompt names, with the number of its questions or minutes where the prompt tells one. */
export interface Wish {
  name: string;
  place: Place;
  questions?: number;
  minutes?: number;
}

export interface Wishes {
  topics: Wish[];
  /** How long the conversation takes. */
  minutes?: number;
  /** How many questions stand under each heading. */
  each?: number;
}

const NUMBER = `(?:\\d{1,3}|(?:${NUMBER_WORD})(?:[ -](?:${NUMBER_WORD}))?)`;
const TIME = `(?:an hour and a half|half an hour|half[- ]hour|(?:a )?quarter of an hour|(?:an?|one)[ -]hour|${NUMBER}(?: ?(?:-|–|or|to) ?${NUMBER})?[ -]?(?:min(?:ute)?s?|hours?|hrs?|h)\\b)`;
/** What follows other times: "20 minutes away", "10 minutes on the salary". */
const OTHER_TIME =
  '(?:[- ](?:about|ago|away|by|commute|days?|drive|early|for|from|late|notice|of|on|shifts?|trips?|walk|weeks?)\\b| (?:a|each|every|per) (?:day|month|night|week))';
const CONVERSATION =
  '(?:briefing|call|chat|check(?:-?in)?|conversation|debrief|intake|interview|meeting|round|screen(?:ing)?|script|talk)';
const LENGTH = new RegExp(
  `(?:\\b(?:about|at most|exactly|just|max(?:imum)?|only|up to) )*\\b(?<time>${TIME})(?!${OTHER_TIME}| (?!with|${CONVERSATION})\\p{L}+ ?(?:,|and) ?${NUMBER} ?min)`,
  'iu',
);

function readMinutes(time: string): number {
  if (/hour and a half/i.test(time)) return 90;
  if (/quarter/i.test(time)) return 15;
  if (/half/i.test(time)) return 30;
  const count = findNumbers(time).at(-1)?.value ?? 1;
  return /\dh|\bh/i.test(time) ? count * 60 : count;
}

const EACH = new RegExp(`\\b(${NUMBER}) (?:questions? )?(?:each|per (?:heading|section|topic))\\b`, 'i');

/** What parts the phrases of a prompt, each of which may name one topic. */
const BETWEEN =
  /(\s*(?:[,;:!?()\n+]|\s[&/]\s|\s[-–]\s|\.(?=\s|$)|\b(?:(?<!\b(?:health|profit|sales) )and|as well as|or|plus)\b)\s*)/i;

const ABOUT =
  '(?:(?:about|concerning|confirm(?:ing)?|contain(?:ing|s)?|cover(?:ing|s)?|incl(?:ud(?:e|es|ing))?|mention(?:ing|s)?|regarding|shar(?:e|ing))(?: an?)?|hear|on)';
const ASKS = `(?:\\b(?:ask(?:ing)?|check(?! in)|find out|know|tell me)(?: (?:the )?${PEOPLE})?(?: (?:about|for))?)`;

/** Words that tell where a topic belongs, before and behind it. */
const MARKS: { place: Place; before: string; behind?: string }[] = [
  {
    place: 'last',
    before:
      '(?:(?:close|conclude|end|finish|wrap up)(?:ing)?(?: it)?(?: off| up)? (?:by|on|with)|^(?:finally|last(?:ly| of all| question)?|at the (?:very )?end)\\b)',
    behind: '(?:last|at the (?:very )?end)(?: only)?',
  },
  {
    place: 'first',
    before:
      '(?:(?:begin|kick off|open|start)(?:n?ing)?(?: off)? (?:by|on|with)|^first(?:ly| of all)?\\b(?! (?:aid|call|contact|day|interview|month|round|week|year)\\b)|in the (?:following )?order(?: of)?)',
    behind: '(?:first|(?:at|on) (?:the )?(?:beginning|start|top))',
  },
  {
    place: 'focus',
    before:
      '(?:above all|especially|mainly|mostly|particularly|(?:concentrat|focus)(?:e|es|ed|ing|sing)? on|(?:emphasis|focus) on)',
  },
  {
    place: 'only',
    before: '(?:exclusively|just|nothing (?:but|except)|only|purely|solely)',
    behind: '(?:alone|exclusively|only)',
  },
  { place: 'also', before: ASKS },
  // "Intake with Northgate Hospital" names no topic.
  { place: 'also', before: `(?:experience (?:in|with)|${ABOUT}|(?<!\\b${CONVERSATION} )with)` },
];
const READ_MARKS = MARKS.map(({ place, before, behind }) => ({
  place,
  before: new RegExp(`(?<lead>^|.*?\\b)${before}\\s+(?<name>.+)$`, 'i'),
  behind: behind ? new RegExp(`^(?<name>.+?) ${behind}$`, 'i') : undefined,
}));

/** Words that give back to all topics before them where they belong. */
const OF_ALL: [place: Place, words: RegExp][] = [
  ['only', /^(?:nothing (?:else|more)|that['’]?s (?:all|it))$/i],
  ['first', /^(?:exactly )?in (?:that|this) order$/i],
];

/** "Five questions on night shifts", "20 minutes experience", "10 on motivation". */
const COUNTED = new RegExp(
  `\\b(?<count>${NUMBER})(?: (?:\\w+ )?(?<unit>questions?|min(?:ute)?s?))?(?: ${ABOUT}|(?<=min(?:ute)?s?)) (?<name>.+)$`,
  'i',
);
/** "Salary talk" */
const OF_CONVERSATION = /^((?:\S+ )?\S+) (?:call|chat|conversation|meeting|talk)\b/i;

/** Most characters of a phrase that may name a topic. */
const LONGEST_PHRASE = 300;

/** Words before a topic's name that aren't part of it, and where it is over. */
const BEFORE_TOPIC = new RegExp(
  `^(?!(?:her|his|their) questions$)(?:(?:${ABOUT}|${ASKS}|a few|also|any|headings|her|his|my|our|please|questions?|some|talk|the|their|then|to|want|with)\\b ?)+(?=\\S)`,
  'i',
);
const AFTER_TOPIC = new RegExp(
  ` (?:(?:after|before|till|until|in an?)\\b|(?:at|during|for|in|with) (?:(?:an?|each|my|our|the|this|your) )?(?:[\\w-]+ ){0,3}${CONVERSATION}\\b|(?:for|to|with) (?:(?:an?|our|the) )?(?:\\w+ )?${PEOPLE}\\b|(?:because|please|since|so|too|this time|while)\\b).*$`,
  'i',
);
function cleanName(words: string): string {
  const name = words.replace(BEFORE_TOPIC, '').trim();
  return /^(?:how|if|what|when|where|whether|which|who|why)\b/i.test(name)
    ? name
    : name.replace(AFTER_TOPIC, '').trim();
}

/** Tells whether some words are a topic. A name that nothing leads to is only taken if it is known. */
type IsTopic = (name: string, isKnown: boolean) => boolean;

/** Reads "five questions on night shifts". A number alone counts what the one before it did. */
function readCounted(phrase: string, last: Wish | undefined, isTopic: IsTopic): Wish | undefined {
  const { count = '', unit, name = '' } = COUNTED.exec(phrase)?.groups ?? {};
  const number = findNumbers(count)[0]?.value;
  if (!number || !isTopic(cleanName(name), false)) return undefined;
  const isInMinutes = unit ? /^min/i.test(unit) : last?.minutes !== undefined;
  return {
    name: cleanName(name),
    place: 'only',
    [isInMinutes ? 'minutes' : 'questions']: number,
  };
}

/** Finds the words that tell where the topic behind or before them belongs. */
function findMark(phrase: string, isTopic: IsTopic) {
  const found = READ_MARKS.flatMap(({ place, before, behind }) =>
    [behind?.exec(phrase), before.exec(phrase)].flatMap((match, way) =>
      match && !/\b(?:don['’]?t|never|no|not|without) $/i.test(match.groups!.lead ?? '')
        ? [{ place, name: cleanName(match.groups!.name!), isBehind: way === 0 }]
        : [],
    ),
  );
  const isWeak = / (?:alone|exclusively|first|last|only)$/i.test(phrase);
  return {
    isMarked: found.length > 0,
    mark: found.find(({ name, isBehind }) => isTopic(name, isBehind && isWeak)),
  };
}

/** Reads which topics a prompt names, and where they belong. */
export function readWishes(prompt: string, isTopic: IsTopic): Wishes {
  const { time } = LENGTH.exec(prompt)?.groups ?? {};
  const each = findNumbers(EACH.exec(prompt)?.[1] ?? '')[0]?.value;
  const topics: Wish[] = [];
  const move = (to: Place) => {
    for (const topic of topics) if (topic.place === 'also') topic.place = to;
  };
  /** Where a topic belongs that is named next in the same sentence. */
  let place: Place | undefined;
  /** Names that nothing leads to. They are topics beside one that is known. */
  let names: string[] = [];
  const pieces = prompt.replace(LENGTH, '').replace(EACH, '').split(BETWEEN);
  for (let index = 0; index < pieces.length; index += 2) {
    const [before = '', phrase = ''] = [pieces[index - 1], pieces[index]!.trim()];
    if (/[.;!\n]/.test(before)) [place, names] = [undefined, []];
    if (/:|\s[-–]\s/.test(before)) place ??= 'also';
    if (!phrase || phrase.length > LONGEST_PHRASE) continue;
    const ofAll = OF_ALL.find(([, words]) => words.test(phrase))?.[0];
    const counted = ofAll ? undefined : readCounted(phrase, topics.at(-1), isTopic);
    if (ofAll) move(ofAll);
    if (counted) {
      topics.push(counted);
      place = 'only';
    }
    if (ofAll || counted) continue;

    const { isMarked, mark } = findMark(phrase, isTopic);
    const name = cleanName(phrase);
    // "His views on AI" is one of the topics in a list.
    if (place && (!mark || mark.place === 'also') && isTopic(name, false)) topics.push({ name, place });
    else if (mark) {
      // "Pay and notice only"
      if (mark.isBehind && mark.place === 'only') move('only');
      if (mark.place !== 'also') place = mark.place;
      else place ??= 'also';
      topics.push({ name: mark.name, place });
    } else if (/^(?:just|only)\b/i.test(phrase)) place = 'only';
    else if (index === 0) {
      const thing = cleanName(OF_CONVERSATION.exec(phrase)?.[1] ?? '');
      if (isTopic(thing, true)) topics.push({ name: thing, place: 'also' });
    } else if (!isMarked && isTopic(name, false)) {
      names.push(name);
      if (!isTopic(name, true)) continue;
      place = 'also';
      for (const one of names) topics.push({ name: one, place });
    }
  }
  const isFirst = ({ name }: Wish, index: number) =>
    topics.findIndex((other) => other.name.toLowerCase() === name.toLowerCase()) === index;
  return { topics: topics.filter(isFirst), minutes: time ? readMinutes(time) : undefined, each };
}
