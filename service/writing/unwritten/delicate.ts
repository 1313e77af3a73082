import { BELIEFS, HEALTH, OWN, words } from '../reading/left-out-topics.ts';

const PREGNANCY = words('(?:a|the|another|my|our) baby|expecting|maternity|paternity|pregnan(?:cy|t)');

/** Words of those who speak of private matters, each kind by itself. */
const PRIVATE = [
  words(
    `${OWN} (?:boys?|child|children|daughters?|girls?|kids?|little ones?|sons?|toddler|twins)`,
    'child ?care|have (?:a|one|two|three|four) (?:kids?|children|sons?|daughters?)|bringing (?:him|her|them) up|single (?:dad|father|mom|mother|mum|parent)',
  ),
  words(`${OWN} (?:divorce|ex|husband|marriage|wife)`, 'divorced?|separated|split up|widow(?:ed|er)?'),
  words(`${OWN} (?:brother|dad|father|mom|mother|mum|parents|sister)`),
  BELIEFS,
];

/** Words of those who speak of what may harm somebody, each kind by itself. */
const HARMFUL = [
  HEALTH,
  PREGNANCY,
  words(
    'arrest(?:ed|s)?|bail|convict(?:ed|ions?)|court case|criminal|custody|deport(?:ed|ation)|fined|in court|jail|lawsuit|police|prison|probation|prosecuted|su(?:ed|ing)|tribunals?|visa|work permit',
  ),
  words(
    'addict(?:ed|ion)?|alcohol(?:ic|ism)?|cocaine|drank|drinking|drinks|drugs?|drunk|gambl(?:ed|er|es|ing)|hung ?over|sober|weed',
  ),
  words(
    'audit|caught|embezzl\\w+|fiddl(?:ed|es|ing)|fraud|missing (?:cash|money)|nicked|pocketed|steal(?:ing|s)?|stole|stolen|(?:was|were) (?:gone|missing)|the till|theft|thief',
  ),
  words(
    'disciplinary|dismiss(?:al|ed)|final warning|fired|got the (?:boot|sack)|let (?:her|him|me|them|us) go|sacked|suspended|thrown out|written (?:up|warning)',
  ),
  words(
    'abus(?:e|ed|ive)|affair|assault(?:ed)?|bull(?:ied|y|ying)|groped|harass(?:ed|ment)|racist|scream(?:ed|ing|s)?|sexist|shout(?:ed|ing|s)?|slapped|slept with|swore|thr(?:ew|ows) (?:a|his|her|the)|touched (?:her|me|him)|yell(?:ed|ing|s)?',
  ),
  words(
    "bailiffs|bankrupt(?:cy)?|behind (?:on|with) the (?:mortgage|rent)|broke|debts?|insolven(?:cy|t)|(?:not|n[’']t) (?:been )?paid|unpaid",
  ),
  words('burst into tears|breakdown|crie[ds]|crying|grief|hate[ds]?|lonely|suicid(?:al|e)|tears'),
];

/** Words of those who speak of what others needn't know, each kind by itself. */
export const DELICATE = [...PRIVATE, ...HARMFUL];

/** Words of those who speak of what others shouldn't hear, though it may be said of many things. */
const RISKY = words(
  'accident|acquir(?:ed|ing)|asleep|awful|blackmail\\w*|brib(?:es?|ed|ing)|cataract|cheat(?:ed|ing|s)?|clos(?:e|ed|ing) (?:down|the)|complain(?:ed|t)|cover(?:ed|ing)? (?:it )?up|died|divorc\\w+|fail(?:ed|s)?|fake[ds]?|falsif\\w+|fight|fought|hit (?:a|another|her|him|me|the)|hospital|hurt|idiot|incompetent|investigat\\w+|laid off|lazy|leak(?:ed|ing)|lied|lost (?:her|his|it|my|the)|lying|medication|merger|miscarriage|mistakes?|nightmare|overdose|pills|redundan\\w+|replac(?:e|ed|ing) (?:her|him|them|the)|resign(?:ed|ing)?|rumou?rs?|secretly|selling (?:the|up)|separated|sleeping (?:together|with)|sold (?:the|up)|stupid|takeover|terrible|threaten(?:ed)?|toxic|useless|warn(?:ed|ing)|wrong',
);

/** Whether a text tells what somebody may well want to keep from others. */
export const mayHarm = (text: string): boolean => [...HARMFUL, RISKY].some((one) => one.test(text));
