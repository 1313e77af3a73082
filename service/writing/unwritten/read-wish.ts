import { soundsLikeWish } from './known-wishes.ts';
import { BETWEEN_US, toPlain } from './plain-words.ts';

// How people ask not to write a thing down, promise it, and allow it after all: "Please don't write that about the till."

/** Words of a sentence that tells one thing: "about", "but" and their kind begin another. */
const SOME = (most: number) => `(?:(?!(?:because|but|if|so) )[a-z']+ ){1,${most}}?`;
/** Any words, in capitals or not. */
const ANY = (most: number) => `(?:(?!(?:and|because|but) )[A-Za-z']+ ){0,${most}}?`;
/** What people name: "my divorce", "that with the till". */
const NAMED = `(?:(?:about|her|his|my|our|the|their|your) ${SOME(5)})`;
const BY_NAME = '(?:about|concerning|from when|from|on|of|regarding|to do with|when|where|with)';
const WHAT = `(?:THAT (?:${BY_NAME} (?:THAT )?${SOME(6)})?|${NAMED})`;
const PLACE = '(?:DOWN|PAPER|THERE) ';
const END = '(?=$|\\?|and|as|because|but|if|okay|right|so|will|would|yeah|yes|do|are|about|with|THAT)';

/** Writing what was said, in any words. */
const WRITE = `(?:WRITE (?:${PLACE}|THAT |about |${NAMED}${PLACE})|PUT (?:${WHAT}${PLACE}|(?:in |${PLACE})${WHAT})|ADD (?:THAT ${END}|${WHAT}${PLACE})|(?:get|have|KEEP|save) ${WHAT}THERE )`;
const WRITING = `(?:WRITING (?:${PLACE}|THAT |about )|PUTTING ${WHAT}${PLACE}|ADDING (?:THAT ${END}|${WHAT}${PLACE}))`;
/** Coming to stand in a text. */
const STAND = `(?:(?:appear|be|being|come(?: up)?|end up|get|go|going|land|make THAT|show up|stand|turn up) THERE |(?:be|end up) PAPER |(?:be |being |get )?WRITTEN |be KEPT THERE |(?:go|going) DOWN ${END})`;
const LEAVE_OUT = `(?:KEEP (?:me|${WHAT})(?:OFF|OUT) |KEEP out (?=THAT |(?:her|his|my|our|the|their|your) )|skip ${WHAT}THERE |DELETE THAT ${END}|(?:DELETE|TAKE) (?:${WHAT}OFF |THAT (?:${BY_NAME} ${SOME(6)})?(?:OUT|SECRET) ))`;
const HIDDEN = `(?:${BETWEEN_US}|confidential|private|quiet|secret|SECRET|to (?:myself|yourself)|under (?:wraps|your hat)) `;
const HIDE = `KEEP ${WHAT}${HIDDEN}`;

/** Not after those of whom somebody tells what they do: "The nurses don't write it in the file." */
const NO_STORY =
  "(?<! (?:he|how|i|if|nobody|not|NOTES|people|she|they|to|we|when|where|which|who|why|you|(?:said|say|says|told)(?: \\w+)?|(?:never|usually|mostly|normally)|(?!(?:always|boss|his|is|process|this|us|was|yes) )[a-z']+s) )";
const I_WILL = '(?:i|we) (?:am going to|are going to|can|could|shall|will|would) ';
const COULD_YOU = '(?:can|could|may|might|shall|will|would) (?:i|we|you) ';
const MODALS = '(?:to |can |could |has to |must |needs to |should |will |would )';

/** Words of those who speak of pay or times. */
const OF_TERMS =
  '(?:bonus|budget|money|pay|salary|\\d|(?:twenty|thirty|forty|fifty|sixty|seventy|eighty|ninety|hundred|thousand)|january|february|march|april|june|july|august|september|october|november|december|spring|summer|autumn|ask for|take (?:less|more))';

