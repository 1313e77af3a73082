/** What texts and their writers do, with any ending: "don't mention her pay" */
const DEED =
  '(?:add|appear|ask|contain|disclos|discuss|giv|go(?:es|ing)? into|identif|includ|list|mention|nam|quot|refer|reveal|say|shar|show|stat|talk|tell|us(?:e|ing)|writ)\\w*';

const anyOf = (...words: string[]) => new RegExp(words.map((one) => `\\b(?:${one})\\b`).join('|'), 'i');

/** Words that order something to be left out, unless they only tell what is. */
const LEAVES_OUT = anyOf(
  "do not|don['’]?t|never|no(?!-)|nothing|without|w/o",
  `(?:isn['’]t|not(?: to)?(?: be)?) ${DEED}`,
  '(?<!\\b(?:are|be|can|could|did|does|had|has|have|is|must|should|was|were|will|would) )not(?!-| (?:a|only|to)\\b)',
  '(?:avoid|exclud|ignor|omit|redact|remov|skip)\\w*|except|hide|minus|refrain',
  '(?:apart|aside) from|other than|(?:all|anything|everything) but',
  '(?:keep|leav\\w+|left) (?:\\S+ ){0,6}?(?:aside|confidential|off|out|private|secret)',
  'anonym\\w+|blind (?:cv|profile)',
);

/** Words before those of who only tells what is: "what they want to avoid", "can she work without help" */
const TELLS = anyOf('any\\w*|he|how|if|or|reasons?|she|they|what|when|where|whether|which|who|why');

/** Orders even behind such words: "a summary of what she does that doesn't name her boss" */
const ORDERS = anyOf(
  `(?:it|that|which) (?:does(?: not|n['’]t)|never) ${DEED}|without (?:\\w+ ){0,2}(?:${DEED}|names|personal|salary)|no names`,
  "\\w+n['’]t want (?:\\S+ ){1,5}in (?:it|there)",
  `(?:(?:may|must|should)(?: not|n['’]t)|(?:nobody|no one) (?:may|must|should)) (?:\\w+ )?(?:${DEED}|find out|hear|know|learn|read|see)`,
);

/** Orders about style and length, or that quotes keep anyway, and what is to be written where there is nothing. */
const KEPT = new RegExp(
  [
    "\\b(?:avoid|do not|don['’]?t|never|no|not|without)(?: (?:add|any|own|use|write|your))* (?:assum|duplicat|exceed|fluff|forget|guess|invent|jargon|long sentences|make (?:\\w+ )?up|matter|opinion|repeat|repetit|speculat|\\w+ than\\b)\\w*",
    "\\b(?:(?:do not|don['’]?t) (?:add|say|write) anything|write nothing)(?=\\W*(?:$|[.\\n]))",
    '["“][^"“”]*["”]',
  ].join('|'),
  'gi',
);

/** Whether a prompt for a new text orders something to be left out. Words such as "not" may only tell what it is about. */
export const forbids = (prompt: string): boolean =>
  prompt
    .replace(KEPT, ' ')
    .split(/[.,:;!?()\n–]| - |\band\b|(?<!\b(?:all|\w+thing) )\bbut\b/i)
    .some((part) => {
      const place = part.search(LEAVES_OUT);
      return ORDERS.test(part) || (place >= 0 && !TELLS.test(part.slice(0, place)));
    });
