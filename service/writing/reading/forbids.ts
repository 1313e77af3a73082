/** Words of those who tell what isn't so, but not "which doesn't mention her pay". */
const ISNT =
  "(?:(?:are|ca|could|did|do|does|had|has|have|is|was|were|wo|would)n['’]t|never|not)(?! (?:add|ask|be|contain|disclose|give|identify|include|list|mention|name|put|reveal|show|talk|tell|use|write)\\b)";

/** Words with "no" or "not" in them that forbid nothing. */
const HARMLESS = new RegExp(
  [
    'no[- ](?:gos?|shows?)|not[- ]for[- ]profit|yes,?(?: or |/| )no|if no|(?:if|or) not|not (?:a )?musts?',
    '(?:no|not) (?:fewer|later|less|longer|more) than',
    "(?:why|if you) (?:do not|don['’]?t)|(?:do not|don['’]?t) (?:forget|hesitate)",
    // "If nothing was said"
    "if (?:(?:[\\w’']+ ){0,3}(?:are|did|does|had|has|have|is|was|were)(?: (?:no|none|not|nothing)|n['’]t)|none|nothing)",
    // "What they don't want", "tasks that she hasn't done", but not "she doesn't want it mentioned"
    `(?:how|things|what|when|where|which|whom?|why)(?: [\\w’']+){0,2}? ${ISNT}`,
    `(?:he|she|somebody|someone|they) ${ISNT}(?! (?:like|need|want|wish))`,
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
