/*
 * Pairs the wording by which a prompt names something to leave out with the subjects or words by
 * which the same thing shows up in speech. Shared string fragments are built into one expression
 * per theme, and the table of topics ties each theme to its names. Its entry for personal matters
 * joins the themes' sources into one expression. A name counts as a topic if an entry of the table
 * fits it or if the sorting code finds a subject in it. None of the expressions has the g flag, so
 * testing one again and again carries no position over from the last call.
 */
import { type Label, namedSubjects } from '../sorting/subjects.ts';

/** What people have left out by name, and how it is known in what was said. */
interface Topic {
  /** Words that name it in a prompt. */
  names: RegExp;
  /**
   * Labels of sorted subjects that belong to the topic. An entry may have these, `said`, or both,
   * as pay does; the one for names has neither and relies on `isNames`.
   */
  subjects?: Label[];
  /** Words of those who speak of it. */
  said?: RegExp;
  /** Whether it is the names of people and companies, which are hidden wherever they stand. */
  isNames?: boolean;
}

/** Somebody's own, as in "my bad knee". */
const OWN =
  '(?:my|our|his|her|their|your)(?: (?:bad|big|elder|eldest|ex|first|late|left|little|lower|mental|old|older|oldest|own|physical|poor|right|second|small|three|two|upper|young|younger|youngest))*';
/**
 * Matches nothing by itself in the lists below, as "back" and "head" are everyday words: it needs
 * an owner, an injury or a complaint beside it. "My left knee" is "my left" from OWN, then "knee".
 */
const BODY =
  '(?:ankles?|arms?|back|blood|body|cancer|chest|condition|ears?|elbow|eyes?|eyesight|feet|foot|head|health|hearing|heart|hips?|illness|injury|joints|kidneys?|knees?|legs?|lungs?|neck|nerves|operation|shoulders?|skin|spine|stomach|surgery|wrists?)';
/**
 * Only used after OWN, so "my children" counts and "teaches children" doesn't. The few words that
 * tell enough alone, such as "wife", are repeated in FAMILY.
 */
const KIN =
  '(?:baby|boyfriend|boys?|brother|child|children|dad|daughters?|divorce|family|father|fianc[ée]e?|folks|girlfriend|girls?|granddad|grandchildren|grandma|grandmother|husband|in-laws|kids?|little ones?|marriage|mom|mother|mum|nan|nephew|niece|parents|pregnancy|sister|sons?|toddler|twins|wedding|wife)';
/**
 * The inner group makes both word boundaries hold for each alternative, not just for the first and
 * the last. Patterns come as strings, so their backslashes are doubled, and without the u flag
 * they can't use classes such as \p{L}.
 */
const words = (...patterns: string[]) => new RegExp(`\\b(?:${patterns.join('|')})\\b`, 'i');

/**
 * The lookbehind keeps "pulled my leg" out. Words with other meanings, such as "stroke" or
 * "operation", need a person before them, with room for one word between: "he was very ill" fits,
 * "a stroke of luck" doesn't. The last pattern has those that count wherever they stand.
 */
const HEALTH = words(
  `(?<!\\bpull(?:ed|ing)? )${OWN} (?:${BODY}|diagnosis|disability|doctor|medication|pills|therap(?:ist|y)|treatment)`,
  "(?:i|he|she|they)(?:['’](?:m|s|re|ve)| am| is| are| was| were| had| have| has| got)(?: \\w+)? (?:an? (?:accident|burn-?out|diagnosis|disability|heart attack|operation|stroke|slipped disc)|asthma|cancer|deaf|diabetes|diabetic|dyslexi[ac]|epilep\\w+|ill|injured|in (?:a clinic|hospital)|in rehab|off sick|on medication|operated on|poorly|sick|unwell)",
  `(?:bad|broken|injured|sore) ${BODY}|${BODY} (?:injury|operation|pain|problems?|surgery|trouble)|see(?:ing|s)? a (?:doctor|psych\\w+|therapist)`,
  'adhd|anxiety|arthritis|asthma|autis(?:m|tic)|burn(?:ed|t)?[ -]?out|chemo\\w*|chronic|covid|depress(?:ed|ion)|diabet(?:es|ic)|diagnosed|disabilit(?:y|ies)|disabled|dyslexi[ac]|epilep(?:sy|tic)|hernia|hearing aids?|ill health|illness(?:es)?|long covid|medical (?:condition|leave|reasons?)|mental health|migraines?|multiple sclerosis|pacemaker|panic attacks?|pregnan(?:cy|t)|rehab|sick (?:days?|leave|note)|signed off|slipped disc|surgery on|tumou?r|wheelchair',
);
/**
 * Words for children mostly need an owner, a count or an article: "have two children", "the kids".
 * "Single" needs a person or a parent beside it.
 */
