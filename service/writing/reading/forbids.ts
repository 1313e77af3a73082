/** What people write of, with "without" or "no" behind it: "a profile without", but not "work without". */
const TEXTS =
  '(?:bullets?|drafts?|e?mails?|letters?|lines?|lists?|messages?|notes?|overviews?|paragraphs?|points|posts?|profiles?|recaps?|reports?|scripts?|sentences?|summar(?:y|ies)|templates?|(?:draft|sum|summari[sz]e|write)\\b[^.,:;!?\\n]{1,40})';

/** Deeds of texts and their writers: "don't mention her pay". */
const DEEDS =
  '(?:add|ask|bring up|contain|disclose|discuss|give|identify|include|list|mention|name|note|put|quote|repeat|reveal|say|share|show|state|talk|tell|touch|use|write)s?';

const NEVER = "(?:do not|don['’]?t|never)";

/** Place where an order begins: "what they want to avoid" is none. */
const START = '(?:^|[.,:;!?(\\n–]\\s*|\\b(?:and|but|just|please) )';

/** Orders to leave something out. */
const FORBIDS = new RegExp(
  [
    `${START}(?:avoid|exclude|hide|ignore|omit|redact|remove|skip)\\b|\\b(?:excluding|omitting)\\b`,
    '\\b(?:keep|leave|leaving) (?:[^\\s.,:;!?]+ ){1,6}?(?:aside|off|out|private|secret)\\b|\\bleav(?:e|ing) (?:off|out)\\b',
    `${START}${NEVER} (?!(?:forget|get|have|hesitate|know|like|need|want|worry|you)\\b)\\w`,
    `(?<!\\b(?:he|how|I|if|she|they|what|when|where|why|you) )\\b(?:(?:do|does|must|should)(?: not|n['’]?t)|never) ${DEEDS}\\b`,
    "n['’]t (?:like|want) (?:[^\\s.;!?]+ ){1,5}(?:in (?:it|there)|known|mentioned|noted|shared|written)\\b",
    `\\b${TEXTS} (?:without|with no|w/o)\\b|\\bwithout (?:giving|going into|mention\\w*|naming|quoting|saying|telling|using)\\b`,
    '(?:^|[.,:;(\\n–]\\s*|\\b(?:but|please) )(?:no|not|nothing (?:about|of|on)|without) (?!(?:fewer|idea|later|less|longer|more)\\b)',
    "\\b(?:no|without) (?:[\\w’']+ ){0,2}(?:names|personal|salary|surnames)\\b",
    '\\b(?:except|minus)\\b|\\b(?:all|anything|everything) (?:\\w+ )?(?:apart from|aside from|besides|but|other than)\\b',
    '\\banonym(?:i[sz]e|ous)|\\bblind (?:cv|profile|r[ée]sum[ée])',
  ].join('|'),
  'i',
);

/** Orders that quotes keep anyway or that are about style, and limits of length: "Don't make anything up", "if nothing was said, don't write anything" */
const KEPT = new RegExp(
  [
    `\\b(?:avoid|no|without|${NEVER}(?: use| write)?) (?:any )?(?:abbreviat|assum|duplicat|filler|fluff|guess|hallucinat|invent|jargon|repeat|repetiti|speculat)\\w*`,
    `\\b${NEVER} (?:make (?:\\w+ ){0,2}up|exceed|(?:\\w+ )?(?:longer|more) than)\\b`,
    "\\bif (?:[\\w’']+ )?(?:[\\w’']+ )?(?:not|nothing|\\w+n['’]t)(?: \\w+)? (?:available|clear|covered|discussed|known|mentioned|said|stated)\\b[^.!?;\\n]*",
  ].join('|'),
  'gi',
);

/** Whether a prompt for a new text orders something to be left out. Other words such as "not" only tell what it is about. */
export const forbids = (prompt: string): boolean => FORBIDS.test(prompt.replace(KEPT, ' '));
