/*
 * Builds one regular expression out of short pieces of pattern and a list of phrases sorted by
 * occasion. The pieces are put into the phrases as plain text when the module loads, so they have
 * to stand above the list, and a backslash meant for the pattern is doubled. Each piece keeps its
 * alternatives in a group without a capture; otherwise a bar in it would split the phrase around
 * it. The list is then joined into the pattern that is exported.
 */
import { NUMBER_WORD } from '../amounts/numbers.ts';

/**
 * Takes one word of size or none: "number of" and "huge number of" fit, "very high number of" does
 * not. No space ends it, so the phrases add their own before what is counted.
 */
const NUMBER_OF = '(?:high |huge |large )?(?:number|quantity|volume) of';
/**
 * Plurals alone, so "the quality of the candidate was high", which speaks of one person, is not
 * taken for a phrase.
 */
const APPLICATIONS = '(?:applicants|applications|candidates|replies)';
/**
 * The space belongs to the optional group, so "a difficult decision" fits as well as "a very
 * difficult decision". One such word is allowed: "a really very difficult decision" falls through.
 */
const VERY = '(?:absolutely |extremely |incredibly |particularly |really |so |unusually |very )?';
/**
 * Leaves room for one word, as in "our hiring team". A word with a hyphen does not fit, since \w
 * stops there.
 */
const OUR_TEAM = '(?:our|the) (?:\\w+ )?team';
/**
 * Follows a noun such as "effort". In "effort you put into your application" the last group takes
 * "into your application"; in "time you spent with my mother" it takes nothing, so "with my
 * mother" stays outside the match.
 */
const INVESTED =
  "you(?:['’]ve| have)? (?:invested|placed|put|show|showed|shown|spent|take|taken|took)(?: into? (?:it|this|us|your application|your presentation))?";