const FAMILY = words(
  `${OWN} ${KIN}`,
  "child ?care|divorced?|engaged|expecting|fianc[ée]e?|have (?:a|one|two|three|four) (?:kids?|children|sons?|daughters?|boys?|girls?)|husband|(?:i['’]m|i am|he['’]s|she['’]s) (?:a (?:dad|father|mom|mother|mum)|single)|maternity|parental leave|paternity|pregnan(?:cy|t)|school run|separated|single (?:dad|father|mom|mother|mum|parent)|widow(?:ed|er)?|wife|(?:the|two|three|four) (?:baby|kids|little ones|twins)",
);
/**
 * Kept apart from FAMILY because fewer names lead to it: leaving out "marriage" covers both lists,
 * leaving out "kids" only FAMILY.
 */
const MARRIED = words('married');
const AGE = words(
  // "Ada Byron, 44, controller"
  '(?<=^\\w+(?: \\w+)?, )[2-7]\\d(?=,|$)|^[2-7]\\d$',
  "date of birth|birthday|born in|(?:my|his|her|their|your) age|(?:at|for) (?:my|his|her) age|(?:i['’]m|i am|s?he(?:['’]s| is)|turn(?:ed|ing)?|aged?) (?:(?:almost|nearly|only|just|over|about) )?(?:\\d\\d|twenty|thirty|forty|fifty|sixty|seventy)(?:[ -](?:one|two|three|four|five|six|seven|eight|nine))?(?! ?(?:%|percent|thousand|hundred|k\\b|hours|people|minutes|miles|days|weeks|months|euros?|pounds?|dollars?|grand|an hour|a day|a month|a year))|retire(?:ment|s)?|retiring|too old|too young|years? (?:old|young)|year-old",
);
/**
 * Religion, politics, unions and sexuality share one list, so naming one of them covers the others
 * too. "Party" and "union" count only within longer phrases such as "union member".
 */
const BELIEFS = words(
  'atheis(?:m|t)|baptis\\w+|bible|buddhis[mt]|catholic|christian(?:ity)?|church|conservatives?|faith|gay|god|hindu(?:ism)?|islam|jew(?:ish)?|labour party|lesbian|mosque|muslim|orthodox|party member|politic(?:al|s)|pray(?:er|ers|ing|s)?|protestant|ramadan|relig\\w+|sabbath|sikh|synagogue|temple|trade union|trans(?:gender)?|union member|vot(?:e|ed|es|ing)',
);
/**
 * "Born in" is in AGE as well, since a year or a place may follow it.
 */
const ORIGIN = words(
  'accent|asylum|born (?:and raised )?in|citizen(?:ship)?|came (?:here|over)|come from|ethnic\\w*|from (?:a )?\\w+ originally|grew up|immigra\\w+|moved here|nationality|native country|originally from|passport|refugee|roots',
);
/**
 * "Holiday" needs "in" or "to" after it, so that days of leave don't count as a pastime.
 */
const HOBBIES = words(
  'at (?:the )?weekends?|choir|cycling|dog|fishing|football|free time|garden(?:ing)?|golf|guitar|gym|hik(?:e|ing)|hobb(?:y|ies)|holidays? (?:in|to)|(?:in|outside) my (?:spare )?time|marathon|on (?:the )?weekends|outside (?:of )?work|spare time|swimming|tennis|yoga',
);
/**
 * The lookbehind leaves out "over the phone" and "on my mobile", which tell how people talked,
 * while "her private number" counts.
 */
const CONTACT = words(
  '(?<!\\b(?:on|over) )(?:my|his|her|their|your|the) (?:(?:private|personal|home|mobile|work|new|postal) )*(?:address|e-?mail|linkedin|mobile|number|phone)|e-?mail me at|gmail|hotmail|outlook\\.com|post ?code|reach me (?:on|at)|zip code',
);

/**
 * Serves to read names in prompts, not speech. The topic below anchors it at both ends, so
 * "current salary expectations" fits and "payroll" doesn't.
 */
const PAY = '(?:compensation|earnings|income|money|package|pay|payments?|remuneration|salar(?:y|ies)|wages?)';

/**
 * Entries overlap on purpose of their patterns: "pregnancy" fits both health and family, so a
 * lookup that stops at the first hit would lose words. Names that are common words, such as
 * "feedback", are anchored and must be the whole name. The entry for "personal" passes over
 * "private equity" and the like; it joins sources, which carry no flags, so "i" is given again,
 * and a new list has to be added there by hand to be covered.
 */
