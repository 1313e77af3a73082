import { titleIn } from './find-job-title.ts';
import type { Part } from './job-headings.ts';
import { JOB_TITLE } from './job-titles.ts';

/** What people do at work, as job descriptions name it. */
const TASKS = `
  accompany act adapt administer advise align analyse analyze answer approve arrange assemble assess assign
  assist attract audit book bring build buy calculate care carry chair chase check clean clear close coach
  collect colour communicate compile complete compose conduct configure contribute control convert cook
  coordinate cover create cut deal decorate define delegate deliver demonstrate deploy design detect develop
  devise diagnose direct discuss dispatch dispense distribute document draft draw drive edit educate
  encourage enforce engage ensure escort establish estimate evaluate examine execute expand explain
  facilitate feed file fill film fit fix follow forecast formulate fulfil gather generate give greet groom
  grow guide handle harvest help hire host identify implement improve inform inspect install interpret
  interview introduce investigate invoice iron iterate keep launch lead liaise lift listen load lock log
  look maintain make manage map mark market measure meet mentor mix monitor motivate move mow negotiate
  observe obtain open operate optimise optimize orchestrate order organise organize oversee own pack package
  paint pair partner patrol perform photograph pick place plan plant play polish post pour prepare prescribe
  present prevent prioritise prioritize process procure produce program promote propose protect provide
  prune publish purchase put raise recommend reconcile record recruit reduce refer refill refine repair
  report represent request rescue research resolve respond restock restore review run safeguard scan
  schedule scrub search secure select sell send serve service set sew shape ship show solve sort source
  speak store streamline strengthen supervise supply support survey sweep take talk teach tend test tidy
  track train transform translate transport treat troubleshoot tune turn type understand unload update
  upgrade uphold use verify visit walk wash watch weed weigh welcome weld win wipe work wrap write`
  .trim()
  .split(/\s+/)
  .join('|');
const TASK = `(?:${TASKS})`;
const DOES = `(?:${TASK}e?s|carries|identifies|supplies)`;

/** Who does the tasks. */
const ORGANISATION =
  'agency|authority|board|centre|center|charity|client|clinic|college|company|council|department|employer|firm|hospital|hotel|interviews?|ministry|office|programme|salary|school|service|team|trust|university';
const WHO = `(?:you|they|s?he|she or he|he or she|the (?!(?:[^\\s.,;]+ ){0,3}(?:${ORGANISATION})\\b)(?:[^\\s.,;]+ ){0,3}[^\\s.,;]+(?= (?:will|would) ${TASK}\\b)|(?:the|an?|our|this|your) (?:[^\\s.,;]+ ){0,6}?(?:applicants?|candidates?|employee|holder|incumbent|jobholder|postholder|role|person|${JOB_TITLE.source}))`;
/** What stands before the tasks in a sentence: "Reporting to the owner, you will". */
const WILL_DO = new RegExp(
  `^(?:[^.;]{0,100}?,? )?${WHO}(?:['’](?:ll|d)| may| might| will| would)(?: (?:also|mainly|often|then))?(?: be (?:asked to|expected to|responsible for))? (?!(?:also|be|become|benefit|earn|enjoy|feel|find|fit|gain|get|grow|have|hear|join|like|love|need|receive|report to|thrive|want|work (?:for|from|in|on))\\b)`,
  'iu',
);
const INCLUDES =
  /^day.to.day,? (?:it['’]s|that['’]s|this is) |^(?:[^.;:]{0,60} )?(?:duties|job|position|responsibilities|role|tasks|work)(?: will)?(?: also| mainly)? (?:consists? of|includes?|involves?):? /i;
/** Sentence or line that tells a task as it stands. */
const TELLS_TASK = new RegExp(
  `^(?:you (?:also )?${TASK}|to ${TASK}|(?:[^.;]{0,100}, )?${WHO} ${DOES}|(?:under [^,]{0,60}, )?${DOES})\\b`,
  'iu',
);
const DOING =
  '(?!(?:according|accounting|banking|building|ceiling|engineering|evening|following|including|marketing|morning|nursing|spring|string|training)\\b)[a-z]{2,}ing';
/** "Lambing outdoors, shearing, fencing" */
const DOING_SEVERAL = new RegExp(`^${DOING}\\b[^.]*, (?:and )?${DOING}\\b`, 'i');
export const BEGINS_WITH_TASK = new RegExp(`^(?:${TASK}|${DOING})(?: |, )`, 'i');

/** What a requirement begins with, and what it holds. */
const NEEDS =
  /^(?:(?:you|they|applicants|candidates|(?:the )?(?:ideal|right|successful) (?:applicant|candidate|person)s?)(?:['’](?:re|ve|ll)| (?:are|can|do|don['’]t|enjoy|have|hold|know|love|must|need|should|speak|stay|will need))\b|(?:got|has|have|needs?) to be\b|must\b|people (?:that|who|with)\b|(?:somebody|someone) (?:that|who|with)\b|whoever\b.* (?:must|needs?|should)\b|we(?:['’]d| would)? (?:are looking for|like|need|want|['’]re looking for) (?:people|somebody|someone|a person)\b|(?:an? )?(?:advanced|basic|clean|comfortable|confident|current|excellent|fluent|friendly|full(?![ -]time)|good|proven|solid|some|sound|strong|valid) )/i;
