/**
 * Words that tell nothing of anybody, so that a sentence of these alone would do for the next reader, too. Any other word is
 * taken for a fact: one that is missing here costs a sentence, one too many sends somebody what was meant for another.
 */
const GENERAL_WORDS = `
  a ability able aboard about above absolutely accept acceptance access accordingly account acknowledge across act
  ad add addition additional address adjust adjustment advance advert advertise advertisement advice advisable
  advise afraid after again agency agenda ago agree agreement ahead all allow along already also although always am
  amazing amend among an and announce another answer anticipate any anybody anymore anyone anything anytime anywhere
  apologies apologise apologize apology appear applicant application apply appointment appreciate approach
  appropriate are area arise around arrange arrangement arrive as ask aspect assess assessment assist assistance
  assume assure at attach attached attachment attempt attend attendance attendee attention attire availability
  available await away awesome back background bank base based basis be become been before beforehand began begin
  beginning begun behalf believe bell below benefits beside best better between big bit bonus book both bother
  bought brief brilliant bring brought browser building busy but by bye ca calendar call came camera can cancel
  candidacy candidate candidates candidature cannot capacity career careers careful case catch cause certain
  certificate chance change chat chatting check cheers choose chose chosen circumstances clarify clear clearer click
  client close closer coffee colleague come comfortable commence comment comments commitment committee common
  communicate communication company compare competence competition competitive complete comply comprehensive concern
  conclusion condition conditional conduct confidence confident confidential confirm confirmation confusion congrats
  congratulate congratulations connect consent consider consideration consult consultancy consultant contact
  continue continued contract convenience convenient conversation cooperation copy cordially core correct correspond
  correspondence cost could couple course courtesy cover criteria cross curious current cv d data database date day
  deadline deal dear decide decision decline definitely delay delete deliberation delighted delightful demonstrate
  depend describe description deserve desk despite detail detailed determine development did difference different
  difficult directions directly disappoint disappointing discouraged discuss discussion do document does done doubt
  down dress driving drop due duration during duty e each eager earlier earliest early ease easier easily easy
  effect effort either eligible else elsewhere email employ employee employer employment enable enclose encourage
  end endeavor endeavour energy engage enjoy enough enquire enquiry ensure entire entrance equally equity especially
  essential evaluate evaluation even evening event eventually ever every everybody everyone everything exact
  excellent exceptional exchange excited exciting excuse exercise expect expectation expense experience expertise
  explain explanation explore express extend extension extra extremely fab fact fairly faith familiar fantastic far
  fascinating fault favor favorably favour favourable favourably feasible feedback few field file fill final
  finalise finalize find finding fine fingers finish first fit flexibility floor follow for forget form formality
  formally format forthcoming fortunate forward forwards found free from front fruitful full fully further future
  gather gave general gentle genuinely get give given glad gladly go goal gone good goodbye got grateful gratitude
  great greatly greeting group guidance guide had hand handle happy hard has have hear heart heartfelt held hello
  help helpful here hereby herewith hesitate hesitation high highly hire hiring hold honesty honor honour hope hopeful
  hour how however human hurry i id idea ideal identification identify identity if immediate important impressed
  impression impressive improve improvement in include inconvenience inconvenient indeed indicate individual
  individually inform informal information initial initially input inquiry insight instance instead instruction
  integrity intend intention interest interview interviewer into introduce introduction invaluable invitation invite
  involve is issue it item itself job join journey judgement just keen keep kept key kind kindness knew know
  knowledge known language large last late later latest learn least less let letter level licence license like
  limited line link list listen ll location long longer look lot love lovely luck m made mail main make manage
  management manager manner many map match material matter may maybe me mean meant meantime meanwhile meet meeting
  member mention message met microphone might mind mine minute minutes miss misunderstood moment month more most
  motivation move much must mutual my myself name near necessary need needful neither nervous never new next nice no
  nobody none nor normally not note nothing notice notification notify now number numerous objective obliged obtain
  obviously occasion of off offer office official often ok okay on once one online onto open opening opinion
  opportunity option optional or order organisation organization original other otherwise our ourselves out outcome
  outline outstanding over overall overview overwhelming owing own page panel parking part participant participate
  participation particular pass passport patience patient pay people per perfect perform performance perhaps period
  permission permit person personal phase phone photo ping pity place plan pleasant please pleasure point policy
  polite pool portal portfolio position positive possibility possible post postpone potential practical practice
  precise prefer preference preparation prepare present presentation presently previous prior privacy privilege
  problem proceed process professional profile progress prompt promptly pronounce proof proper properly proposal
  prospective protection proud provide punctual punctuality purpose pursue pursuit put qualification qualified
  quality quantity queries query question questionnaire quick quicker quite range rate rather re reach read readily
  ready real realise realize reason reasonable reassure recall recap receipt receipts receive recent recently
  reception recommend recommendation record recruit recruiter recruiting recruitment refer referee reference
  referral reflect refreshments regard regardless register registration regret regrettable regrettably regular
  reimburse relate relevant reliability reliable remain remember remind reminder remove reply report request require
  requirement reschedule rescheduled research reservation reserve resign resource respect respective respond
  response responsibility rest restriction result résumé resume retain return revert review right role room round
  rule rush s sad sadly safe said sake salary same sample satisfactory satisfy save say schedule search sec second
  security see seem select selection send sent separate serious session set settle several shall shame share shift
  short shorter shortlist shortly should shout show shown side sign signature signed similar simple simply since
  sincere site situation skill slot smart smooth so solely solution solve some somebody someone something sometimes
  soon sooner sorry sought sound spare speak special specific specifically speedy spelling spend spent spoke spoken
  stage standard standing start statement stay step still story straight strength strict strictest strong strongly
  style subject submission submit submittal succeed success successful such sufficient suggest suggestion suit
  suitable summarise summarize summary super support sure surprise surprised swift swiftly system t take taken
  talent talented talk task team teamwork technical telephone tell term terrific test text than thank thankful that
  the their them themselves then there thereafter therefore these they thing think third this thorough thoroughly
  those though thought thrilled through throughout ticket till time timely timetable tip to together too took top
  topics touch tough toward training transcript transport travel treat trouble true truly trust try type ultimately
  unable uncertain unclear under understand understood unexpected unfortunate unique unless unlikely unsolicited
  unsuccessful unsure until up upcoming update upload upon urgent us use useful usual usually utmost vacancy valid
  valuable value valued variety various ve venue verify versa very via video view virtual visit volume wait want
  warm was way we weakness website week weekend welcome well went were what whatever when whenever where wherever
  whether which while whilst who whoever whole whom whose why wider will willing wise wish with withdraw within
  without wo wonder wonderful word work working world worry worth worthwhile would write written wrong wrote yes
  yesterday yet you your yours yourself yourselves`;

