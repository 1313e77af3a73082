import { TOPICS } from '../reading/left-out-topics.ts';
import { namesPay, thingsIn } from '../reading/read-question.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { askedSubjects, readCategory } from '../sorting/read-talk.ts';
import { subjectAt } from '../sorting/subjects.ts';

/** Words with which people ask, whatever they ask for: "Did he sound like he really wants it?" */
const ASKING = tellingWords(
  `accept accepted across actually add admit admitted affect afraid alone anything appear attitude avoid aware away bad
  begun better bigger biggest bit bluff bluffing bother certain chance chances clear comfortable compare complain concern
  concerned concerns confident confirm convinced convincing cope cover deal decent deny desperate detail details differ difference
  different difficult discuss discussed doubt downside easy else enough especially excited exist explain fact fair fairly fake fast
  feeling final fine fit fits flag flags forget forgot forgotten found further gain general genuine get give glad go good great guess
  guarantee gut handle hard hesitant hesitate hide hiding hit honest honestly impression impressed imply important indicate insist
  intend involve issue issues keen kind lack least less lie likely little long lots low lying main match matter matters mean means
  miss missed missing mood motivated nervous nice normal obvious odd often opinion otherwise overall particular perfect plausible plus
  point positive pressure pretend probably problems promising prove pull push pushing put quite rather react reaction real realistic
  reason reasonable recommend red refuse regret reject reliable respond response rest risk risky sad safe satisfied say scared sense
  serious seriously share short sign situation slow small solid somehow sort sound sounded sounds special stand stop strange stressed
  strike strong stuff stupid sudden suggest suit suitable suppose surprise suspicious tempted tend terrible tired together tone topic
  touch tough trouble true trust trustworthy truth unhappy unsure upset urgent useful usual vague vibe view warning weak weird worried
  worry worse worst worth came come gone made make went without doesn didn isn wasn wouldn couldn shouldn aren weren hasn haven hadn don won ask asked asking question questions
  within hurry pros cons flight owe owes higher lower here there valid left shot send sent bring brought provide provides catch negative employer employers outside inside`,
);

const isAsking = (stem: string) => ASKING.has(stem) || /^[a-z]$/.test(stem);