/** What letters of all kinds say, though the words of each phrase would tell something elsewhere. */
const PHRASES = [
  // Everywhere
  'mov(?:e|ed|ing) (?:ahead|forward|on)|put a face to|(?:an? )?(?:much )?clear(?:er)? (?:idea|picture)|in person|behind the scenes|short notice|a stranger',
  'on ?board|hiring (?:managers?|team)|human resources|talent acquisition',
  'thanks a million|(?:all|are) set|so far|(?:for|grab|over) (?:a )?coffee|made a (?:big|huge|real) difference|within (?:\\d+|seven|ten|fourteen) (?:working )?days',
  'pop (?:it|them) (?:in the post|over)|(?:dropp?|popp?|stopp?|swing)(?:ed|ing)? (?:by|in)',
  '(?:drop|give|send) (?:me|us) a (?:quick )?(?:bell|buzz|call|line|message|note|ring|shout|text)',
  "there(?: is|['’]s) no need|no need|have no doubt|any doubts?",

  // Decisions
  `because of (?:our|such a|the) ${NUMBER_OF} ${APPLICATIONS}`,
  `(?:a|the) ${NUMBER_OF} (?:${VERY}(?:good|qualified|strong) )?${APPLICATIONS}`,
  `(?:the )?(?:competition|interest|quality|standard)(?: (?:for|in|of) (?:all |our |the |this )?(?:${APPLICATIONS}|position|post|role|vacancy))? (?:has been|is|was) ${VERY}(?:fierce|great|high|stiff|strong|tough)`,
  `a ${VERY}(?:difficult|hard|tough) (?:call|choice|decision)|(?:difficult|hard|tough) (?:calls|choices|decisions)`,
  `(?:the|this) decision (?:has been|is|was) ${VERY}(?:difficult|hard|not easy|tough)|(?:the|this) decision (?:has |was )?not (?:been )?(?:made |taken )?(?:easy|lightly)`,
  '(?:does not|is no|is not a|is not) (?:judge?ment|reflect|reflection) (?:of|on) (?:you or )?your (?:abilities|ability|experience|qualifications|skills)',
  'not (?:be )?(?:deter(?:red)?|discouraged?|put off|stop)(?: by this (?:decision|news)| you from)?',
  `(?:hold|keep|retain|store) your (?:application|cv|data|details|documents|profile|resume)(?: (?:in our (?:database|files|system)|on file))? for (?:up to )?(?:a period of )?(?:an?|another|\\d+|${NUMBER_WORD}) (?:months?|years?)`,
  'in(?:to)? our (?:database|system)|(?:in|to) (?:our|the) talent pool',
  'delet(?:e|ed|ing) (?:(?:all |your )*(?:application|data|details|documents|files?)|them)|(?:be|are) deleted',
  '(?:data protection|privacy) (?:act|laws?|policy|regulations?|rules)',
  '(?:enclos|return)(?:e|ed|ing)? your (?:application )?documents',
  '(?:keep|keeping) an eye (?:on|out)|new (?:jobs|openings|positions|roles|vacancies) coming up|careers (?:page|site|website)',
  'job (?:hunt|search)|(?:put|throw)(?:t?ing)? your (?:hat|name) in(?:to)? the ring',

  // Interviews and first days
  '(?:first|second|third|next|last|final) (?:interview|round|stage)(?: of (?:our |the )?(?:interviews|process|selection))?',
  '(?:online|phone|telephone|video) (?:calls?|chats?|conferences?|conversations?|interviews?|meetings?)',
  '(?:move|postpone|reschedule) (?:our|the|your) (?:appointment|call|conversation|interview|meeting)',
  `your (?:application|documents|profile) (?:has |have )?(?:caught our (?:attention|eye|interest)|(?:left|made) a ${VERY}(?:good|great|positive|strong) impression(?: on us)?)`,
  `${OUR_TEAM} (?:really )?(?:enjoyed|liked|loved) (?:reading )?your (?:application|cv|profile|resume)`,
  `(?:our|the) (?:\\w+ )?(?:committee|panel|team) has (?:now )?(?:completed|finished|reviewed)`,
  'you have made it (?:through )?(?:in)?to the next (?:round|stage)',
  'access needs|special requirements|dress up|front desk|assessment cent(?:er|re)|group exercise|dietary (?:needs|requirements|restrictions)|chair of the (?:committee|panel)|in any browser|of your (?:own )?choice',
  '(?:transport|travel(?:ling)?) (?:costs?|expenses)|(?:keep|send us) your (?:receipts|tickets)',
  '(?:members|people|somebody|someone) (?:from|of) (?:our|the) (?:hiring |management )?team',
  '(?:a few|five|fifteen|ten) minutes (?:before|earlier|early)',

  // Thanks and references
  `(?:effort|energy|interest|patience|time|trust|work)(?: and (?:effort|energy|interest|patience|time|trust|work))? (?:that |which )?${INVESTED}`,
  "(?:candidates?|kind of person|people|person|profile|somebody|someone) (?:that |who |whom )?you(?:['’]re| are) looking for",
  "(?:that )?you(?:['’]re| are| will be|['’]ll be) joining (?:our team|the team|us)",
  'reference (?:that |which )?you (?:gave|provided|wrote)(?: us)?|thanks for your (?:business|custom)|permit ourselves|good luck (?:in|with) your (?:research|search)',
  'your name (?:has been |was )?(?:given|passed) to (?:me|us)|act as a referee',
  "you(?:['’]ve| have)? decided to withdraw(?: your application)?",
  `${OUR_TEAM} will (?:be (?:glad|happy|in touch|pleased)|contact|get in touch|help)`,
  '(?:is|are) (?:conditional (?:on|upon)|subject to)|you have the right to|(?:copies of (?:the|your)|signed) contract|(?:get|receive|send(?: out| you)?) (?:the|your) contract',
  'your (?:application|documents|letter) (?:has |have )?(?:arrived|reached us)(?: safely)?(?=[.,;!?]|$| and )',
];
/**
 * The group makes both word boundaries hold for each phrase, not just for the first and the last.
 * The leftmost match wins, then the order of the list, not the longest phrase. With the g flag,
 * test and exec would keep their position in this shared object between calls; replace starts from
 * the beginning.
 */
export const GENERAL_PHRASES = new RegExp(`\\b(?:${PHRASES.join('|')})\\b`, 'gi');
