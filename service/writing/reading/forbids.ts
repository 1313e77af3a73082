/** Words with "no" or "not" in them that forbid nothing. */
const HARMLESS = new RegExp(
  [
    'no[- ]shows?|not[- ]for[- ]profit|yes(?: or |/)no|whether or not',
    '(?:no|not) (?:fewer|later|less|longer|more) than',
    "(?:why|if you) (?:do not|don['’]?t)|(?:do not|don['’]?t) (?:forget|hesitate)",
    "if (?:(?:[\\w’']+ ){0,3}(?:are|did|does|had|has|have|is|was|were)(?: (?:no|none|not|nothing)|n['’]t)|no|none|not|nothing)",
  ]
    .map((words) => `\\b(?:${words})\\b`)
    .join('|'),
  'gi',
);

const FORBIDS = new RegExp(
  [
    'no|nor|not|none|nobody|nothing|never|neither|cannot|without|w/o',
    "\\w+n['’]t|(?:do|does|must|should)nt",
    '(?:avoid|exclud|hid|ignor|omit|redact|remov|skip)(?:e|ed|en|ing|p?ing|p?ed|ting|ted)?',
    'except|minus|(?:apart|aside) from|other than|instead of|rather than|(?:all|anything|everything) but',
    '(?:keep|leave|leaving) (?:[^\\s.;!?]+ ){0,6}?(?:aside|off|out|private|secret)',
    'anonym\\w+|confidential|(?:stay|steer) (?:away|clear)|refrain',
  ]
    .map((words) => `\\b(?:${words})\\b`)
    .join('|'),
  'i',
);

/**
 * Whether a prompt for a new text forbids something. It looks for words alone, and rather sees too much: a needless
 * refusal costs a sentence, a text with what somebody wanted to keep out nearly everything.
 */
export const forbids = (prompt: string): boolean => FORBIDS.test(prompt.replace(HARMLESS, ' '));
