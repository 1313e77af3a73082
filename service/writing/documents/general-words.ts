import { GENERAL_PHRASES } from './general-phrases.ts';

/**
 * Words that tell nothing of anybody, so that a sentence of these alone would do for the next reader, too. Any other word is
 * taken for a fact: one that is missing here costs a sentence, one too many sends somebody what was meant for another.
 */
const GENERAL_WORDS = `
  a ability able aboard about above absolutely accept acceptance accordingly acknowledge across add addition
  additional adjust advance advert advertise advertisement advice advisable advise afraid after again agenda
  ago agree ahead all allow along already also although always am amazing amend among an announce another
  answer anticipate any anybody anymore anyone anything anytime anywhere apologies apologise apologize
  apology appear applicant application apply appointment appreciate approach appropriate are area arise
  around arrange arrangement arrive ask aspect assess assessment assist assistance assume assure at attach
  attached attachment attempt attend attendance attention available await aware away awesome back background
  based basis be because become been before beforehand began begin beginning begun behalf believe below
  beside best better between big bit book both bother bought brief brilliant bring brought busy but by bye
  ca calendar call came can cancel candidacy candidate candidates candidature cannot career careers careful
  case catch cause certain chance change chat chatting check cheers choose chose chosen circumstances
  clarify clear clearer click client close closer colleague come comfortable commence comment comments
  common communicate compare competitive complete comply comprehensive concern conclusion conditional
  confidence confident confidential confirm confirmation confusion congrats congratulate congratulations
  connect consider consideration consult contact continue continued convenience convenient conversation
  cooperation copy cordially correct correspond correspondence could couple course courtesy criteria cross
  curious current cv d data date day deadline deal dear decide decision decline definitely delay
  deliberation delighted delightful demonstrate depend describe description deserve despite detail detailed
  determine did different difficult directly disappoint disappointing discuss discussion do document done
  down drop due during e each eager earlier earliest early ease easier easily easy effect effort either
  eligible else elsewhere email employer employment enable enclose encourage end endeavor endeavour energy
  engage enjoy enough enquire enquiry ensure entire equally especially essential
  evaluate evaluation even evening event eventually ever every everybody everyone everything exact excellent
  exceptional exchange excited exciting excuse exercise expect experience expertise explain explanation
  explore express extend extension extra extremely fab fact fairly faith familiar fantastic fascinating
  fault favor favorably favour favourable favourably feasible feedback feel feeling felt few field file fill
  final finalise finalize find finding fine fingers finish first fit follow for forget form formality
  formally forthcoming fortunate forward forwards found free friend from fruitful full fully further future
  gather gave general gentle genuinely get give given glad gladly go goal gone good goodbye got grateful
  gratitude great greatly greeting guidance guide had hand handle happen happy hard has have hear heart
  heartfelt held hello help helpful here hereby herewith hesitate hesitation hi high highly hold honor
  honour hope hopeful how however hurry i idea ideal identify if immediate important impressed impression
  impressive improve in include inconvenience inconvenient indeed indicate individual individually inform
  informal information initial initially input inquiry insight instance instead instruction intend intention
  interest interview interviewer into introduce introduction invaluable invitation invite involve issue it
  item itself job join journey just keen keep kept kind kindness knew know knowledge known last late later
  latest learn least less let letter like limited line link list listen ll long longer look lot love lovely
  luck m made mail main make manner many match material matter may maybe me mean meant meantime meanwhile
  meet meeting members mention message met might mind mine minute miss misunderstood moment more most much
  must mutual my myself name near necessary need needful neither nervous never new next nice no nobody none
  nor normally not note nothing notification notify now number numerous objective obliged obtain obviously
  occasion of off offer official often on once one online onto open opening opinion opportunity option
  optional or order organisation organization original other otherwise our ourselves out outcome outline
  outstanding over overall overview overwhelming owing own page panel part participant participate
  participation particular pass patience patient people per perfect perform perhaps permission person
  personal phase phone ping pity place plan pleasant please pleasure point polite pool portal position
  positive possibility possible post postpone potential practical precise prefer preference preparation
  prepare present presentation presently previous prior privilege problem proceed process professional
  profile progress promise prompt promptly proper properly proposal prospective proud provide purpose pursue
  pursuit put qualification qualified quality queries query question questionnaire quick quicker quite range
  rather re reach read readily ready real realise realize reason reasonable reassure recall receipt receive
  recent recently reception recommend record recruit recruiter recruiting recruitment refer referee
  reference referral refreshments regard regardless register registration regret regrettable regrettably
  regular reimburse relate relevant remain remember remind reminder remove reply report request require
  requirement reschedule rescheduled reservation reserve respect respective respond response rest
  restriction result resume retain return revert review right role round rush résumé s sad sadly safe said
  sake same satisfactory satisfy save say schedule search sec see seem select selection send sent separate
  serious session settle several shall shame share short shorter shortlist shortly should shout show shown
  side sign signature signed similar simple simply since sincere situation skill slot smooth so solely
  solution solve some somebody someone something sometimes soon sooner sorry sought spare speak special
  specific specifically speedy spend spent spoke spoken stage standard standing statement stay step still
  story straight strict strong strongly subject submission submit succeed success successful such sufficient
  suggest suggestion suit suitable summarise summarize summary super support sure surprise surprised swift
  swiftly t take taken talent talented talk team telephone tell terrific than thank thankful that the their
  them themselves then there thereafter therefore these they thing think this thorough thoroughly those
  though thought thrilled through throughout till time timely timetable tip to together told too took top
  touch tough toward treat trouble true truly trust try type ultimately unable uncertain unclear under
  understand understood unexpected unfortunate unique unless unlikely unsolicited unsuccessful unsure until
  up upcoming update upload upon urgent us use useful usual usually utmost vacancy valuable value valued
  variety various ve verify versa very via view virtual visit volume wait want warm was way we website week
  weekend welcome well went were what whatever when whenever where wherever whether which while whilst who
  whoever whole whom whose why wider will willing wise wish with withdraw within without wo wonder wonderful
  word work world worry worth worthwhile would write written wrong wrote yes yesterday yet you your yours
  yourself yourselves`;