/** Words of somebody who wants a thing not to be written down, or promises it. */
const ASKED = [
  'SECRET ',
  // Nobody has to hide what somebody would take: "Between us, I'd say yes to fifty."
  `(?<!agreed |was )${BETWEEN_US} (?!and |the two )(?!.*${OF_TERMS})(?<!${OF_TERMS}.*)`,
  // "Don't write that." "Could you not put it down?" "You won't note this, will you?"
  `${NO_STORY}(?:do|let us|must|should) not (?:go and |you dare )?${WRITE}`,
  `(?:^ |(?:and|but|so|that|yes) |you )(?:better |best |rather )?(?:not|never) ${WRITE}`,
  '^ no WRITE THAT ',
  `(?:better|best) (?:not|to not|if you do not) (?:to )?(?:${WRITE}|${STAND})`,
  `(?:${COULD_YOU}|you could )(?:ask you )?not (?:to )?${WRITE}`,
  `you (?:are|can|may|must|should|will|would) not (?:going to )?(?:${WRITE}|${WRITING})(?!(?:in|on) )`,
  `you do not ${WRITE}(?=.*(?:\\?|okay))`,
  // "I won't put the bit about your knee in."
  `(?:i|we) (?:am|are|shall|will|would) not (?:be |going to |have to |allowed to )?(?:${WRITE}|${WRITING})`,
  `THAT (?:${BY_NAME} ${SOME(6)})?i will not WRITE `,
  `(?:i|we) have not (?:WRITTEN|put) THAT (?:${PLACE})?`,
  // "I'd rather that didn't end up anywhere." "I don't want it in my file."
  `(?<!(?:he|people|she|they|who) would )(?:appreciate|ask|careful|glad|good|grateful|great|happier|happy|hate|hope|kind|like|mind|nice|prefer|rather|sure|wish) ${ANY(8)}not (?:[a-z']+ ){0,3}?(?:${WRITE}|${WRITING}|${STAND}|(?:PAPER|THERE) )`,
  `(?:appreciate|ask|glad|good|grateful|great|happier|happy|like|mind|nice|okay|possible|prefer|rather|wish) ${ANY(8)}(?:${LEAVE_OUT}|(?:KEPT|KEEPING) ${WHAT}(?:OFF|OUT) |(?:KEPT|stay|stayed) (?:OFF|OUT) )`,
  `hate ${ANY(4)}get OUT `,
  `if you KEPT ${WHAT}(?:OFF |OUT |${HIDDEN})`,
  `(?<!(?:glad|good|great|happy|lovely|nice|perfect) )if THAT (?:appeared|ended up|got|is|landed|showed up|stood|was|went|were|would be) THERE `,
  `(?<=WRITE .*)NOTHING about `,
  `(?:i|we) (?:do|would) not (?:like|need|want|wish) (?!to WRITE)${ANY(7)}(?:WRITE|WRITING|WRITTEN|THERE|PAPER|to get OUT) `,
  `(?:i|we) (?:do|would) not (?:like|want|wish) (?:anybody|anyone|him|her|my [a-z]+|people|the [a-z]+|them) to (?:find OUT|hear|know|read|see) (?:about )?${WHAT}${END}`,
  // "Leave that out." "Keep it to yourself."
  `${NO_STORY}(?:${LEAVE_OUT}|${HIDE})`,
  `(?:${I_WILL}|${COULD_YOU})(?:${LEAVE_OUT}|${HIDE})`,
  `(?:i|we) have KEPT ${WHAT}(?:OFF|OUT) `,
  `${MODALS}(?:${WHAT})?(?:be KEPT|stay) (?:OFF|OUT) `,
  // "I'll cross that out" only puts a mistake right.
  '(?:^|(?:and|but|could you|can you) )cross THAT OUT ',
  // "This stays between us." "It doesn't leave this room."
  `THAT ${MODALS}*(?:be|is|remains?|stays?) (?:${BETWEEN_US}(?! and)|with me|in (?:here|THAT room)|for you alone) `,
  'THAT (?:can|could|does|may|must|should|will|would) (?:not|never) (?:get OUT |get back to |(?:get|go) any further |go beyond |KEEP (?:here|THAT (?:call|office|room)) )',
  'THAT goes no further ',
  'not to be (?:WRITTEN|passed on|repeated|shared) ',
  '(?:can|may|must|should) not be (?:PAPER|THERE|DOWN|WRITTEN) ',
  `${NO_STORY}do not (?:forward THAT|pass THAT on|share THAT) `,
  `${WHAT}(?:better|can|does|may|must|need|needs|should|will|would) not (?:(?:have|need|want) )?(?:to )?${STAND}`,
  "(?:not|NOTHING|not something) for (?:(?:[a-z']+ )?NOTES|publication|WRITING) ",
  '(?:^ |and |but |so |thanks )not THERE (?=$|and|because|okay|yes)',
  `NOTHING (?:${WHAT}|(?:about|of) THAT )?(?:goes )?THERE `,
  `(?:nobody|no one) (?:else )?(?:has|needs|ought) to (?:hear|know|read|see) (?:THAT ${END}|(?:THAT )?about )`,
  `(?:can|could|would) (?:we|you) (?:pause|stop|switch off|turn off) (?:the |your )?(?:WRITING|recorder) |(?:can|could|would) (?:we|you) (?:switch|turn) (?:the WRITING|THAT WRITING|the recorder|THAT) off `,
  // "You're not recording that, are you?" "Does that go in the notes?"
  'you are not (?:WRITING|PUTTING|taping) ',
  `(?:can|could|did|does|has|is|must|should|will) ${WHAT}(?:all )?(?:get to |going to |have to |need to )?(?:appear|be|end up|get|go|going|stand) THERE (?!or )`,
  `do you (?:have|need) to (?:WRITE THAT (?!up)|PUT ${WHAT}).*\\?`,
];

