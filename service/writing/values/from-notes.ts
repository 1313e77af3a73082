import type { Mention } from '../amounts/mentions.ts';
import type { Role } from '../amounts/roles.ts';

// Notes that people type are short: "85k now, wants 95k. 4 weeks". What each amount or time means stands beside it or in the
// title above it, so it needs no learning.

/** Words that tell what is meant by an amount or a time in the same part of a line. The first that suits counts. */
const MEANT: [RegExp, Role | 'none'][] = [
  [/\b(?:at most|budget|client|for us|max\w*|offer\w*|up to|we)\b/i, 'none'],
  [/\b(?:bonus|car|commission|equity|shares|stock)\b/i, 'none'],
  [
    /\b(?:accept\w*|aim\w*|ask\w*|at least|desire\w*|expect\w*|hop(?:es|ing)|look\w* for|min(?:imum)?|move|needs?|require\w*|sought|target|wants?|wish\w*|would)\b/i,
    'wanted',
  ],
  [/\b(?:at the moment|current\w*|earn\w*|gets?|makes?|now|on|paid|present\w*|today)\b/i, 'now'],
];
const OF_NOTICE = /\bnotice\b|\bNP\b/i;
const OF_START = /\b(?:available|availability|begins?|free|from|join|start(?:s|ing)?)\b/i;

/** Titles of notes on what somebody is paid, and words in them that say which pay is meant. */
const OF_PAY = /\b(?:compensation|money|pay|package|rate|salary|wage)\b/i;

/** Where a line goes on to something else. */
const ENDS = /[,;.!?](?:\s|$)|\s[/|–-]\s|\b(?:and|but|plus)\b|\+/i;

/** Part of a line in which something is mentioned. */
const partOf = (text: string, { start, end }: Mention) =>
  `${text.slice(0, start).split(ENDS).at(-1)} ${text.slice(end).split(ENDS)[0]}`;

/** What a mention tells, and how sure that is. */
export interface Meant {
  role?: Role;
  chance: number;
}

/** How sure it is that a salary without any word beside it is the one that somebody wants. */
const CHANCE_OF_BARE = 0.98;

function payMeant(part: string, title: string, isClient: boolean): Meant | undefined {
  // Elsewhere, an amount is a budget or a result as well.
  if (!OF_PAY.test(title)) return undefined;
  if (isClient) return /\bfee\b/i.test(part) ? undefined : { role: 'pays', chance: 1 };
  const meant = [part, title].flatMap((words) => MEANT.find(([pattern]) => pattern.test(words))?.[1] ?? []);
  if (!meant[0]) return { role: 'wanted', chance: CHANCE_OF_BARE };
  return { role: meant[0] === 'none' ? undefined : meant[0], chance: 1 };
}

/** Words by which a time is a start or a notice wherever it stands. Elsewhere, "from May" may tell of a project. */
const IS_SURE = /\b(?:available|availability|(?:can|could) (?:begin|join|start)|notice)\b/i;

/** Words beside a time of which only the title tells what it is. Others make it something else: "25 days holiday". */
const TELLS_NO_MORE = /^(?:[\W\d]|\b(?:about|can|could|do|gives?|has|have|needs?|only|to)\b)*$/i;

function timeMeant(part: string, title: string, isDuration: boolean): Role | undefined {
  const isOnTerms = [OF_PAY, OF_NOTICE, OF_START].some((pattern) => pattern.test(title));
  if (!isOnTerms && !IS_SURE.test(part)) return undefined;
  for (const words of TELLS_NO_MORE.test(part) ? [part, title] : [part]) {
    if (isDuration && OF_NOTICE.test(words)) return 'notice';
    if (OF_START.test(words)) return 'start';
  }
  return undefined;
}

/** What an amount or a time in a typed line under a title tells; undefined where the words around it have to. */
export function readTyped(
  mention: Mention,
  text: string,
  title: string,
  isClient: boolean,
): Meant | undefined {
  const part = partOf(text, mention);
  if (mention.pay) return payMeant(part, title, isClient);
  const { duration, runsTo = '' } = mention.time!;
  return { role: timeMeant(part.replace(runsTo, ''), title, Boolean(duration) && !isClient), chance: 1 };
}