const REQUIRED =
  /\b(?:ability to|able to|an? (?:advantage|plus)|background in|certificat\w+|comfortable|degree|desirable|diploma|essential|experienced?|familiar\w*|fluen(?:cy|t)|gcses?|knowledge|licen[cs]es?|phd|preferred|qualifi(?:cation|ed)\w*|required|skills?|track record|willing(?:ness)?|years?['’]? (?:in|of))\b/i;
/** Beginning of sentences that tell what somebody did or thinks. */
const BY_SOMEBODY = /^(?:he|she|unfortunately|we|your)\b/i;
/** What begins that is neither: offers, how to apply, and what holds for everybody. */
const OTHER =
  /^(?:I\b|(?:all|informal) (?:applicants|applications|enquiries|posts|qualified)|if you(?:['’]re| are| would|['’]d) (?:interested|like)\b|appl(?:ications?|y)\b|call\b|closing date|contact\b|deadline|drop\b|email\b|equal\b|for (?:an informal|more)|in return|interested\b|interviews?\b|our client offers|please\b|salary\b|send\b|text\b|the (?:company|council|school|trust|university) is\b|to apply\b|we (?:offer|pay|are an|don['’]t|will not)\b|why\b)|\b(?:equal opportunit|subject to)\b|[$€£]\s?\d|^\d+(?:[.–-]\d+)? (?:days?|hours?|shifts?)\b|\b\d+ (?:days? off|days['’]? holiday)\b/i;

/** Whether a sentence tells what somebody does or will do. */
export const tellsTask = (text: string) => WILL_DO.test(text) || TELLS_TASK.test(text);

/** What a line or sentence tells by its own words. */
export function kindOf(text: string, isItem: boolean): Part | undefined {
  if (OTHER.test(text)) return 'others';
  // "We need a Payroll Clerk with three years' experience"
  if (titleIn(text) && !/\b(?:who|with)\b/.test(text)) return undefined;
  if (tellsTask(text) || INCLUDES.test(text)) return 'tasks';
  const isRequired =
    REQUIRED.test(text) && !BY_SOMEBODY.test(text) && !(isItem && BEGINS_WITH_TASK.test(text));
  if (NEEDS.test(text) || isRequired) return 'requirements';
  return (isItem ? BEGINS_WITH_TASK : DOING_SEVERAL).test(text) ? 'tasks' : undefined;
}

export const wordsIn = (text: string) => text.split(/\s+/).length;

const BETWEEN_TASKS = '(?:,| and|, and| as well as) (?=(?:also )?';
/** Ways to name several tasks in one sentence: what stands before them, and between them. */
const SEVERAL: [lead: RegExp, between: RegExp][] = [
  [new RegExp(`${WILL_DO.source}(?![a-z]+ing\\b)`, 'iu'), new RegExp(`${BETWEEN_TASKS}${TASK} )`, 'gi')],
  [WILL_DO, new RegExp(`${BETWEEN_TASKS}[a-z]{2,}ing )`, 'gi')],
  [INCLUDES, new RegExp(`${BETWEEN_TASKS}[a-z]{2,}ing )`, 'gi')],
  [new RegExp(`^(?:[^.;]{0,100}, )?${WHO} (?=${DOES})`, 'iu'), new RegExp(`${BETWEEN_TASKS}${DOES} )`, 'gi')],
  [new RegExp(`^(?=${DOING} )`, 'i'), new RegExp(`${BETWEEN_TASKS}${DOING}\\b)`, 'gi')],
];

/** Tasks of a sentence: "You'll order the fish, run the pass and train two chefs" names three. */
export function tasksIn(sentence: string): string[] {
  const [lead, between] = SEVERAL.find(([words]) => words.test(sentence)) ?? [];
  if (!lead || !between) return [sentence];
  const tasks: string[] = [];
  let start = lead.exec(sentence)![0].length;
  for (const { 0: sign, index } of sentence.matchAll(between)) {
    const task = sentence.slice(start, Math.max(start, index));
    // "Cut, colour and style hair" is one task, and so is "order linen and stock".
    if (wordsIn(task) < (sign.startsWith(',') ? 2 : 3)) continue;
    tasks.push(task);
    start = index + sign.length;
  }
  return [...tasks, sentence.slice(start)];
}

/** Words before what somebody must have. */
export const MUST_HAVE =
  /^(?:(?:you|applicants|candidates|(?:the )?(?:ideal|right|successful) (?:applicant|candidate|person)s?)(?: (?:must|should|will))*(?: also)? (?:have|hold|need) |we(?:['’]d| would)? (?:are looking for|like|need|want|['’]re looking for) (?:a person|people|somebody|someone) (?:who|with) )/i;