/** What a letter may ask for, though it would tell a fact in any other sentence. */
const ASKED_WORDS = `
  absent account address adjustment adjustments attendance attendees attire availability bank base bell benefits
  bonus browser camera capacity certificate commitment communication company competence conduct consent contract
  date development dress driving duration duty employ employee entrance equity expectation flexibility floor
  format honesty hours id identification identity improvement integrity interviewers judgement language level
  licence license location manage manager microphone motivation move notice original parking passport passports
  pay performance period permit photo portfolio practice pronounce proof punctuality rate receipts
  recommendation references rehire relationship reliability reliable resign responsibility room salary sample
  shift spelling start strength style topics training transcript valid venue visa weakness working years`;

const toSet = (words: string) => new Set(words.trim().split(/\s+/));
const [GENERAL, ASKED] = [toSet(GENERAL_WORDS), toSet(ASKED_WORDS)];

/** Ends of words, with what stands in their place in the lists. */
const ENDINGS: [ending: RegExp, base: string][] = [
  [/s$/, ''],
  [/es$/, ''],
  [/ie[sd]$/, 'y'],
  [/d$/, ''],
  [/(?:ed|est|ing|ly)$/, ''],
  [/ing$/, 'e'],
  [/ly$/, 'le'],
  [/(.)\1(?:ed|ing)$/, '$1'],
];

const holds = (words: Set<string>, word: string) =>
  words.has(word) ||
  ENDINGS.some(([ending, base]) => ending.test(word) && words.has(word.replace(ending, base)));