/** Word with all of its endings: "apply, applies, applying". Some are no words, which does no harm. */
const formsOf = (word: string): string[] => {
  // The word without its last letter, for the endings that replace a final e or y: "advis" from
  // "advise", "appl" from "apply". It is worked out for each word, but used in just those two
  // cases. For the entry "e" it is empty, which yields "ing" and "y".
  const start = word.slice(0, -1);
  // The first row covers plain endings, and "advised" by way of "d". The second doubles the last
  // letter: "plan" gives "planned" and "planning". A final e is dropped for "advising" and
  // "reliably", a final y for "replies" and "replied"; the length test keeps "day" from giving
  // "daies". Comparatives and irregular forms are not made here, so "clearer" and "chose" have
  // entries of their own. Whoever adds a word to the list lets in all these forms with it, so each
  // of them has to be free of facts, too.
  return [
    ...['', 's', 'es', 'd', 'ed', 'ing', 'ly'].map((end) => word + end),
    ...['ed', 'ing'].map((end) => word + word.at(-1) + end),
    ...(word.endsWith('e') ? [`${start}ing`, `${start}y`] : []),
    ...(word.endsWith('y') && word.length > 3 ? [`${start}ies`, `${start}ied`] : []),
  ];
};
const GENERAL = new Set(GENERAL_WORDS.trim().split(/\s+/).flatMap(formsOf));