export const TOPICS: Topic[] = [
  {
    names:
      /\b(?:sur)?names?\b|\b(?:anonymous|identif\w+)\b|^(?:current |former |past |previous )*(?:companies|company|employers?|firms)$|^(?:where|who) (?:he|she|they|the candidate) (?:is|are|works?)(?: for)?$/i,
    isNames: true,
  },
  {
    names: new RegExp(
      `^(?:(?:current|desired|expected|financial|present) )*(?:${PAY}|financials|finances|figures on pay|(?:(?:daily|day|hourly) )?rates?)(?: (?:and benefits|details|discussion|expectations?|figures?|history|information|level|range|requirements?|talk))?$|^(?:what|how much) (?:he|she|they|we|somebody|anybody|the \\w+) (?:currently )?(?:earn|get paid|make|pay|wants? to (?:be paid|earn|make)|would (?:earn|like to earn)|(?:is|are) paid)`,
      'i',
    ),
    subjects: ['Salary'],
    said: /\b(?:bonus|earn(?:ed|ing|s)?|income|pension|pay (?:cut|rise)|pay ?slip|salar(?:y|ies)|wages?)\b|\p{Sc}/iu,
  },
  { names: /^bonus(?:es)?$/i, said: /\bbonus/i },
  { names: /^(?:any )?(?:explanations?|feedback|reasons?)$/i, said: /\b(?:feedback|reasons?)\b/i },
  {
    names:
      /\b(?:diagnos[ei]s|disabilit(?:y|ies)|health|illness(?:es)?|injur(?:y|ies)|medical|pregnanc(?:y|ies)|sick(?:ness)?)\b/i,
    said: HEALTH,
  },
  {
    names:
      /\b(?:child(?:ren|care)?|divorce|famil(?:y|ies)|husband|kids|marital|marriage|parents|partner|pregnanc(?:y|ies)|wife)\b/i,
    said: FAMILY,
  },
  { names: /\b(?:divorce|famil(?:y|ies)|husband|marital|marriage|partner|wife)\b/i, said: MARRIED },
  { names: /^(?:ages?|birthdays?|date of birth|how old .*|(?:their )?year of birth)$/i, said: AGE },
  {
    names: /\b(?:beliefs?|faith|politics|political|religio(?:n|us)|sexual(?:ity)?|orientation|union)\b/i,
    said: BELIEFS,
  },
  {
    names:
      /\b(?:citizenship|country of (?:birth|origin)|ethnic(?:ity)?|immigration|nationalit(?:y|ies)|origins?|race)\b/i,
    said: ORIGIN,
  },
  {
    names: /\b(?:free time|hobb(?:y|ies)|holidays?|leisure|spare time|weekends?)\b/i,
    said: HOBBIES,
  },
  {
    names: /\b(?:addresses|address|contact (?:data|details|information)|e-?mails?|phone(?: numbers?)?)\b/i,
    said: CONTACT,
  },
  {
    names: /^(?:availability|notice(?: periods?)?|start(?:ing)?(?: dates?)?)$/i,
    subjects: ['Notice period', 'Availability'],
  },
  {
    names: /\b(?:personal|private)\b(?! (?:clients?|customers?|equity|sector))/i,
    said: new RegExp(
      [HEALTH, FAMILY, MARRIED, AGE, BELIEFS, ORIGIN, HOBBIES, CONTACT].map(({ source }) => source).join('|'),
      'i',
    ),
  },
  {
    names: /^(?:chat(?:ter)?|chit[ -]?chat|greetings?|jokes?|small ?talk|the weather)$/i,
    subjects: ['Small talk'],
  },
];

/** Whether a name stands for something of which people speak in all kinds of talks. */
export const isTopic = (name: string): boolean =>
  TOPICS.some(({ names }) => names.test(name)) || namedSubjects(name).size > 0;

/** What no text of quotes has of its own, such as opinions, so that leaving it out takes nothing. */
export const NEVER_WRITTEN =
  /\b(?:abbreviations?|add(?:ing)?|attachments?|assum\w+|buzz ?words?|clich[ée]s?|closed|comments?|commentary|duplicates?|embellish\w*|emojis?|exaggerat\w+|fillers?|flattery|formalities|frills|fuss|flowery|fluff|greetings?|guess\w*|hallucinat\w+|headings?|illegal|interpret\w*|intro(?:duction)?s?|invent\w*|irrelevant|jargon|judg\w+|leading|made[ -]up|markdown|opinions?|paraphras\w+|phrases|pleasantries|politeness|praise|preamble|repetitions?|repeat\w*|signature|speculat\w+|titles?|trick|trivial\w*|unimportant|unnecessary|unrelated|waffle)\b|^["“]/i;
