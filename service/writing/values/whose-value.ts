import type { Mention } from '../amounts/mentions.ts';
import type { Spoken } from '../reading/talk-sentences.ts';

// What others earn, and what a recruiter proposes, stands in a talk in the same words as what a guest tells of themselves.

/** Where a sentence goes on to something else. */
const PARTS = /[.,;:!?…]\s| (?:and|but|so|because|though|although|whereas|while) /;

/** People and firms of whom a candidate tells, at the beginning of what is told of them. */
const OTHERS =
  /^\W*(?:(?:and|but|even|oh|so|well),? )*(?:(?:a|an|another|(?:most|one|some) of (?:my|our|the)|my|our|the other|the) )(?:\w+ ){0,2}?(?:boyfriend|brother|buddy|colleagues?|cousin|coworkers?|dad|daughter|father|flatmate|friends?|girlfriend|husband|lads?|mates?|missus|mother|mum|neighbou?r|partner|sister|son|wife)\b(?!.*\b(?:I|me|mine)\b)/i;
/** Another offer that somebody has. */
const OFFERED =
  /\b(?:another|other|rival) (?:offer|place|firm|company|agency|recruiter)\b|\bcounter[- ]?offer|\b(?:offered|offering) me\b|\ban offer (?:at|for|from|of|on)\b/i;
