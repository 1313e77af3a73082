import type { Mention } from './mentions.ts';

// People correct themselves, and each other. What holds is the last that was settled: "Three months. Actually, it's six weeks."
// is six weeks. It takes the place of what it corrects, so that all words around that tell what it is.

/** Words that may stand anywhere in a correction. */
const FILLERS =
  "about|ah|and|around|at|but|by|er+m?|for|from|i think|in|it['’]?s|it['’]d be|it (?:is|should be|was|would be)|just|let me (?:check|see|think)|now|oh|okay|on|only|or|right|roughly|so|that(?:['’]s| is| should be| was)|the|then|u[hm]+|well|yeah|yes|you know";
/** Words that correct what was said where nothing else stands before the right one. */
const CORRECTS =
  "(?:i )?tell a lie|i (?:meant|was wrong)|i['’]m (?:lying|wrong)|my (?:bad|mistake)|(?:forget|ignore|scratch|strike) (?:it|that)|correction|i got that wrong|that['’]s (?:not (?:right|true)|rubbish|wrong)|what am i saying|actually|apologies|call it|excuse me|hang on|hold on|i mean|i should (?:have said|say)|in fact|(?:keep|leave) it at|make (?:it|that)|more like|no|nope|pardon|rather|really|sorry|wait";

const ONLY_FILLERS = new RegExp(`^(?:(?:${FILLERS})\\b|[\\s.,;:!?…–—-]+)*$`, 'i');
const ONLY_CORRECTION = new RegExp(`^(?:(?:${CORRECTS}|${FILLERS})\\b|[\\s.,;:!?…–—-]+)*$`, 'i');
const HAS_CORRECTION = new RegExp(`\\b(?:${CORRECTS})\\b`, 'i');
const CORRECTS_BEHIND =
  /^(?:,? (?:actually|i (?:mean|should say)|my mistake|rather|sorry)|(?:['’]s| is| would be) (?:better|closer|more (?:like it|realistic)))\b(?=[.,;!]|$)/i;
/** Words that take something back without a better one. */
const LEAVES_OPEN =
  /\b(?:(?:forget|ignore|scratch|strike) (?:it|that|what i said)|that['’]s (?:not (?:right|true)|wrong)|i['’](?:d|ll) (?:have|need) to (?:check|look))\b/i;
/** What may be as true: "Seventy. Or is it seventy five?" */
const IS_UNSURE = /^[\s.,;…–—-]*or (?:is|was) (?:it|that)\b[^.?!]*$/i;
/** "Not Monday", "I can't do May" */
const DENIED =
  /\b(?:(?:not|isn['’]t|wasn['’]t)|(?:can['’]?t|cannot|can not|couldn['’]t|never|won['’]t) (?:do|go to|make|manage|pay|start)) (?:for |in |on |the )*$/i;

/** Furthest place at which something is still corrected, in sentences and in characters. */
const [FURTHEST, LONGEST] = [4, 160];

const nameOf = ({ pay, time }: Mention) =>
  pay ? `${pay.from} ${pay.to} ${pay.period}` : (time!.duration ?? time!.text).toLowerCase();
const isSame = (one: Mention, other: Mention) => {
  const [first, second] = [nameOf(one), nameOf(other)];
  return one.pay ? first === second : first.endsWith(second) || second.endsWith(first);
};

/** What a mention does to the one before it. */
function findEffect(sentences: string[], before: Mention, next: Mention) {
  const [first, last] = [sentences[before.place]!, sentences[next.place]!];
  const isSameSentence = before.place === next.place;
  const near = last.slice(isSameSentence ? before.end : 0, next.start);
  const words = isSameSentence
    ? near
    : [first.slice(before.end), ...sentences.slice(before.place + 1, next.place), near].join(' ');
  if (words.length > LONGEST) return undefined;
  if (DENIED.test(words)) return 'denied';
  if (isSame(before, next)) return undefined;
  if (IS_UNSURE.test(words) && last.endsWith('?')) return 'both open';
  const isCorrected =
    (ONLY_CORRECTION.test(words) && HAS_CORRECTION.test(words)) ||
    (ONLY_FILLERS.test(words) && CORRECTS_BEHIND.test(last.slice(next.end)));
  // What is asked was said by somebody else.
  if (first.endsWith('?') && !isSameSentence)
    return isCorrected || ONLY_FILLERS.test(words) ? 'answers' : undefined;
  return isCorrected ? 'corrects' : undefined;
}

/** Whether something is taken back, and nothing said instead. */
function isTakenBack(sentences: string[], { place, end }: Mention, next?: Mention): boolean {
  const last = Math.min(next?.place ?? Number.POSITIVE_INFINITY, place + 2);
  const words = [sentences[place]!.slice(end), ...sentences.slice(place + 1, last)];
  return words.some((text) => LEAVES_OPEN.test(text.slice(0, LONGEST)));
}

/** Mentions of one kind that hold. */
function settle(sentences: string[], mentions: Mention[]): Mention[] {
  const held: Mention[] = [];
  /** The last one, as it stands in the talk, and whether it was denied since. */
  let said: Mention | undefined;
  let isDenied = false;
  const drop = () => {
    held.pop();
    [said, isDenied] = [undefined, false];
  };
  for (const [index, next] of mentions.entries()) {
    const before = held.at(-1);
    const isNear = said && next.place - said.place <= FURTHEST;
    const effect = before && isNear ? findEffect(sentences, said!, next) : undefined;
    if (effect === 'denied') {
      isDenied = isSame(before!, next);
      continue;
    }
    if (effect === 'both open') {
      drop();
      continue;
    }
    if (effect === 'corrects') {
      const { pay, time, isSure, place } = next;
      held[held.length - 1] = { ...before!, pay, time, isSure, correctedAt: place };
    } else {
      if (effect === 'answers' || isDenied) held.pop();
      held.push(next);
    }
    [said, isDenied] = [next, false];
    if (isTakenBack(sentences, next, mentions[index + 1])) drop();
  }
  return isDenied ? held.slice(0, -1) : held;
}

/** Amounts and times of a talk without those that somebody has taken back, corrected or denied. */
export function settleMentions(sentences: string[], mentions: Mention[]): Mention[] {
  const kinds = Map.groupBy(mentions, (mention) =>
    mention.pay ? 'pay' : mention.time!.duration ? 'duration' : 'date',
  );
  return [...kinds.values()]
    .flatMap((own) => settle(sentences, own))
    .sort((a, b) => a.place - b.place || a.start - b.start);
}
