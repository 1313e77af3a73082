import { PROMISE } from './find-promises.ts';

const REQUEST = '\\b(?:can|could|would) you (?:please )?(?:e-?mail|forward|send|share)\\b';

/** Subject that recruiters talk about. */
export interface Subject {
  label: string;
  /** Words by which titles and prompts name it. */
  named: RegExp;
  /** Questions whose answers are about it. */
  asked?: RegExp;
  /** Statements about it that nobody has to ask for. */
  said: RegExp;
  /** Statements that may be told to others. Without it, all of them may. */
  shared?: RegExp;
  /** Both sides speak of it, and not only the person who is asked. */
  isMutual?: boolean;
}

/** Words of somebody who names a wish, not the present state. */
export const EXPECTED =
  /\b(?:expect|want|would|wish|need|ask|desire|target|hop(?:e|ing)|looking for|at least)/i;

/** Words of somebody who tells what is the case today. */
export const PRESENT = /\b(?:earn|makes?\b|gets?\b|paid|current|today|now\b|is at|am at)/i;

/** Subjects in the order in which a summary names them. */
export const SUBJECTS: Subject[] = [
  {
    label: 'Position',
    named: /\b(?:the position|open position|vacancy)\b/i,
    asked: /\bwhy is (?:the|this) .{0,40}\bopen\b|\bwhat has to be true\b|\bmonths after\b/i,
    said: /\bwe need (?:an?|somebody|someone|one)\b/i,
  },
  {
    label: 'Requirements',
    named: /\b(?:requirements?|must-?haves?|qualifications?)\b/i,
    asked:
      /\b(?:are|is) a must\b|\bnice to have\b|\bmust (?:they|he|she|the \w+) (?:have|bring)\b|\brule (?:somebody|someone|anybody) out\b/i,
    said: /\b(?:are|is) a must\b|\bnice to have\b/i,
  },
  {
    label: 'Experience',
    named:
      /\b(?:(?:work )?experience|background|career|work history|skills?|current (?:role|job|position|work))\b/i,
    asked:
      /\bwhat (?:you do|(?:do|does|did|are) (?:you|your work)\b.{0,40}\b(?:do|doing|like|worked|working))\b|\byour (?:work|job|career|background|experience)\b|\bproud\b|\bwork(?:ed|ing)? (?:on|with)\b|\bwhich (?:\w+ ){0,2}(?:tools|languages|systems|projects)\b|\bpeople do you lead\b|\babout yourself\b/i,
    said: /\bI (?:\w+ )?(?:work|worked|lead|led|manage|managed|built) |\bI(?:['’]ve| have) (?:been|worked|led|built|managed) |\byears of experience\b/i,
  },
  {
    label: 'Motivation',
    named: /\b(?:motivation|reasons?(?: for (?:leaving|(?:a |the )?change))?|why a change)\b/i,
    asked:
      /\bwhy (?:are|would|do|did) (?:you|they) .{0,20}\b(?:look|leav|chang|want|mov)|\b(?:must|should) your next\b|\bturn an offer down\b|\bwhat (?:are you looking for|made you)\b/i,
    said: /\bI (?:want|wanted|would like|would not want|wouldn['’]t want|am looking) |\bI['’](?:d like|m looking) /i,
  },
  {
    label: 'Strengths',
    named: /\b(?:strengths?|achievements?)\b/i,
    asked: /\bstrengths?\b|\b(?:good|best) at\b|\bbetter than others\b/i,
    said: /\b(?:excellent|good|great|strong) (?:at|with) /i,
  },
  {
    label: 'Weaknesses',
    named: /\b(?:weakness\w*|concerns?)\b/i,
    asked: /\bweakness\w*\b|\bneed(?:ed)? help\b|\bimprove\b|\bcriticism\b/i,
    said: /\b(?:struggle[sd]?|weak) (?:at|with) /i,
  },
  {
    label: 'Salary',
    named:
      /\b(?:(?:(?:desired|expected) )?(?:salary|pay|compensation)(?: expectations?)?|expected package|terms)\b/i,
    asked: /\b(?:salary|compensation|pay|earn|package|the range)\b/i,
    said: /\b(?:salary|bonus|compensation)\b|[$€£] ?\d|\bI (?:earn|make) /i,
    // Clients and new employers aren't told what somebody earns today; that is for the person to say.
    shared: new RegExp(`^(?!.*${PRESENT.source}).*${EXPECTED.source}`, 'i'),
  },
  {
    label: 'Notice period',
    named: /\bnotice(?: periods?)?\b/i,
    asked: /\bnotice\b|\bwhen (?:can|could|would) (?:you|they) (?:begin|join|start)\b/i,
    said: /\bnotice(?: period)?\b/i,
  },
  {
    label: 'Availability',
    named: /\b(?:availability|start(?:ing)? dates?)\b/i,
    asked: /\bwhen (?:can|could|would) (?:you|they) (?:begin|join|start)\b/i,
    said: /\b(?:can|could) (?:begin|join|start) (?:at|by|from|in|on|right)\b|\bavailable (?:from|in|on)\b/i,
  },
  {
    label: 'Place of work',
    named: /\b(?:locations?|place of work|remote work|relocation|commute)\b/i,
    asked: /\b(?:location|remote(?:ly)?|office|relocate|commute|on-?site|hybrid|from home)\b/i,
    said: /\bdays? (?:a|per) week\b|\bwork(?:ing)? (?:from home|remotely)\b|\brelocate\b/i,
  },
  {
    label: 'Other talks',
    named: /\bother (?:companies|interviews|offers|processes|talks)\b/i,
    asked: /\b(?:anybody|anyone|anywhere) else\b|\bother (?:companies|interviews|offers|processes|talks)\b/i,
    said: /\bother (?:company|offers?)\b/i,
  },
  {
    label: 'Process',
    named: /\b(?:(?:hiring |interview )?process|interview rounds)\b/i,
    asked:
      /\bhow many (?:interviews|rounds)\b|\bwho interviews\b|\bwhich interviews\b|\bhow (?:fast|quickly|soon) do you decide\b|\byour (?:\w+ )?process\b/i,
    said: /\bwe (?:will )?decide\b/i,
  },
  {
    label: 'Next steps',
    named: /\b(?:next steps?|what happens next|action items?|to-?dos?)\b/i,
    said: new RegExp(`^(?!.*\\bdo (?:it|so|that|this)\\b).*(?:${PROMISE.source}|${REQUEST})`, 'i'),
    isMutual: true,
  },
];