/** What people ask for, and how others speak of it. */
const OTHER_WORDS: [asked: RegExp, said: RegExp][] = [
  [
    /\b(?:bad at|downsides?|flaws?|red flags?|struggles?|weak(?:ness(?:es)?| points?| spots?)?)\b/i,
    /\b(?:bad at|not (?:so |that |very )?good at|struggl\w+|weak\w*|worst)\b/i,
  ],
  [
    /\b(?:good at|strengths?|strong points?)\b/i,
    /\b(?:best|better) (?:at|than)\b|(?<!not (?:\w+ )?)\bgood at\b|\bproud\b/i,
  ],
  [
    /\b(?:lead|led|leads|manages?|managed)\b/i,
    /\b(?:lead|led|leading|manage|managed|report to me|under me)\b/i,
  ],
  [
    /\bcommut\w*\b/i,
    /\b(?:by (?:bike|bus|car|train)|commut\w*|minutes (?:away|by|for me|from)|the (?:bus|drive|train))\b/i,
  ],
  [
    /\bwhy\b.*\b(?:appl(?:y|ied)|call(?:ed)?|contact(?:ed)?|phoned?|r[ai]ng|wr[io]te)\b/i,
    /\bmade you (?:apply|call|contact|phone|ring|write)\b/i,
  ],
  [
    /\b(?:hear(?:ing)?|wait(?:ing)?)\b.*\b(?:back|for|from)\b/i,
    /\b(?:hear|heard) (?:anything|back)\b|\b(?:interviewing with|seeing|talking to) any|\bother (?:offers?|talks)\b/i,
  ],
  [
    /\b(?:child(?:ren)?|kids?|parent)\b/i,
    /\b(?:baby|child(?:ren)?|daughters?|kids?|little ones?|my (?:boys?|girls?)|school run|sons?|toddler|twins)\b/i,
  ],
  [
    /\b(?:how long|since when)\b.*\b(?:been|company|job|there|work(?:ed|ing|s)?)\b/i,
    /\bsince (?:\d|\w+ (?:\d|twenty))|\b(?:for|there|been) .*\byears?\b/i,
  ],
  [
    /\b(?:hold|keep|stop)(?:s|ing|ping)? (?:her|him|them) (?:back|from)\b|\b(?:concerns?|doubts?|hesitat\w+|reservations)\b/i,
    /\b(?:depends|have to think|need(?: to|['’]d)? (?:to )?think|not sure|only (?:an?|one)|problem|worried)\b/i,
  ],
  [
    /\b(?:away|holidays?|on leave|time off|vacation)\b/i,
    /\b(?:away|holidays?|i['’]m (?:away|back|in \w+ (?:for|until))|on leave|vacation|wedding)\b/i,
  ],
  [
    /\b(?:accommodation|apartment|flat|housing)\b/i,
    /\b(?:accommodation|apartment|a flat|housing|lodging|there['’]s a room)\b/i,
  ],
  [/\b(?:boss|manager)\b/i, /\bboss\b|\b(?:my|the) manager\b/i],
  [
    /^\W*what (?:would|has|have|needs?|must)\b.*\b(?:change|happen)\b|\bwhat would it take\b/i,
    /\b(?:make you (?:move|sign|stay)|next (?:job|position|role) (?:have|need)|if they do|would(?:n['’]t)? (?:move|need))\b/i,
  ],
  [/\b(?:cars?|driv(?:e|es|ing))\b/i, /\b(?:cars?|driv(?:e|es|ing))\b/i],
  [/\b(?:on[- ]call|standby)\b/i, /\b(?:calls at night|on[- ]call|standby)\b/i],
  [/\b(?:permits?|visas?)\b/i, /\b(?:citizen\w*|passport|permits?|right to work|visas?)\b/i],
  [/\b(?:commission|fees?|terms)\b/i, /\b(?:commission|fees?|per ?cent|terms)\b/i],
  ...TOPICS.flatMap(({ names, said, subjects }): [RegExp, RegExp][] =>
    said && !subjects ? [[names, said]] : [],
  ),
];

/** Most characters of a question that are read for what it means. */
const LONGEST_READING = 1000;

/** How people may speak of what a question asks for, beside its own words. */
export function spokenWords(question: string): RegExp | undefined {
  const start = question.slice(0, LONGEST_READING);
  const words = start.match(/\p{L}+/gu) ?? [];
  const found = OTHER_WORDS.find(([asked]) => asked.test(start) || words.some((word) => asked.test(word)));
  return found?.[1];
}

/** Things that belong to a subject of many, of which no other is meant. */
const PAPERS = /\b(?:permits?|visas?)\b/gi;
const IN_MIND = subjectAt('To bear in mind');
/** Whether what was said on a question's subjects may be on something else altogether. */
export const isOnMany = (question: string): boolean =>
  [...subjectsOf(question)].every((subject) => subject === IN_MIND);

/** Names of what is asked for, by their stems. */
export function askedThings(question: string): Map<string, string> {
  const things = [...thingsIn(question)].filter(([stem, word]) => !isAsking(stem) && !/^\d+$/.test(word));
  const papers = (question.match(PAPERS) ?? []).flatMap((word) =>
    [...tellingWords(word)].map((stem) => [stem, word] as const),
  );
  return new Map([...things, ...papers]);
}

/** Telling words of a question, without those with which it asks. */
export const askedWords = (question: string): Set<string> =>
  new Set([...tellingWords(question)].filter((stem) => !isAsking(stem)));

const THEY = '(?:he|she|they|it|this|that|the \\w+)';
/** Questions for what somebody should think of what was said. */
const JUDGES = new RegExp(
  [
    '\\b(?:do|did|would) you (?:believe|feel|find|get the (?:feeling|impression)|guess|reckon|recommend|rate|say|think|trust)\\b',
    '\\byour (?:feeling|gut|impression|opinion|take|verdict|view)\\b|\\b(?:gut feeling|flight risk|pros and cons|red flags?|warning signs?|within (?:\\w+ )?budget|have to hurry)\\b',
    `\\b(?:did|do|does) ${THEY} (?:\\w+ )?(?:appear|come across|come over|look(?! (?:after|for|into))|seem|sound|strike)\\b`,
    `\\b(?:are|is|was|were) ${THEY} (?:\\w+ ){0,2}(?:bluffing|convinc\\w+|fit|genuine|good|honest|keen|likely|lying|match|motivated|nervous|overqualified|playing|pretending|realistic|reliable|right for|serious|strong|suitable|sure|the right|trustworthy|using|weak|worth|enough)\\b`,
    '\\bhow (?:confident|genuine|honest|interested|keen|likely|motivated|nervous|realistic|reliable|risky|serious|strong|sure|urgent)\\b',
    '\\b(?:should|shall) (?:i|we)\\b|\\b(?:what are|any) (?:our|the|her|his|their) chances\\b|\\benough\\b.*\\?|\\b(?:is|are|were) .{1,40}\\b(?:enough|worth)\\b',
    '\\bwill (?:he|i|she|they|we) (?:\\w+ )?(?:accept|agree|choose|decide|get|last|leave|like|pick|prefer|quit|sign|stay|take|win)\\b|\\b(?:forgot|forgotten|missed) to ask\\b',
  ].join('|'),
  'i',
);

/** Chance from which a subject may be meant beside the likeliest. */
const LIKELY = 0.3;

/** Subjects that a question is about. An amount alone is money: "Is 38 enough for her?" */
export function subjectsOf(question: string): Set<number> {
  if (/\b(?:complain\w*|critici[sz]\w*|dislik\w+|negative|unhappy)\b/i.test(question))
    return new Set([subjectAt('Motivation'), subjectAt('Reason for leaving')]);
  // "Why are they hiring?" may be for the motive of either side.
  const likely = readCategory(question).subjects.flatMap((chance, place) => (chance > LIKELY ? [place] : []));
  const subjects = new Set([...askedSubjects(question), ...likely]);
  const isPay =
    namesPay(question) || /\d{3}|\dk\b/i.test(question) || (/\d/.test(question) && isJudgement(question));
  return subjects.size === 0 && isPay ? new Set([subjectAt('Salary')]) : subjects;
}

const OF_WHOLE =
  /\b(?:fit|go (?:ahead|on) with|hire|invite|match|overqualified|present|recommend|right (?:candidate|for|one|person)|shortlist|suit(?:able|ed)?)\b|\bpros and cons\b/i;
/** Whether it is for one on all that was said. */
export const isOfWhole = (question: string): boolean => OF_WHOLE.test(question.slice(0, LONGEST_READING));

/** Whether a question is for a judgement, which nobody has spoken. */
export const isJudgement = (question: string): boolean => JUDGES.test(question.slice(0, LONGEST_READING));

const ASKS =
  "(?:are|can|could|did|do|does|had|has|have|how|is|should|was|were|what|when|where|which|who|why|will|would)(?:n['’]t|['’]s)?";
const NEXT = new RegExp(`(?:[,;?]|[,;?]? (?:and|but|or)) (?:(?:also|if so|then),? )?(?=${ASKS}\\b)`, 'i');
/** Part that asks on about what the one before it named: "and what is he doing about it?" */
const GOES_ON = /\b(?:about|for|of|with) (?:it|that|this|them)\b/i;

/** Most questions that are answered one by one. */
const MOST_QUESTIONS = 4;

/** The questions that somebody asks at once. */
export function questionsIn(question: string): string[] {
  if (question.length > LONGEST_READING) return [question];
  const parts: string[] = [];
  for (const part of question.split(NEXT)) {
    const isAlone = parts.length === 0 || (askedWords(part).size > 0 && !GOES_ON.test(part));
    if (isAlone) parts.push(part);
    else parts.push(`${parts.pop()}, ${part}`);
  }
  return parts.length > MOST_QUESTIONS ? [question] : parts;
}
