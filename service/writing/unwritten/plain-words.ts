// How people ask not to write a thing down, promise it, and allow it after all: "Please don't write that about the till."
//
// There are endless ways of saying it, so a sentence is told in plain words first. Those in capitals stand for many others:
// "could you please not jot down the bit about my ex" becomes "could you not WRITE DOWN THAT about my ex".

type Rules = [RegExp, string][];

const inOrder = (rules: Rules) => (text: string) =>
  rules.reduce((words, [pattern, plain]) => words.replace(pattern, plain), text);

/** Short forms, with or without their signs, and words as recognisers mishear them. */
const SHORT_FORMS: Rules = [
  [/[’‘]/g, "'"],
  [/[^\p{L}\p{N}'?]+/gu, ' '],
  [/\bwon'?t\b/g, 'will not'],
  [/\bcan(?:'?t|not)\b/g, 'can not'],
  [/\b(are|could|did|do|does|had|has|have|is|must|need|should|was|were|would)n'?t\b/g, '$1 not'],
  [/\bain'?t\b/g, 'is not'],
  [/\bi'?m\b/g, 'i am'],
  [/'re\b/g, ' are'],
  [/'ve\b/g, ' have'],
  [/'ll\b/g, ' will'],
  [/'d\b/g, ' would'],
  [/\b(he|it|mum|secret|she|that|there|this|what|who)'?s\b/g, '$1 is'],
  [/\blet'?s\b/g, 'let us'],
  [/\bgonna\b/g, 'going to'],
  [/\b(not|to) (?:ride|right|rite)(?= (?:about|any|anything|down|it|that|this)\b)/g, '$1 write'],
  [/ (of|off) (?:the|a) (?:record\w*|wreck\w*)(?= )/g, ' $1 the record'],
  [/^( (?:and|but|so|well|okay))? of the record\b/, '$1 off the record'],
  [/\b(is|was|go|all|strictly) of the record\b/g, '$1 off the record'],
  [/\b(for|from|in|into|of) (the|your) nodes\b/g, '$1 $2 notes'],
  // "Nothing to report" names no text.
  [/ to (?:document|file|form|profile|report|summary)(?= )/g, ' to tell'],
];

export const BETWEEN_US = 'between (?:ourselves|us|you and (?:i|me)|the two of us)';
const BIT =
  '(?:bits?|business|comment|detail|episode|incident|matter|one|part|piece|point|remark|sentence|story|stuff|things?)';
const TOLD = '(?:i|we|you) (?:have )?(?:just )?(?:mentioned|said|told (?:me|you))';
const ALL_OF = '(?:any|entire|first|last|little|other|previous|second|whole)';
const NOTES =
  '(?:database|documents?|feedback|files?|forms?|notebook|notepad|notes?|paperwork|profile|protocol|records?|reference|reports?|summary|system|transcript|write ?up)';

const PLAIN_WORDS: Rules = [
  // What others needn't know, said without a word on writing.
  [/(?<! (?:anything|even|never|want|wanted)) off the record(?= )/g, ' SECRET'],
  [
    new RegExp(
      ` (?:(?:just|only|purely|strictly) ${BETWEEN_US}(?! and)|${BETWEEN_US} and (?:the|these)(?: \\w+)? (?:gatepost|walls)|(?:between|within) (?:the|these) four walls)(?= )`,
      'g',
    ),
    ' SECRET',
  ],
  [/ (?:just |only )?for your (?:ears|eyes)(?: only| alone)?(?= )/g, ' SECRET'],
  [
    / (?:in (?:(?:absolute|complete|full|strict|strictest|the strictest|total) )?confidence|(?:strictly|totally|completely) confidential(?:ly)?)(?= )/g,
    ' SECRET',
  ],
  [/ you (?:did not|have not|never) heard? (?:it|that|this) from me(?= )/g, ' SECRET'],
  [
    / (?:forget|ignore|pretend) (?:that )?i (?:did not |ever |have |just |never |only )*(?:mention|say|said|tell|told)(?:ed)?(?= )/g,
    ' SECRET',
  ],
  [
    / (?:actually|also|basically|certainly|definitely|ever|gladly|happily|honestly|just|kindly|maybe|obviously|of course|only|perhaps|please|possibly|probably|quite|really|simply|still|then|though|erm?|u[hm]+)(?= )/g,
    '',
  ],
  [/ do not mention it(?= )(?! (?:anywhere|in|please|to) )/g, ''],
  [/ (?:make|take) (?:a )?notes? of(?= )/g, ' WRITE'],
  [/ (i|not|please|to|we|you) (?:minute|note|record)(?= )/g, ' $1 WRITE'],
  // Texts that are written after a talk, and a place in them.
  [/ (?:the|your) minutes(?= )/g, ' NOTES'],
  [
    new RegExp(
      `(?: (?:a|any|her|his|my|our|that|the|their|this|those|your))?(?: (?:final|interview|little|meeting|official|whole|written))* ${NOTES}(?= )`,
      'g',
    ),
    ' NOTES',
  ],
  [
    / (?:what(?:ever)?|anything|the \w+) (?:that )?you (?:are )?(?:send(?:ing)?|writ(?:e|ing))(?: (?:down|them|to \w+(?: \w+)?))?(?= )/g,
    ' NOTES',
  ],
  [/ (?:(?:in|into|on|onto|to) (?:NOTES|there)|in it)(?= )/g, ' THERE'],
  [/ (?:on paper|in (?:print|writing)|anywhere)(?= )/g, ' PAPER'],
  [/ down(?= )/g, ' DOWN'],
  [/ in(?= (?:$|\?|and|as|because|but|if|okay|right|so|will|would|yeah))/g, ' DOWN'],
  [/ (?:DOWN|PAPER)(?= (?:DOWN|PAPER|THERE))/g, ''],
  [/ (?:off|from|out of) (?:NOTES|there)(?= )/g, ' OFF'],
  [/ (?:off|from|out of) (?:all this|it|that|this)(?= )/g, ' OUT'],
  [/ out(?= (?:again )?(?:$|\?|and|as|because|but|if|okay|OFF|OUT|right|so|will|would|yeah))/g, ' OUT'],
  // What was said, by its name or without one.
  [/ (?:no word|none|not a word|nothing)(?= )/g, ' NOTHING'],
  [
    new RegExp(
      ` (?:her|his|my|our|that|the|their|this|those|your)(?: ${ALL_OF})* (?!(?:${ALL_OF}|${BIT}) )([a-z']+(?: (?!${BIT} )[a-z']+)?) (?:bits?|business|episode|incident|matter|part|question|story|stuff|things?)(?= )`,
      'g',
    ),
    ' THAT about $1',
  ],
  [
    new RegExp(
      ` (?:(?:a word|all|any|some) (?:about|of) )?(?:(?:my|that|the|these|this|those|your)(?: ${ALL_OF})* ${BIT}|anything|everything|it|that|these|this|those|what ${TOLD})(?: (?:that )?${TOLD})?(?= )`,
      'g',
    ),
    ' THAT',
  ],
  [/ THAT(?: just now| again| at all| right now)/g, ' THAT'],
  // Writing, and leaving out.
  [/ (?:jot|log|scribble|type|write)(?= )(?! (?:\w+ )?off )/g, ' WRITE'],
  [/ (?:jotting|logging|minuting|noting|recording|scribbling|typing|writing)(?= )/g, ' WRITING'],
  [/ (?:documented|jotted|logged|minuted|noted|recorded|typed|written)(?= )/g, ' WRITTEN'],
  [/ (?:add|include)(?= )/g, ' ADD'],
  [/ mention(?= (?:THAT|[a-z]+) (?:[a-z]+ ){0,6}?THERE)/g, ' ADD'],
  [/ (?:adding|including)(?= )/g, ' ADDING'],
  [/ (?:enter|put|stick|pop)(?= )/g, ' PUT'],
  [/ putting(?= )/g, ' PUTTING'],
  [/ (?:keep|leave)(?= )/g, ' KEEP'],
  [/ (?:keeping|leaving)(?= )/g, ' KEEPING'],
  [/ (?:crossed|dropped|kept|left|taken)(?= )/g, ' KEPT'],
  [/ (?:cut|drop|strike|take)(?= )/g, ' TAKE'],
  [/ (?:delete|erase|redact|remove|scrap|scrub)(?= )/g, ' DELETE'],
];

const spellOut = inOrder(SHORT_FORMS);
const sumUp = inOrder(PLAIN_WORDS);

/** A sentence in plain words. */
export const toPlain = (text: string) => sumUp(spellOut(` ${text.toLowerCase().replace(/\?/g, ' ? ')} `));
