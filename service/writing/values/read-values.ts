/*
 * Estimates for each amount or time in a talk how probable it is that it tells a role's value.
 * `cuesIn` reduces text to the names of the word groups in `CUES`, and `tracesOfMentions` joins
 * these with position, speaker, questions and neighbouring mentions into short texts, the traces.
 * `readRoles` weighs the traces with weights from a file, which it loads once and keeps. The
 * weights are applied to these very texts, so renaming a cue or a label changes what they meet.
 */
import { isNamed } from '../../transcripts/speakers.ts';
import type { Mention } from '../amounts/mentions.ts';
import { ROLES, type Role } from '../amounts/values.ts';
import { readWeights, writeWeights } from '../learning/learned-file.ts';
import { tracesIn } from '../learning/traces.ts';
import { type Weights, weigh } from '../learning/weights.ts';
import type { Spoken } from '../reading/talk-sentences.ts';

/** Words that say much the same of an amount or a time. What follows from them is learned. */
const CUES: [name: string, words: RegExp][] = [
  [
    'has',
    /\b(?:i['’]m|i am|we['’]re|got me|have me|you['’]re) (?:currently |now |still |just |sitting |about |around )*(?:on|at|getting|making|earning|paid)\b|\b(?:i|we) (?:currently |now |just |also |still )?(?:earn|get|make|have|take home|clear|charge|bring|bill|invoice|receive|do)\b|\bi['’]ve\b|\b(?:pays?|gives?|paying|giving) me\b|\bon paper\b/,
  ],
  ['now', /\b(?:now|current(?:ly)?|present(?:ly)?|moment|minute|today|these days|already)\b/],
  [
    'wish',
    /(?:['’]d|\bwould) (?:\w+ )?(?:like|want|need|take|say|go|be|expect|do|accept|settle|love|come|sign|move|look|ask|hope|jump|drop|consider|make)\b|\b(?:want(?:ed)?|looking|hop(?:e|ing)|expect(?:ing|ed|ations?)?|ask(?:ing|ed)?|ideally|need|desired|target|tempt(?:ed)?|persuade|interested|wish|happy|aiming|worth|after)\b/,
  ],
  [
    'floor',
    /\b(?:under|below|less|least|minimum|lower|over|above|more than|north of|drop|down to|go to|from)\b/,
  ],
  ['past', /\b(?:was|were|had|used|last|before|previous(?:ly)?|made|ago|till|until|then|old|started)\b/],
  [
    'extra',
    /\b(?:bonus(?:es)?|commission|allowances?|overtime|ot|on[- ]?call|call[- ]outs?|shares?|stock|equity|pension|super|options|expenses|tips?|tronc|per diem|mileage|extra|loan|rent|course|deposit|variable|ote|on top|plus|loading|standby|premium|penalt\w+|relocation|sign[- ]on)\b/,
  ],
  [
    'base',
    /\b(?:base|basic|fixed|flat|gross|ctc|salary|wages?|pay|rate|package|money|comp|compensation|earn\w*)\b/,
  ],
  [
    'offer',
    /\b(?:they|he|she|it|client|one|company|ours|we|you)(?:['’](?:re|s|d|ve|ll))? (?:\w+ )?(?:pays?|paying|offer(?:s|ing|ed)?|starts?|budget(?:ed)?|goes|go|gives?|giving|can do|got|said|at|put)\b|\b(?:band|range|budget|scale|grade|advertised|offer(?:ed|ing)?|top)\b/,
  ],
  [
    'others',
    /\b(?:friends?|mates?|colleagues?|brother|sister|wife|husband|others|lads?|people|average|market|somebody|everyone|girl|guys?|he|she|they|his|her|their|boss|candidates?|team)\b/,
  ],
  ['I', /\b(?:i|me|my|mine|i['’](?:m|d|ve|ll))\b/],
  ['you', /\b(?:you|your|you['’](?:re|d|ve|ll))\b/],
  ['we', /\b(?:we|us|our|ours|we['’](?:re|d|ve|ll))\b/],
  ['not', /\b(?:not?|never|cannot)\b|n['’]t\b/],
  [
    'yes',
    /^(?:(?:oh|ah|well),? )?(?:yes|yeah|yep|yup|correct|right|exactly|sure|okay|perfect|fine|that['’]?s (?:right|correct|fine|it))\b/,
  ],
  ['no', /^(?:(?:oh|ah|well),? )?(?:no|nope|not|actually|sorry)\b|\bactually\b/],
  [
    'notice',
    /\b(?:notice|contract(?:ually)?|resign\w*|handbook|tied|bound|owe|warning|hand(?:ing)? (?:it |in )|let me go|release\w*|get out|leaving)\b/,
  ],
  ['give', /\b(?:giv(?:e|en|ing)|gave|have to|got to|gotta|need to|must|owe|want)\b/],
  [
    'start',
    /\b(?:start(?:ing|ed)?|begin(?:ning)?|available|free|join(?:ing)?|soon(?:est)?|earliest|come|be there|with you|first day|day one|in place|on board|ready|yours)\b/,
  ],
  ['when', /\b(?:when|how soon|how quick\w*|what date|timing)\b/],
  ['how long', /\bhow (?:long|much notice|many)\b/],
  [
    'ends',
    /\b(?:finish\w*|ends?|ended|over|expires?|runs? out|done|away|holidays?|vacation|wedding|back|leave|till|until|through|exam\w*|trip|booked|interview\w*)\b/,
  ],
  ['lasts', /\b(?:since|for|years?|been|old|ago|every|each|after|within|in my|probation)\b/],
  ['hours', /\b(?:hours?|shifts?|days? a week|nights?|weekends?|mornings?|full time|part time)\b/],
  [
    'needed',
    /\b(?:need|want) (?:somebody|someone|them|him|her|the)\b|\b(?:by|latest|deadline|in place|ideally)\b/,
  ],
  ['fee', /\b(?:fees?|terms|invoice|charge|percent|per ?cent|retainer|guarantee|rebate|refund|placement)\b/],
  ['most', /\b(?:up to|max(?:imum)?|cap(?:ped)?|no more|stretch|ceiling|limit|most)\b/],
  [
    'size',
    /\b(?:million|target|turnover|revenue|sales|sold|budgets?|projects?|customers|clients|staff|team|people)\b/,
  ],
];

/**
 * The patterns know only small letters, and those for "yes" and "no" look at the very start, hence
 * the lower case and the trimming. One text may give several cues: "Not before August." gives
 * "past", "not" and "no".
 */
const cuesIn = (text: string): string[] => {
  const words = text.toLowerCase().trim();
  return CUES.flatMap(([name, pattern]) => (pattern.test(words) ? [name] : []));
};

/** Where a sentence goes on to something else. */
const PARTS = /[.,;:!?]\s| (?:and|but|so|because|though|although|plus|or) /;

/**
 * Names come in the order of `CUES`, so two cues always make the same pair, whichever was said
 * first: "has + now", never "now + has".
 */
const pairsOf = (names: string[]) =>
  names.flatMap((name, index) => names.slice(index + 1).map((other) => `${name} + ${other}`));

/** How much larger an amount is than another, in steps that tell a wish from a bonus. */
const compare = (value: number, other: number) =>
  [0.2, 0.7, 0.999, 1.001, 1.35, 2, 10].filter((step) => value / other > step).length;

/** Furthest question, in sentences, that may still be answered. */
const FURTHEST_QUESTION = 6;

/** Traces of each mention: its own words, the question that it may answer, its neighbours, and other mentions. */
export function tracesOfMentions(sentences: Spoken[], mentions: Mention[], isClient: boolean): string[][] {
  const cues = sentences.map(({ text }) => cuesIn(text));
  const asks = sentences.map(({ text }) => text.endsWith('?'));
  // Finds the nearest question before a sentence, not counting the sentence itself. For place 7
  // with a question at 5, the reversed slice has it at index 1, and 7 - 1 - 1 gives 5.
  const questionBefore = (place: number) => {
    const near = asks
      .slice(Math.max(0, place - FURTHEST_QUESTION), place)
      .toReversed()
      .indexOf(true);
    return near < 0 ? undefined : place - 1 - near;
  };
  // Amounts and times are kept apart, so that the neighbours of an amount are amounts, even if a
  // date was said between them.
  const [pays, times] = [mentions.filter(({ pay }) => pay), mentions.filter(({ time }) => time)];
  const places = new Map([...pays.entries(), ...times.entries()].map(([index, mention]) => [mention, index]));

  return mentions.map((mention) => {
    const { place, start, end, pay, time } = mention;
    const { text, speaker, isTeam } = sentences[place]!;
    // The kind begins nearly every trace, so that the same cue can count differently for an
    // amount, a duration and a date.
    const kind = pay ? 'amount' : time?.duration ? 'duration' : 'date';
    const mates = pay ? pays : times;
    const at = places.get(mention)!;
    const traces: string[] = [];
    const add = (where: string, names: (string | number)[]) => {
      for (const name of names) traces.push(`${kind} ${where}: ${name}`);
    };

    const [before, after] = [text.slice(0, start), text.slice(end)];
    const [near, next] = [before.split(PARTS).at(-1)!, after.split(PARTS)[0]!];
    const own = cuesIn(`${near} ${next}`);
    add('part', own);
    add('part', pairsOf(own));
    add('near', cuesIn(near));
    add('next', cuesIn(next));
    add('before', cuesIn(before));
    add('after', cuesIn(after));
    // A made-up word takes the place of the mention, which keeps its position among the words but
    // leaves out the figure itself.
    add('words', tracesIn(`${near} mentionx ${next}`));
    // Punctuation alone after a mention still makes it the last; only a letter makes it an earlier
    // one.
    add('place', [before.trim() ? 'later' : 'first', /\p{L}/u.test(after) ? 'earlier' : 'last']);
    if (asks[place]) add('sentence', ['asks']);
    // Unless it is marked as the team's, a voice without a name leaves no trace here, as its side
    // is unknown.
    if (isTeam || isNamed(speaker)) add('by', [isTeam ? 'team' : 'guest']);

    const question = questionBefore(place);
    const isSince = ({ place: other }: Mention) => question === undefined || other > question;
    // Counts mentions of the same kind since the question: 0 for the first, 1 for the second, -1
    // for later ones. After a question at 3, amounts at 4, 5 and 6 get "0", "1" and "-1 late", the
    // last because it is more than two sentences away.
    const answers = [1, 2].findIndex((steps) => !mates[at - steps] || !isSince(mates[at - steps]!));
    const order = question === undefined ? 'none' : `${answers}${place - question > 2 ? ' late' : ''}`;
    add('answer', [order]);
    if (question !== undefined) {
      const asked = cues[question]!;
      add('question', asked);
      add(`question ${order}`, [...asked, ...pairsOf(asked)]);
      add(
        'question and part',
        asked.flatMap((one) => own.map((other) => `${one} + ${other}`)),
      );
      add(answers === 0 ? 'asked' : 'asked before', tracesIn(sentences[question]!.text));
      // A bare reply such as "Twelve sixty." has no cues of its own, so the question has to tell
      // what it means.
      if (own.length === 0) add('question alone', asked);
      // This one may stand up to six sentences before the other question, and so up to twelve
      // before the mention.
      const earlier = questionBefore(question);
      if (earlier !== undefined) add('earlier question', cues[earlier]!);
    }
    // The first and the last sentence lack a neighbour, which gives no traces.
    add('last sentence', cues[place - 1] ?? []);
    add('next sentence', cues[place + 1] ?? []);

    const [previous, following] = [mates[at - 1], mates[at + 1]];
    if (pay) {
      // The logarithm puts amounts of similar size together: 12.60 and 13.50 both give 4, and
      // 50000 gives 16.
      add('paid', [pay.period, pay.to ? 'range' : 'one', Math.round(Math.log2(pay.from))]);
      for (const [name, mate] of [
        ['previous', previous],
        ['following', following],
      ] as const) {
        // Equal amounts give 3, as 1 exceeds three of the steps. 13.50 after 12.60 is 1.07 times
        // as much and gives 4, and a tenth of the other amount gives 0.
        const size = mate?.pay ? compare(pay.from, mate.pay.from) : 'none';
        add(name, [`${size} ${mate?.place === place ? 'beside' : ''}`]);
        add(`${name} ${size}`, own);
      }
    } else {
      // "four weeks" gives "week", and "before August" gives "none".
      add('unit', [/day|week|month|year|fortnight/.exec(time!.text)?.[0] ?? 'none']);
      add('form', [
        time!.text.split(' ')[0]!.toLowerCase(),
        /\d{4}/.test(time!.text) ? 'with year' : 'without year',
      ]);
      add('following', [String(following?.place === place)]);
    }
    // This trace has no kind before it, so it is the same for amounts and times.
    traces.push(isClient ? 'client' : 'candidate');
    return [...new Set(traces)];
  });
}

export const VALUES_FILE = new URL('./learned-values.bin', import.meta.url);

/**
 * The weights are written as a list of one, from which `readRoles` takes the first.
 */
export const saveValueWeights = (weights: Weights, examples: unknown[]) =>
  writeWeights(VALUES_FILE, [weights], examples);

/**
 * Kept as long as the process runs. Saving new weights doesn't replace it, so they count from the
 * next start if roles were read before.
 */
let valueWeights: Weights | undefined;

/** How probable it is for each mention that it tells a role's value. What was learned is read once it is needed. */
export function readRoles(
  sentences: Spoken[],
  mentions: Mention[],
  isClient: boolean,
): Record<Role, number>[] {
  valueWeights ??= readWeights(VALUES_FILE)[0]!;
  const weights = valueWeights;
  return tracesOfMentions(sentences, mentions, isClient).map((traces) => {
    const chances = weigh(weights, traces);
    // Chances come in the order of `ROLES`. If that order changes, saved weights would give their
    // chances to the wrong roles.
    return Object.fromEntries(ROLES.map((role, place) => [role, chances[place]!])) as Record<Role, number>;
  });
}