/** Words that ask for it only where something delicate was told. Others say them of prices, or for fun. */
const HINTED = [
  `${BETWEEN_US} (?!and |the two )`,
  `if (?:THAT (?:gets|got) (?:back to |OUT )|(?:anybody|anyone|he|my [a-z]+|she|the [a-z]+|they) (?:finds OUT|found OUT|heard|hears|read|reads|saw|sees) (?:about )?THAT )`,
  'PUT (?:my|the|your) pen (?:DOWN|away) |your secret is safe |my lips are sealed |mum is the word ',
  'THAT is (?:a bit |very )?(?:a secret|confidential|delicate|personal|private|sensitive) (?![a-z]+ing |for ports)',
  'you do not (?:have|need) to (?:WRITE|PUT|ADD) |no need (?:for THAT )?to (?:be THERE|WRITE|PUT|ADD) ',
  `${NO_STORY}do not (?:quote me|repeat THAT|say THAT to|tell (?:anybody|anyone|a soul|him|her|them)) `,
  '(?:not (?:allowed|supposed|meant) to|should not(?: be| have)?) (?:say|saying|said|tell|telling|told) ',
  '(?:are|were) you (?:going to )?(?:WRITE|WRITING) (?:THAT|DOWN|all THAT) .*\\?',
  'is (?:any of )?THAT (?:all )?being WRITTEN .*\\?',
  '(?:do|does|will) (?:anybody|anyone|(?:my|the) [a-z]+|they) (?:get to |have to )?(?:find OUT about|hear|read|see) (?:about )?THAT \\?',
  'who (?:gets to |will )?(?:hears?|reads?|sees?) THAT \\?',
  '(?:does|do) not (?:have|need) to (?:hear|know|read|see) (?:THAT|about) ',
  `(?:do|will) not (?:ADD ${NAMED}${END}|mention )`,
];

const toPattern = (sources: string[]) => new RegExp(`(?<![a-z'])(?:${sources.join('|')})`);
const [IS_ASKED, IS_HINTED] = [toPattern(ASKED), toPattern(HINTED)];

/** Words that allow it after all. */
const ALLOWED = toPattern([
  `you (?:can|could|may) (?:all |as well )?(?:${WRITE}|KEEP THAT (?:DOWN|THERE)|use THAT)`,
  `(?:feel free to|go ahead and|no problem to) ${WRITE}`,
  `(?:fine|happy|okay|all right) (?:for you |if you |to |with you )*(?:${WRITE}|${WRITING})`,
  `do not mind (?:if |you |THAT )*(?:${WRITE}|${WRITING}|WRITTEN |being WRITTEN |wrote |put )`,
  'THAT (?:is|was) (?:fine|okay) to WRITE ',
  'THAT (?:is|was) (?:no|not a|hardly a) secret ',
  `THAT (?:can|may) (?:${STAND}|go DOWN )`,
  '(?:KEEP|thoughts PUT|yes PUT) THAT DOWN ',
]);
/** The same for what comes next alone: "Okay, back on the record." */
const ALLOWED_NEXT = toPattern([
  'you can (?:WRITE|record) (?:again|now) ',
  '(?:again|are|back|now) (?:on the record|THERE) (?:again|now|$)|back (?:on the record|THERE) ',
  'you can (?:start|go on|carry on) (?:recording|WRITE|WRITING) ',
]);
const ON_CONDITION = /\b(?:as long as|but not|except|if you KEEP|unless|without)\b/;

