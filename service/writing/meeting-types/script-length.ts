import { findNumbers, NUMBER_WORD } from '../amounts/numbers.ts';
import type { Prompt } from '../reading/prompt.ts';

const NUMBER = `(?:\\d{1,3}|(?:${NUMBER_WORD})(?:[ -](?:${NUMBER_WORD}))?)`;
/** Time that the conversation takes: "45 minute interview", "half an hour with", but not "20 minutes away". */
const TIME = new RegExp(
  `\\b(?:half[ -](?:an )?hour|an hour|${NUMBER}[ -]?(?:min(?:ute)?s?|hours?|hrs?|h)\\b)(?=$|[,;:.]| (?:max|with)\\b|(?: [^ ,;:.]+){0,2} (?:briefing|call|chat|check|conversation|debrief|intake|interview|meeting|screen(?:ing)?|script|talk)\\b)`,
  'i',
);
const QUESTIONS = new RegExp(
  `\\b(?!one\\b|1\\b)${NUMBER}(?: \\p{L}+)? questions?\\b(?! (?:about|each|on|per)\\b)`,
  'iu',
);
const AT_MOST = /\b(?:at most|keep|max\w*|more than|up to)\b/i;
const IS_SHORT = /\b(?:brief|quick|short)\b/i;

/** Longest conversation, in minutes, for which there is enough to ask. */
const LONGEST_CALL = 90;
/** Time that a question takes with its answer, and questions of a short script. */
const [MINUTES_PER_QUESTION, FEW_QUESTIONS] = [2.5, 7];

/** How long a conversation is, as its prompt wants it. */
interface Length {
  minutes?: number;
  /** Most questions for which there is time. */
  most: number;
  /** How many questions were asked for, in words that are missing where there are fewer. */
  wanted?: { count: number; words: string };
}

function minutesOf(time: string): number {
  if (/half/i.test(time)) return 30;
  return (findNumbers(time)[0]?.value ?? 1) * (/h(?:ou)?rs?\b|\dh\b/i.test(time) ? 60 : 1);
}

/** Takes out how long a conversation is to be. */
export function takeLength(prompt: Prompt): Length {
  const minutes = minutesOf(TIME.exec(prompt.rest)?.[0] ?? '0');
  const isKnown = minutes > 0 && minutes <= LONGEST_CALL;
  if (isKnown) prompt.take(TIME);
  const isLimit = AT_MOST.test(prompt.rest);
  const words = prompt.take(QUESTIONS)?.[0];
  const count = words ? findNumbers(words)[0]?.value : undefined;
  const usual = IS_SHORT.test(prompt.rest) ? FEW_QUESTIONS : Number.POSITIVE_INFINITY;
  return {
    minutes: isKnown ? minutes : undefined,
    most: count ?? (isKnown ? Math.floor(minutes / MINUTES_PER_QUESTION) : usual),
    wanted: words && count && !isLimit ? { count, words } : undefined,
  };
}
