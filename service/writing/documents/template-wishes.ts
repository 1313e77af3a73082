import { NUMBER_WORD } from '../amounts/numbers.ts';

/** What a prompt for a template says beside what is to be in it. */
interface Wishes {
  /** The prompt without it. */
  rest: string;
  /** What alone is to be in it, in this order. */
  only: string[];
  /** Whether a rejection is to give no reason. */
  isWithoutReason: boolean;
  /** Whether it says something else of the kind, which isn't understood. */
  isUnread: boolean;
}

const NUMBER = `(?:\\d{1,3}|${NUMBER_WORD})`;
/** Wishes that every template fulfils, and the lengths that are read elsewhere. */
const FULFILLED =
  / or not\b|[,;]? ?\bwithout (?:any )?(?:scrolling|typos|waffle)\b|[,;]? ?\b(?:at most |max(?:imum)?(?: of)? |no(?:t)? (?:longer|more) than )?(?:an?|one) page\b(?: (?:at most|long|max(?:imum)?))?/gi;

const NO = "(?:do not|don['’]?t|never|no|not|nothing|without)";
const REASON = new RegExp(
  `[,;]?(?: and| but)?(?: please)? \\b${NO} (?:\\w+ ){0,4}?(?:explanations?|feedback|reasons?|why)\\b(?:,? (?:because|or|since|so|then)\\b[^.,;]*)?`,
  'gi',
);

/** Topics that stand alone: "only skills and salary", "with exactly these headings: …". */
const ONLY =
  /[,;:]? ?\b(?:(?<!\bnot )(?:just|nothing but|only) (?:the |their )?(?:headings? |parts? |sections? )?(?:for |on |with )?|(?:with )?(?:exactly |only )?(?:these|the following|\w+) (?:headings|parts|sections)\s*[:–-] ?)(?<list>[^.;!?\n]{2,200})/i;
/** "Experience, languages. Nothing else" */
const ALONE = /\s*:\s+([^.:;!?\n]{2,200})[.,;]\s*(?:and )?(?:nothing (?:else|more)|that['’]s (?:all|it))\b/i;
/** "With skills and salary only" */
const ONLY_BEHIND = / with ([^.:;!?\n]{2,200}?) (?:alone|only)\b/i;
/** List behind a colon: "Notes after interviews: licence, routes, accidents". */
const LIST = /:\s+(?=[^.:;!?\n]{2,60}(?:,|\band\b))/;

const UNREAD = new RegExp(
  `\\b(?:only|exactly|(?:begin|start|end|finish)(?:n?ing)? with|first|last(?! (?:day|interview|month|week|year))|in (?:that|this) order|side by side|max(?:imum)?(?: of)? \\d+(?! \\w)|funny|humou?rous|witty|jokes?|rhyme\\w*|(?:both|several|${NUMBER}) (?:candidates|headings|people|profiles|sections|versions))\\b(?! (?:call|chat|conversation|day|interview|meeting|month|name|round|stage|talk|week))`,
  'i',
);

/** Reads what a prompt for a template says of its form. */
export function readWishes(prompt: string): Wishes {
  const plain = prompt.replace(FULFILLED, '').replace(/,? please\b/gi, '');
  const isWithoutReason = plain.search(REASON) >= 0 && /\breject\w*|\bturn\w* down\b/i.test(plain);
  const given = (isWithoutReason ? plain.replace(REASON, '') : plain)
    .replace(ALONE, ' only $1')
    .replace(ONLY_BEHIND, ' only $1');
  const { list } = ONLY.exec(given)?.groups ?? {};
  const only = list?.split(/\s*(?:,|&|\band\b)\s*/i).filter(Boolean) ?? [];
  const rest = (list ? given.replace(ONLY, '') : given).replace(LIST, ' covering ');
  return { rest, only, isWithoutReason, isUnread: UNREAD.test(rest) };
}