export interface NotToWrite {
  /** Whether the words ask for it only where something delicate was told. */
  isHint: boolean;
  /** Whether they are said before what is meant as well as after it: "Off the record, he drinks." */
  isSecret: boolean;
  /** Whether what comes next is meant, as in "Can I tell you something off the record?", or what was said before. */
  points?: 'ahead' | 'back';
  /** What is said before the request in its sentence, and after it, without what names the thing that is meant. */
  before: string;
  after: string;
  /** What is meant, as it was named: "your knee". Empty after "don't write that". */
  named: string;
  /** Whether it's named by all that it says: "Don't write that I'm an expert." */
  isClause: boolean;
}

interface Allowed {
  /** What is said before in the same sentence. */
  before: string;
  isNext: boolean;
}

/** Names within the request, before it, as in "The thing with the baby, could you leave that out?", and after it. */
const NAMED_WITHIN = new RegExp(
  `(?:THAT ${BY_NAME}(?: THAT)?|\\b(?:about|her|his|my|our|the|their|your)) ((?:[a-z'\\d]+ )+)`,
  'g',
);
const NAMED_BEFORE = new RegExp(
  `THAT ${BY_NAME} (${SOME(7)})(?=$|[A-Z?]|(?:and|as|because|but|can|could|does|i|if|is|okay|please|should|so|that|will|would|you) )`,
  'g',
);
const NAMED_AFTER =
  /^(?:THAT )?((?!(?:again|and|are you|as|at|because|but|do you|for|if|in|is|just|off|okay|or|right|since|so|than|unless|until|will you|would|yeah|yes) )(?:(?!(?:and|are you|because|but|do you|if|okay|or|since|so|will you) )[a-z'\d]+ ){1,10})/;
/** End of a request behind which its name may follow: "Don't write that I was sacked." */
const IS_OPEN = /(?:THAT|about|out|WRITTEN) $/;

/** Words of somebody who is about to tell something. */
const BEGINS =
  / (?:about|going) to (?:say|tell)| (?:can|could|may) (?:i|we) (?:[a-z]+ ){0,3}?(?:be|go|say|speak|talk|tell) .*SECRET| let us go SECRET| (?:pause|stop|switch|turn) .*(?:WRITING|recorder)|PUT (?:my|the|your) pen| next THAT/;

/** A request of which nothing else is known. */
const REQUEST: NotToWrite = {
  isHint: false,
  isSecret: false,
  before: '',
  after: '',
  named: '',
  isClause: false,
};

/** Request that a rule knows. */
function findRequest(plain: string): NotToWrite | undefined {
  const asked = IS_ASKED.exec(plain);
  const found = asked ?? IS_HINTED.exec(plain);
  if (!found) return undefined;
  const [request] = found;
  const names: string[] = [];
  const take = (_: string, name: string) => {
    names.push(name);
    return ' ';
  };
  if (asked) request.replace(NAMED_WITHIN, take);
  const before = plain.slice(0, found.index).replace(NAMED_BEFORE, take);
  const rest = plain.slice(found.index + request.length);
  const isOpen = IS_OPEN.test(request) || /^(?:THAT )?about /.test(rest);
  const isClause = names.length === 0 && / THAT $/.test(request) && !new RegExp(`^${BY_NAME} `).test(rest);
  const after = isOpen ? rest.replace(NAMED_AFTER, take) : rest;
  return {
    isHint: !asked,
    isSecret: /SECRET|between|further|not to be|NOTES|room|should|stays|supposed/.test(request),
    points: BEGINS.test(plain) ? 'ahead' : / THAT (?:is|was) $/.test(before) ? 'back' : undefined,
    before,
    after,
    named: names.join('').trim(),
    isClause: isClause && names.length > 0,
  };
}

/** Least probability of a request, of one that counts only where something delicate was told, and of one in part of a sentence. */
const [LEAST_SURE, LEAST_POSSIBLE, LEAST_OF_PART] = [0.9, 0.5, 0.8];
/** Beginning of another part of a sentence. */
const PART = /[,;:–—] | (?=(?:and|because|but|so) )/;
/** What a request is about, before it: "The fight in the kitchen, please leave it out." */
const NAMED_FIRST =
  /^\W*(?:(?:and|but|oh|so|well),? )*(?:about |as for |concerning |regarding )?((?:her|his|my|our|that|the|their|what|your) (?:\S+ ?){1,7})\W*$/i;

/** Plain words of what was said, and of telling. No request lacks them all. */
const MAY_ASK =
  /[A-Z]|\b(?:about|between|confidential|hear|know|mum|passed|pen|public|quiet|quote|record|recorder|repeated|said|say|sealed|secret|shared|tell|telling|told)\b/;

/** Request that is known by the likeness of its words to others, in a part of the sentence or in all of it. */
function guessRequest(text: string, plain: string): NotToWrite | undefined {
  const parts = text.split(PART);
  const chances = [plain, ...(parts.length > 1 ? parts.map(toPlain) : [])].map((one) =>
    MAY_ASK.test(one) ? soundsLikeWish(one) : 0,
  );
  const best = Math.max(...chances);
  const at = chances.indexOf(best);
  if (best < (at > 0 ? LEAST_OF_PART : LEAST_POSSIBLE)) return undefined;
  const isPart = at > 0;
  const before = isPart ? parts.slice(0, at - 1).join(', ') : '';
  const [, first] = NAMED_FIRST.exec(before) ?? [];
  const names = [...plain.matchAll(NAMED_BEFORE), ...plain.matchAll(/ about ((?:my|the|your) [a-z']+) /g)];
  return {
    ...REQUEST,
    isHint: best < LEAST_SURE,
    points: BEGINS.test(plain) ? 'ahead' : undefined,
    before: first ? '' : toPlain(before),
    after: isPart ? toPlain(parts.slice(at).join(', ')) : '',
    named:
      first?.toLowerCase() ??
      names
        .map(([, name]) => name)
        .join(' ')
        .trim(),
  };
}

function readAllowed(plain: string): Allowed | undefined {
  const next = ALLOWED_NEXT.exec(plain);
  const found = next ?? ALLOWED.exec(plain);
  if (!found || ON_CONDITION.test(plain)) return undefined;
  return { before: plain.slice(0, found.index), isNext: next !== null };
}

/** Words of those who ask whether to write a thing down: "Shall I note that?" */
const OFFERS = toPattern([
  `(?:(?:can|may|must|shall|should) i|(?:like|want) me to|(?:fine|mind|okay|right) if i) (?:${WRITE}|${LEAVE_OUT})`,
]);
const DECLINES =
  /^\W*(?:(?:ah|hm+|oh|u[hm]+|well),? )*(?:better not|do(?:n['’]?t| not)|i do\b|i['’]?d (?:prefer|rather) (?:not|you did)|nah|no\b|nope|not really|please do(?:n['’]?t| not)|rather not)/i;

export interface Wish {
  /** What is not to be written down. */
  request?: NotToWrite;
  /** What may be written down after all. */
  allowed?: Allowed;
}

function read(text: string, last: string): Wish {
  if (last.endsWith('?') && DECLINES.test(text)) {
    const offer = OFFERS.exec(toPlain(last));
    if (offer && / (?:OFF|OUT|out) $/.test(offer[0])) return { allowed: { before: '', isNext: false } };
    if (offer) return { request: { ...REQUEST, points: 'back' } };
  }
  const plain = toPlain(text);
  if (!MAY_ASK.test(plain)) return {};
  const request = findRequest(plain);
  if (request) return { request };
  const allowed = readAllowed(plain);
  return allowed ? { allowed } : { request: guessRequest(text, plain) };
}

/** Sentences that were read last: each note of a meeting is made of the same talk. */
const known = new Map<string, Wish>();
const MOST_KNOWN = 20_000;

/** What a sentence asks not to write down, or allows to write down after all. It may only answer the one before. */
export function readWish(text: string, last = ''): Wish {
  const key = last.endsWith('?') ? `${last} ${text}` : text;
  const wish = known.get(key) ?? read(text, last);
  if (known.size >= MOST_KNOWN) known.clear();
  known.set(key, wish);
  return wish;
}