/** One candidate of whom a client or the recruiter speaks, without a name: "for her", "we offered him". */
const ONE_CANDIDATE =
  /\b(?:he|she)(?:['’](?:d|s)| (?:asked|could|gets?|is|wants?|wanted|would))\b|\b(?:for|gave|give|offer(?:ed)?|pay|tell|told) (?:her|him)\b/i;
/** Name within a sentence: neither a month, a day, a place nor money. */
const NAMED =
  /(?<=[\p{Ll},] )(?<!\b(?:around|in|near|outside) )(?!(?:April|August|Christmas|December|Easter|February|January|July|June|March|May|November|October|September|(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day)\b)\p{Lu}\p{Ll}+\b(?! (?:crown|dinar|dirham|dollar|euro|franc|kron|peso|pound|rand|rupee|shilling))/u;
/** Name that begins a sentence. */
const NAMED_FIRST =
  /^(?:(?:And|But|So|Well),? )?(?!(?:Everybody|Everyone|He|It|Nobody|Salary|She|Somebody|Someone|That|They|This|We|What|Who|You)\b)\p{Lu}\p{Ll}+(?: (?:asked|asks|can have|could have|earns|expects|gets|wants?|wanted|would (?:get|want))|['’](?:s (?:after|asking|looking|on)|d (?:get|want)))\b/u;
/** Other firms, of which a client tells what they pay. */
const OTHER_FIRMS =
  /\b(?:competitors?|down the road|everybody else|everyone else|next door|other (?:companies|firms|places)|over the road|the last (?:one|guy|person)|predecessor)\b/i;

/** Part of a sentence in which something is mentioned. */
const partOf = (text: string, { start, end }: Mention) =>
  `${text.slice(0, start).split(PARTS).at(-1)}${text.slice(start, end)}${text.slice(end).split(PARTS)[0]}`;

/** Whether an amount or a time is plainly that of somebody else. */
export function isOfAnother(text: string, mention: Mention, isClient: boolean): boolean {
  const part = partOf(text, mention);
  if (isClient)
    return (
      Boolean(mention.pay) && [ONE_CANDIDATE, NAMED, NAMED_FIRST, OTHER_FIRMS].some((one) => one.test(part))
    );
  return OTHERS.test(part) || (Boolean(mention.pay) && OFFERED.test(part));
}

/** Word for somebody who does a job, as far as its form tells. */
const WORKER =
  /\b(?!(?:after|better|bigger|consider|easier|either|ever|former|fresher|higher|however|later|longer|lower|matter|never|newer|number|offer|older|order|other|over|paper|quarter|rather|summer|their|under|winter|yesterday|younger|(?:can|con|cons|consist|cur|differ|diffic|import|inst|re|relev|sign|w)ant|major|minor|four)\b)(\p{Ll}{2,}(?:er|or|ist|ian|ant|man|woman|yst)|apprentice|chef|clerk|cook|executive|head|lead|nurse)s?\b/gu;

/** Whose pay an amount is, as its part of the sentence or the question before it tells. */
function positionOf(sentences: Spoken[], mention: Mention): string | undefined {
  const { text } = sentences[mention.place]!;
  const before = sentences[mention.place - 1]?.text ?? '';
  const words = [partOf(text, mention), before.endsWith('?') ? before : ''];
  return words.flatMap((one) => [...one.toLowerCase().matchAll(WORKER)].at(-1)?.[1] ?? [])[0];
}

/** Whether different values are those of several positions: "The foreman gets fifty, and the clerk thirty." */
export function areForSeveral(
  sentences: Spoken[],
  mentions: Mention[],
  isSame: (one: Mention, other: Mention) => boolean,
): boolean {
  const last = new Map<string, Mention>();
  for (const mention of mentions) {
    const position = positionOf(sentences, mention);
    if (position) last.set(position, mention);
  }
  const [first, ...others] = last.values();
  return others.some((other) => !isSame(first!, other));
}

/** Answers by which somebody agrees to what was asked, and to what was only told. */
const AGREES =
  /^\W*(?:(?:ah|oh|well),? )?(?:absolutely|agreed|aye|brilliant|correct|deal|definitely|done|exactly|excellent|fine|good|grand|great|happy|i (?:can|could)|i['’](?:d|ll) (?:be there|take)|ideal|it (?:is|does)|lovely|no problem|of course|perfect|sounds|spot on|suits|sure|that (?:works|would)|that['’](?:d|s|ll)|works|yeah|yep|yes|yup)\b|\b(?:suits me|works for me|i can (?:do|make)|(?:fine|good|great|perfect) (?:for|with|by) me)\b/i;
const AGREES_TO_QUESTION = /^\W*(?:ok(?:ay)?|right|mhm|i think so|i guess|if (?:need|you))\b/i;
/** Answers that agree to nothing yet, however they begin. */
const OPEN =
  /\b(?:have to|need to|let me) (?:ask|check|get back to you|look|see|talk|think)\b|\b(?:depends|don['’]t know|not sure|too (?:early|soon|late))\b|\?$/i;

/** Words before what somebody reads back: "Okay, so that's six weeks." */
const READS_BACK =
  /^(?:(?:and|good|great|i['’]ll (?:put|say|write)|it['’]s|let['’]s say|lovely|oh|okay|perfect|right|so|that['’]s|then|you(?:['’]re| are) on)\b|[\s,.])*$/i;
/** Words of amounts and times that many have in common. */
const SAYS_LITTLE = /^(?:an?|and|day|days|from|hour|hundred|in|months?|of|on|the|thousand|to|weeks?|years?)$/;
/** Start that somebody names for the one whom they speak with, where speakers aren't told apart. */
const PROPOSES =
  /\?$|\byou['’]d (?:be|start)\b|\b(?:candidate|client|company|contract|job|position|role|start(?: date)?|they|training)(?:['’]d| can| could| would)? (?:be(?:gins?)?|is|likes?|needs?|starts?|wants?)\b/i;

/** Most sentences of a guest that a recruiter reads back at once. */
const MOST_READ_BACK = 3;

/** Whether a recruiter reads back what a guest has just said: they have understood it, unless somebody objects. */
export function isReadBack(sentences: Spoken[], { place, start, end }: Mention): boolean {
  const { text, isTeam } = sentences[place]!;
  const before = sentences.slice(Math.max(0, place - MOST_READ_BACK), place);
  if (!isTeam || before.at(-1)?.isTeam !== false || text.endsWith('?')) return false;
  const said = before.flatMap((one) =>
    one.isTeam ? [] : (one.text.toLowerCase().match(/[\p{L}\d]+/gu) ?? []),
  );
  const isSaid = (
    text
      .slice(start, end)
      .toLowerCase()
      .match(/[\p{L}\d]+/gu) ?? []
  ).some((word) => !SAYS_LITTLE.test(word) && said.includes(word));
  return isSaid && READS_BACK.test(text.slice(0, start));
}

/** Words by which somebody refuses a date, and the sentences in which they do. */
const REFUSES = /\b(?:blimey|gosh|ouch|that['’]s tight|too (?:early|late|soon|tight)|wow)\b/i;
const LONGEST_REFUSAL = 4;
/** Furthest sentence that still replies to a proposal. */
const FURTHEST_REPLY = 12;

/**
 * Whether something holds that was only proposed. What the guest says does; what the recruiter says does once the guest
 * agrees, or where the guest has said the same.
 */
export function isSettled(sentences: Spoken[], mention: Mention, isRepeated: boolean): boolean {
  const place = mention.correctedAt ?? mention.place;
  const { text, isTeam, line, speaker } = sentences[place]!;
  const isProposed = isTeam || (speaker === '' && mention.time && PROPOSES.test(text));
  // "The sixth of April, gosh. Far too early."
  const replies = sentences.slice(place, place + LONGEST_REFUSAL).filter((one) => !one.isTeam);
  if (mention.time && !mention.time.duration && replies.some((one) => REFUSES.test(one.text))) return false;
  if (!isProposed || isRepeated || isReadBack(sentences, mention)) return true;
  const next = sentences.slice(place + 1, place + 1 + FURTHEST_REPLY);
  const at = isTeam ? next.findIndex((other) => other.line !== line && !other.isTeam) : 0;
  const [reply, more] = at < 0 ? [] : next.slice(at);
  if (!reply) return false;
  if (OPEN.test(reply.text) || (more?.line === reply.line && OPEN.test(more.text))) return false;
  return AGREES.test(reply.text) || (text.endsWith('?') && AGREES_TO_QUESTION.test(reply.text));
}