/** Words that ask for something. */
const ASKS =
  /\?["”]?$|^(?:do|kindly|let|make sure)\b|\b(?:please|just tell (?:me|us)|ask you to|need to see|could you|would you|(?:grateful|great|helpful) if you|let (?:me|us) know)\b/i;

const NOW = '(?:also|already|always|currently|just|now|really|still|then)';
const IS = "(?:['’](?:re|s|ve|d)|are|is|was|were|has|have|had)";
/** Words before "you" in what is no statement: "if you have any questions", "are you", "thank you". */
const BEFORE_YOU =
  'after|answer|anything|are|before|can|could|did|do|everything|have|hope|how|if|let|letting|news|once|outcome|questions?|should|soon as|thank|unless|until|were|what|when|whenever|where|whether|which|who|will|would';
/** What people do, in the forms that tell of it. */
const YOU_DO =
  '(?:accept|agre|appli|ask|decid|explain|like|mention|need|offer|plan|prefer|seem|show|suggest|want|work)(?:e?d)?|asks?|did|do(?! not (?:have|need) to\\b)|feel|felt|find|found|gave|knew|know(?! (?:how|where)\\b)|made|met|said|sent|spoke|think|thought|told|took|wrote';
const I_DID =
  'agreed|asked|called|found|gave|given|heard|informed|met|missed|passed|presented|said|saw|seen|sent|spoke|spoken|submitted|talked|thought|told|tried|worked|wrote';
/** What may well be told to anybody: "you can call me", "you will be contacted". */
const YOU_CAN =
  'also|always|apply|ask|be (?:able|asked|contacted|informed|meeting|notified|welcome)|call|cancel|change|choose|contact|email|expect|find|get|hear|like|meet|need|reach|receive|reply|reschedule|return|send|share|sign|tell|use|write';
/** What may follow "you" at the beginning. */
const YOU_MAY =
  'can|could|may|might|must|should|will|would|need|(?:are|have|were)(?: not)?(?: been)? (?:chosen|free|invited|selected|shortlisted|successful|unsuccessful|welcome)|do not (?:have|need) to|have go|know (?:how|where)|go|who';
const PLEASANT =
  '(?:absolutely |really |so |such |very )?(?:a (?:great |real |true )?pleasure|an honour|fascinating|go|good|great|interesting|lovely|nice|wonderful)';

/** Words for things that only this reader and this writer know of, in questions, too. */
const KNOWN_TO_BOTH = new RegExp(
  [
    '\\b(?:the|your) other (?:agency|candidate|company|conversation|interview|job|offer|opportunity|position|process|role|team)s?\\b',
    '\\b(?:about|in|with) (?:my|your) (?:\\w+ )?(?:boss|colleague|friend|manager|team)s?\\b|\\bthis client\\b|\\bwhat happened\\b',
    '\\b(?:after|as|since|when) you (?:already )?(?:asked|explained|know|left|mentioned|said|told|wrote)\\b',
    '\\b(?:hear|know|noted|noticed|saw|see|sure|tell them) that you\\b|\\bwant(?:ed)? to withdraw\\b',
    '\\bdo not (?:mention|say|tell)\\b|\\bbetween us\\b|\\bif (?:he|she|they) (?:ask|offer|say)s?\\b|\\bas a friend\\b',
    '\\bwhat (?:I|they|we|you|the \\w+) (?:did|said|wrote)\\b|\\bthe way (?:I|the|we|you)\\b|\\b(?:last|next) time\\b|\\bhave you back\\b|\\bwelcome back\\b',
    '\\b(?:accept|offer(?:ed)?(?: you)?) (?:less|more)\\b|\\bthe missing\\b|^same\\b|\\bcongratulations on your (?!new\\b)',
    '\\b(?:I|we) know (?:it|that|this) (?:has been|was)\\b|\\bso (?:long|soon)\\b|\\bfor changing your\\b|\\bask your (?:boss|colleague|friend|manager)s?\\b',
  ].join('|'),
  'i',
);

/** Sentences that tell something of this reader or this case, though each of their words may stand in any letter. */
const TELLS = [
  // "You have decided to stay"
  new RegExp(
    `(?<!\\b(?:${BEFORE_YOU})\\s)\\byou(?:\\s${NOW})*\\s?(?:${IS}|${YOU_DO})\\b(?!(?: not)?(?: been)? (?:chosen|free|invited|selected|shortlisted|successful|unsuccessful|welcome)\\b)`,
    'i',
  ),
  // "You arrived late"
  new RegExp(
    `(?:^|[,;:–] )(?:(?:and|but|sadly|so|unfortunately),? )?you (?!(?:${NOW} )*(?:${YOU_MAY})\\b)\\p{L}`,
    'iu',
  ),
  // "You would have a small team"
  new RegExp(
    `(?<!\\b(?:${BEFORE_YOU}|that)\\s)\\byou(?:['’](?:ll|d)| (?:can|could|may|might|will|would)) (?!(?:${YOU_CAN}|not (?:be|get|have|hear|need|receive))\\b)`,
    'i',
  ),
  // "Your notice period is short", "The position has been filled"
  new RegExp(
    `(?:^the|^this|\\bmy|\\bour|\\byour) (?!(?:call|chat|conversation|interview|meeting|next steps?|talk)\\b)(?:(?!(?:if|until|when|you)\\b)[\\p{L}-]+ ){1,5}${IS}\\b(?! (?:not )?(?:been |extremely |incredibly |most |really |so |very )*(?:appreciated|below|considered|helpful|selected|shortlisted|successful|unsuccessful)\\b)`,
    'iu',
  ),
  // "The client liked you", "They want to see you again"
  new RegExp(
    `(?:^|[,;] )(?:(?:and|but|however|so|unfortunately),? )?(?:(?:my|our|the|your) (?:candidate|client|colleague|company|manager|office|organisation|organization|others|panel|team)s?|it|their|they|this one)\\b(?!(?: is| was| would be| has been|['’]s been|['’]ll be) ${PLEASANT}| (?:can|may|might|should|will) (?:last|take)\\b)`,
    'i',
  ),
  /\byour [a-z]+ (?:arrived|came|did|got|lack(?:ed|s)|needs|reached|show(?:ed|s)|went)\b/i,
  /\b(?:he|her|hers|herself|him|himself|his|she)\b/i,
  // "I have spoken to the client", "We have another candidate", "I think you would like it"
  new RegExp(
    `(?<!\\b(?:as|if|once|until|what|when) )\\b(?:I|we)(?:['’]ve| have| had)?(?: ${NOW})* (?:${I_DID})\\b`,
    'i',
  ),
  /\b(?:I|we)(?:['’]ve| have| had) (?:just|(?:an?|another|no) (?!(?:\w+ )?(?:chat|conversation|idea|doubt|pleasure|proposal|question|suggestion)))/i,
  /\b(?:I|we) (?:believe|feel|felt|know|think|thought) (?:that )?(?:they|the|you)\b/i,
  /^as (?:agreed|promised|requested|you)\b|^there(?:['’]s| are| has| is| was| were)\b|\bbecause\b/i,
  // "Your last employer", "a friend of yours", "Nobody else applied"
  /\byour (?:\w+ )?(?:boss|colleagues?|company|employer|family|friends?|manager|situation)\b|\b(?:(?:like|of) yours|between you|at work|at home|(?:being|too) late|(?:I|we) would have|(?:day|time|week) off)\b|^(?:everybody|everyone|most|much|no one|nobody|none|nothing|some of)\b/i,
  /\b(?:feel|get) (?:better|well)\b|\bso (?:candid|frank|honest|open)\b|\b(?:I|we) (?:could|did) not (?!be\b)/i,
  // Names that are words, too
  /^(?:May|Will) (?!I\b|we\b|you\b).*[^?]$|^Hope (?:and|can|has|is|was|will|would)\b/,
];

/** Words that have a capital letter anywhere. */
const CAPITALIZED = /^(?:CV|HR|I|ID|PS)$/;
/** What stands before the first word of a sentence. */
const AT_START = /(?:^|[.!?:] )["“(]?$/;

/** Most characters of a sentence that is looked at. */
export const LONGEST_SENTENCE = 500;

/**
 * Whether a sentence would be as true in a letter to somebody else: it names nobody and no place, time or number, and tells
 * nothing of its reader. Square brackets may hold anything.
 */
export function isGeneral(sentence: string, isAsked = ASKS.test(sentence)): boolean {
  if (sentence.length > LONGEST_SENTENCE) return false;
  const text = sentence
    .replace(/\[[^[\]]*\]/g, ' ')
    .replace(/n['’]t\b/g, ' not')
    .replace(GENERAL_PHRASES, 'go')
    .trim();
  if (/[\d@%\p{Sc}]/u.test(text)) return false;
  const isKnown = ({ 0: word, index }: RegExpExecArray) => {
    if (CAPITALIZED.test(word)) return true;
    const isName = /^\p{Lu}/u.test(word) && !AT_START.test(text.slice(0, index));
    const small = word.toLowerCase();
    return !isName && (holds(GENERAL, small) || (isAsked && holds(ASKED, small)));
  };
  const isQuestion = /\?["”]?$/.test(text);
  const isTold = KNOWN_TO_BOTH.test(text) || (!isQuestion && TELLS.some((told) => told.test(text)));
  return !isTold && [...text.matchAll(/\p{L}+/gu)].every(isKnown);
}