/** What letters of all kinds say, though the words of each phrase would tell something elsewhere. */
const PHRASES =
  /\bfeel free\b|\byou(?:['’]ve| have) decided to withdraw\b|\bon ?board\b|\bkeep an eye on\b|\bbecause of the (?:\w+ )?number\b|\b(?:five|ten|fifteen) minutes (?:before|earl\w+)|\bfor \w+ (?:months|years)\b/gi;

/** Words that have a capital letter anywhere. */
const CAPITALIZED = /^(?:CV|HR|I|ID|OK|PS)$/;
/** What stands before the first word of a sentence. */
const AT_START = /(?:^|[.!?:] )["“(]?$/;

/** Most characters of a sentence that is looked at. */
export const LONGEST_SENTENCE = 500;

/** Text as its words are looked up: without what square brackets hold, and with a word for each phrase. */
const plainWords = (text: string) =>
  text
    .replace(/\[[^[\]]*\]/g, ' ')
    .replace(/\bcan(?:['’]t|not)\b/g, 'can not')
    .replace(/n['’]t\b/g, ' not')
    .replace(PHRASES, 'go')
    .trim();

// Such words may still tell something: "You were late." So whoever a sentence speaks of may only do what any letter says.

const PLEASANT =
  '(?:\\w+ ){0,3}(?:difficult|easy|good|great|interesting|lovely|nice|no problem|pleasure|wonderful)';
/**
 * Serves two patterns in opposite ways: TELLS skips a clause that starts like this, and BEGINS
 * accepts a sentence that does. A new entry therefore loosens both. The patterns meet text from
 * plainWords, so they spell out "do not" and never "don’t". "You can join us" is let through, but
 * "You can’t come" arrives as "you can not come", which the lookahead behind "can" refuses.
 * Likewise "we have to" is listed and "we have another" is not, so "We have another candidate."
 * counts as telling something. The joined alternatives need a group around them wherever they are
 * used.
 */
const SAYS = [
  "(?:I|we)(?:['’](?:m|re|ll|d)| (?:also |just |really |very much )?(?:acknowledge|am|apologi[sz]e|appreciate|are|can|do|encourage|enjoyed|expect|have (?:the )?pleasure|have to|hope|look|may|must|regret|understand|wanted|will|wish|would|(?:have )?(?:attached|chosen|decided|enclosed|received|reviewed|selected)|thank|w(?:as|ere) (?:delighted|happy|impressed|pleased)))",
  "you(?:['’]ll| will) (?:be (?:able|asked|contacted|informed|meeting|notified|welcome)|apply|consider|find|get|have|hear|join|meet|need|receive)",
  'you (?:do not|(?:can|may|might)(?! not)|(?:are|have|were)(?: not)?(?: been)? (?:able|free|interested|invited|selected|settling|shortlisted|successful|unsuccessful|welcome|well)|understand)',
  `(?:it|this|that)(?: does not|(?:['’]s| is| was| would be| has been) ${PLEASANT})`,
  'the (?:competition|quality|standard)',
  `(?:all|the|this|your) (?:answers|application|call|conversation|decision|feedback|information|interview|meeting|offer)(?: (?:does|is|was|has|will|would))+(?: ${PLEASANT}| be| conditional| last| not| subject| take)`,
  'our (?:\\w+ )?team will',
].join('|');
/** Who does something in a part of a sentence, as far as it isn't what any letter says. */
const TELLS = new RegExp(
  `(?:^|[,;:.–] |\\b(?:and|(?<!soon )as|because|but|hope(?= you)|since|so|that|unfortunately) )(?!(?:${SAYS})\\b)(?:I|it|its|they|this|that|there|we|you|(?<=(?:because|since|that) )your|(?:all|another|my|our|the|your) (?:[\\w-]+ ){1,5}?(?:are|can|could|did|does|had|has|have|is|was|were|will|would|\\w+ed))(?![\\w-])`,
  'i',
);
/** Words with which a sentence may begin. Others are mostly about somebody: "Most were late." */
const BEGINS = new RegExp(
  `^\\W*(?:(?:but|however|sadly|so|unfortunately),? )?(?:${SAYS}|after|any|anything|apologies|are|as|at|attached|because|before|below|best|call|can|cheers|congrat\\w+|could|do|does|due|either|enclosed|everything|feel|following|for|from|go|good|great|have|having|here|hope (?=this|to|you)|how|if|in|is|just|keep|kindly|let|looking|make|many|(?:may|will) (?=(?:I|we|you)\\b)|next steps?|no|on|once|owing|please|reply|shall|should|simply|since|sorry|speak|take|thanks?|though|to|until|welcome|were they|what|when|where|which|who|why|wishing|with|would)\\b`,
  'i',
);
/** What only this reader and this writer know of. */
const KNOWN_TO_BOTH =
  /\b(?:the|your) other\b|\bbetween us\b|\bnot (?:forward|mention|say|tell)|\bso (?:long|open)\b|\byou both\b|\baccept less\b|\bmore (?:\w+ )?than\b|\bnext time\b|\bthe missing\b|\byour (?:back|hand|heart)\b|\b(?:applicant|candidate|else|person|some(?:body|one)),? (?:who|with)\b|\byour (?:current|last|manager|old|previous)\b|\bsalary you\b|\bwithout your (?!consent|permission)/i;
/** Wishes for something in somebody's own life: "Good luck on Sunday!" */
const OWN_WISH = /\b(?:congrat\w+|have an?|hope|luck|sorry|wish\w*)\b.*\[(?:Date|Day|Person)\b/i;

/** Whether words name nobody, no place, time or number, and tell nothing of their reader. Square brackets may hold anything. */
export function tellsNothing(words: string): boolean {
  // Too long a text counts as telling something, which is the careful answer: a sentence may be
  // lost, but none is passed unread. Exactly 500 characters are still looked at, 501 are not. What
  // stands in square brackets counts towards the length, as it has not been taken out yet. This
  // also bounds the work of the patterns and lookups below.
  if (words.length > LONGEST_SENTENCE) return false;
  // "Because of the high number of applications, we can’t give individual feedback." becomes "go
  // of applications, we can not give individual feedback." The order inside plainWords matters:
  // "can’t" is handled before other words in "n’t", or it would end as "ca not", and SAYS would no
  // longer recognize "we can". "Won’t" does end as "wo not", which the list allows for. Phrases go
  // last, so a pronoun within one, as in "you have decided to withdraw", is gone before TELLS
  // looks for it.
  const text = plainWords(words);
  // A listed word with a capital counts as known at the start of a sentence alone. In "We met in
  // May." the month is refused, though "may" is in the list, because "We met in " is no place
  // where a sentence starts. The index belongs to the rewritten text, so the slice has to come
  // from that and not from the words passed in. A name that is also a listed word still gets
  // through at the start: "May called you." passes here and is turned down by BEGINS in isGeneral.
  const isKnown = ({ 0: word, index }: RegExpExecArray) =>
    CAPITALIZED.test(word) ||
    (GENERAL.has(word.toLowerCase()) && (/^\p{Ll}/u.test(word) || AT_START.test(text.slice(0, index))));
  // One failed test is enough for false. OWN_WISH reads the words as they came, since it looks for
  // a bracket that plainWords has removed: "Good luck on [Date]!" is refused, while "It was a
  // pleasure to meet you on [Date]." is not. Digits within brackets do no harm, as the first test
  // reads the rewritten text. A lone "[Salary]" leaves an empty text, and every is true for no
  // words, so the answer is true. The patterns tested here must not get the g flag, or a call
  // would start where the one before it stopped.
  return (
    !/[\d@%\p{Sc}]/u.test(text) &&
    !TELLS.test(text) &&
    !KNOWN_TO_BOTH.test(text) &&
    !OWN_WISH.test(words) &&
    [...text.matchAll(/\p{L}+/gu)].every(isKnown)
  );
}

/** Whether a sentence would be as true in a letter to somebody else. */
export const isGeneral = (sentence: string): boolean =>
  (BEGINS.test(plainWords(sentence)) || /^\[[^[\]]+\]$/.test(sentence)) && tellsNothing(sentence);
