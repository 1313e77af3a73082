import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { splitSentences } from './html.ts';
import { JOB_TITLE } from './job-titles.ts';
import { readGoodbye, readGreeting } from './letter-frame.ts';
import { type Line, MOST_LINES } from './read-document.ts';

/** What a job description says that an interview can ask about. */
interface Job {
  title: string;
  tasks: string[];
  requirements: string[];
}

type Part = 'tasks' | 'requirements' | 'others';

/** What a part of a job description tells, by its heading. The first that fits counts. */
const PARTS: [part: Part, heading: RegExp][] = [
  ['others', /^not (?:necessary|needed|required)|^(?:what )?you don['’]t need/i],
  [
    'tasks',
    /^(?:\S+ ){0,3}(?:accountabilities|dut(?:ies|y)|functions|responsibilities|result areas|tasks?)\b|^(?:about )?(?:the|this|your) (?:job|mission|position|role|work)$|^(?:job|position|role) (?:description|overview|purpose|summary)$|^(?:general|job|position|role) (?:purpose|summary)|^purpose of|day.to.day|^a day\b|^(?:this is|what['’]s) (?:the|your) job\b|^what (?:the|this) (?:job|position|role|work) (?:includes|involves|is)|^what (?:they|you)(?:['’]ll| will)?(?: be)? (?:do|own)|^(?:in this (?:position|role),? )?you(?:['’]ll| will)(?: be)?\b(?! (?:be perfect|fit|get|have|love|need)\b)|^how you(?! will be\b)/i,
  ],
  [
    'requirements',
    /^(?:\S+ ){0,3}(?:attributes|competenc(?:ies|y)|criteria|must.haves?|qualifications?|requirements?|person spec\w*)\b|^(?:core|essential|key|mandatory|required|soft|technical|your) skills|^skills\b|^(?:desirable|desired|essentials?|(?:good|nice) to have|preferred|required)\b|^we(?:['’]re| are) looking for (?:people|somebody|someone)\b|^(?:this is )?what (?:matters to us|we (?:would|['’]d) (?:like|love)|we['’]d (?:like|love)|we['’]re looking for|we are looking for|we (?:ask|expect|look for|need|want)|(?:they|you)(?:['’]ll| will| should)? (?:bring|have|know|need))|^(?:(?:the )?person|who) (?:we['’]re|we are) looking for|^who (?:should|will|would|you)\b|^(?:about )?you$|^you(?: are| bring| have| might be| need| should|['’]re)\b|^you(?:['’]ll| will) (?:be perfect|fit|have|need)\b|^your (?:background|experience|profile|strengths)|^(?:our|the) ideal|^(?:candidate )?profile$|^(?:education|experience|knowledge)(?:,| and| &|$)/i,
  ],
  [
    'others',
    /^(?:\S+ ){0,2}(?:benefits|compensation|offer|package|perks|remuneration|salary)\b|^(?:about|apply|application|contact|equal|how (?:to|we)|interested|life at|location|next steps|our|we(?!(?: are|['’]re) hiring)|what happens|what['’]s in it|what (?:do )?(?:we|you)(?:['’]ll| will)? (?:get|offer|pay)|who we are|why|working (?:at|for|hours))\b/i,
  ],
];
/** Most words of a heading that isn't marked as one. */
const LONGEST_HEADING = 8;
const partOf = (heading: string): Part | undefined =>
  heading.split(' ').length > LONGEST_HEADING
    ? undefined
    : PARTS.find(([, words]) => words.test(heading.replace(/^(?:(?:and|so),? )?(?:what about )?/i, '')))?.[0];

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
const BEGINS_WITH_TASK = new RegExp(`^(?:${TASK}|${DOING})(?: |, )`, 'i');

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

/** What people get, where no heading says so. */
const BENEFIT =
  /\b(?:allowance|annual leave|bonus|company car|discounts?|free|gym|health insurance|lunch|paid|parental leave|pension|perks?|remote work|share options|stock options|tickets?|time off|vacation|work from home)\b/i;

/** What a line or sentence tells by its own words. */
function kindOf(text: string, isItem: boolean): Part | undefined {
  if (OTHER.test(text)) return 'others';
  // "We need a Payroll Clerk with three years' experience"
  if (titleIn(text) && !/\b(?:who|with)\b/.test(text)) return undefined;
  if (WILL_DO.test(text) || INCLUDES.test(text) || TELLS_TASK.test(text)) return 'tasks';
  const isRequired =
    REQUIRED.test(text) && !BY_SOMEBODY.test(text) && !(isItem && BEGINS_WITH_TASK.test(text));
  if (NEEDS.test(text) || isRequired) return 'requirements';
  return (isItem ? BEGINS_WITH_TASK : DOING_SEVERAL).test(text) ? 'tasks' : undefined;
}

const wordsIn = (text: string) => text.split(/\s+/).length;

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
function tasksIn(sentence: string): string[] {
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
const MUST_HAVE =
  /^(?:(?:you|applicants|candidates|(?:the )?(?:ideal|right|successful) (?:applicant|candidate|person)s?)(?: (?:must|should|will))*(?: also)? (?:have|hold|need) |we(?:['’]d| would)? (?:are looking for|like|need|want|['’]re looking for) (?:a person|people|somebody|someone) (?:who|with) )/i;

/** Longest task or requirement, in characters. */
const LONGEST_LINE = 250;

const tidy = (texts: string[]) =>
  texts
    .map((text) =>
      capitalizeFirstLetter(
        text
          .replace(/^and /i, '')
          .replace(/[.;,]$/, '')
          .trim(),
      ),
    )
    .filter(
      (text, index, all) =>
        /\p{L}{2}/u.test(text) && text.length <= LONGEST_LINE && all.indexOf(text) === index,
    );

/** Text under a heading, in a list or not. */
interface Text {
  text: string;
  isItem: boolean;
}

interface Section {
  heading: string;
  texts: Text[];
  /** Whether it goes on behind a labelled line, and may be over. */
  isRest?: boolean;
}

const LABEL = /^([^:|]{2,60}?)(?::| [–-])\s+(\S.*)$/s;
/** Labels behind which other people's positions stand. */
const OF_OTHERS = /\b(?:accountable|contact|manage[rs]|report\w*|responsible|supervis\w+|team)\b/i;

/** Parts of a text that stands behind a label: sentences, or else what commas part. */
function textsBehind(label: string, words: string): Text[] {
  const sentences = splitSentences(words);
  const isSentence = sentences.length > 1 || WILL_DO.test(words) || TELLS_TASK.test(words);
  const pieces = isSentence ? sentences : words.split(/, (?:and )?|; /);
  const isList = pieces.length > 2 && pieces.every((piece) => wordsIn(piece) <= LONGEST_HEADING);
  return (isList || partOf(label) === undefined ? pieces : sentences).map((text) => ({
    text,
    isItem: isList,
  }));
}

/** Whether a line without any mark of a heading stands above others like one. */
function isLikeHeading({ text, isItem, isApart }: Line, next: Line | undefined): boolean {
  const couldBe =
    !isItem && /^\p{Lu}/u.test(text) && !/[.,;|]/.test(text) && !LABEL.test(text) && !titleIn(text);
  if (!couldBe || wordsIn(text) > LONGEST_HEADING) return false;
  return partOf(text) !== undefined || (isApart === true && next?.isApart === false && !kindOf(text, true));
}

/** Heads of columns that tell more of the first. */
const HEAD = /^(?:%|assess\w*|description|details?|how|share|time|weight\w*)\b/i;

/** Reads the rows of a table, whose first may name what stands in its columns. */
class Table {
  #columns: (Part | undefined)[] = [];

  /** A new section, or what a row adds to the last one. */
  read(cells: string[]): Section | Text[] {
    const parts = cells.map(partOf);
    const isOnJob = parts[0] === 'tasks' || parts[0] === 'requirements';
    const isHead = isOnJob && cells.every((cell, column) => parts[column] || HEAD.test(cell));
    const known = this.#columns.filter(Boolean).length;
    // The head of the first column may be missing, and a row is shorter where one of its cells had several lines.
    const isWider = known > 1 && cells.length === this.#columns.length + 1;
    const isOdd = !isHead && (isWider || (known > 0 && cells.length < this.#columns.length));
    const isNew = !isOdd && this.#columns.length !== cells.length;
    if (isHead || (isOnJob && isNew)) {
      this.#columns = parts;
      return { heading: cells[0]!, texts: [] };
    }
    if (isNew) {
      const [label = '', ...others] = cells;
      return { heading: label, texts: textsBehind(label, others.join(', ')) };
    }
    const told = cells.filter((cell, column) => cell && (isOdd || known === 1 || this.#columns[column]));
    // Of "Reception | Welcome patients", the second tells the task, and of "Two years in payroll | E", the first.
    const tasks = this.#columns.includes('tasks') ? told.filter((cell) => BEGINS_WITH_TASK.test(cell)) : [];
    const behind = known > 1 ? told.slice(1).filter((cell) => /\p{L}{3}/u.test(cell)) : [];
    const [texts = []] = [tasks, behind, told.slice(0, 1)].filter(({ length }) => length > 0);
    return texts.map((text) => ({ text, isItem: true }));
  }
}

function sectionsOf(lines: Line[]): Section[] {
  const sections: Section[] = [{ heading: '', texts: [] }];
  let table = new Table();
  for (const [index, line] of lines.entries()) {
    const { text, isItem, isHeading } = line;
    const cells = text.split(/\s*\|\s*/).filter((cell, column) => cell || column > 0);
    if (cells.length > 1) {
      const row = table.read(cells);
      if ('heading' in row) sections.push(row);
      else sections.at(-1)!.texts.push(...row);
      continue;
    }
    if (isHeading || isLikeHeading(line, lines[index + 1])) {
      sections.push({ heading: text, texts: [] });
      table = new Table();
      continue;
    }
    const { heading } = sections.at(-1)!;
    // Lines without full stops below a heading are a list, whose bullets got lost.
    const isLine = isItem || (heading !== '' && !/[.!?]$/.test(text));
    for (const sentence of isLine && !LABEL.test(text) ? [text] : splitSentences(text)) {
      const [, label = '', words = ''] = (!isItem && LABEL.exec(sentence)) || [];
      if (label && wordsIn(label) <= LONGEST_HEADING && !titleIn(sentence))
        sections.push({ heading: label, texts: textsBehind(label, words) });
      else sections.at(-1)!.texts.push({ text: sentence, isItem: isLine });
    }
    if (sections.at(-1)!.heading !== heading) sections.push({ heading, texts: [], isRest: true });
  }
  return sections;
}

const count = (kinds: (Part | undefined)[], kind: Part) => kinds.filter((one) => one === kind).length;

/** Headings under which some list tasks, and others what they ask for. */
const MEANS_EITHER = /^(?:about you|education|experience|knowledge|skills|you)\b/i;

/** Sorts the texts of a section: by its heading, or else by what most of them tell, or each by its own words. */
function sortSection({ heading, texts, isRest }: Section): [Text, Part | undefined][] {
  const isKnown = partOf(heading) !== undefined;
  const kinds = texts.map(({ text, isItem }) =>
    !isKnown && isItem && BENEFIT.test(text) ? 'others' : kindOf(text, isItem),
  );
  const [tasks, requirements] = [count(kinds, 'tasks'), count(kinds, 'requirements')];
  const isList = texts.some(({ isItem }) => isItem);
  const known = MEANS_EITHER.test(heading) && tasks > 0 && requirements === 0 ? 'tasks' : partOf(heading);
  const isUnclear = tasks === requirements || count(kinds, 'others') > Math.max(tasks, requirements);
  const most =
    heading && isList && !isUnclear ? (tasks > requirements ? 'tasks' : 'requirements') : undefined;
  return texts.map((text, index) => {
    const kind = kinds[index];
    if (known === 'others' || kind === 'others') return [text, 'others'];
    // "You should be able to improvise" may stand below the tasks.
    return [text, text.isItem ? (known ?? most ?? kind) : (kind ?? (isList || isRest ? undefined : known))];
  });
}

/** Line of a mail's head, with its words. */
const MAIL_HEAD = /^(?:from|sent|to|cc|date|subject|betreff|von|an): (.*)$/i;
const FORWARDED = /^(?:(?:re|fwd?|aw|wg|jd|job (?:description|spec)\w*(?: for)?(?: the)?)\b[:\s–-]*)*/i;

/** Document without the words of whoever has sent it, and the subjects of its mails. */
function withoutMail(lines: Line[]): { lines: Line[]; subjects: string[] } {
  const subjects: string[] = [];
  const kept: Line[] = [];
  let isSigned = false;
  for (const line of lines) {
    const [, words] = MAIL_HEAD.exec(line.text) ?? [];
    if (/^(?:subject|betreff)/i.test(line.text) && words) subjects.push(words.replace(FORWARDED, ''));
    // What follows a signature begins with a heading, a list or a sentence.
    isSigned &&= !line.isHeading && !line.isItem && !/[.!?]$/.test(line.text);
    const isGoodbye = readGoodbye(line.text) !== undefined;
    if (words === undefined && !isSigned && !isGoodbye && !readGreeting(line.text)) kept.push(line);
    isSigned ||= isGoodbye;
  }
  return { lines: kept, subjects };
}

const TITLE_LABEL =
  /^(?:(?:job|position|post|role|vacancy)(?: title)?|job description|role profile|title)\s*(?:[:–|]|-(?= ))\s*/i;
/** Line below which a title stands. */
const TITLE_ABOVE =
  /^(?:job|position|role) (?:description|profile|specification)$|^vacancy$|\b(?:(?:position|post|role) of(?: an?)?|looking for an?)$/i;
const NO_NAME = /^(?:contract|fixed|full|part|permanent|temporary)\b|\d/i;
/** What stands before a job's title in a sentence, and behind it. */
const SOUGHT =
  /\b(?:(?:are|['’]re) after|hiring(?! (?:manager|team))|join (?:our team|us)|(?:job|position|role) is|looking for|looking to (?:appoint|hire|recruit)|needs?|recruiting|seek(?:s|ing)?|vacancy for|wanted)\b:?(?: (?:an?|as|for|our(?: next)?|the|your next)\b)* /i;
const NEEDED = /^(.{3,60}?)s? (?:needed|required|wanted)\b/i;
const AFTER_TITLE =
  /(?:[.!?;:]| (?:at|for|in|asap|immediately|near|now|on|starting|to|urgently|who|with)\b).*$/s;
const PRAISE =
  /^(?:(?:dynamic|experienced|friendly|full-time|great|motivated|new|part-time|passionate|qualified|reliable|skilled|talented|versatile)(?:,| and)? )+/i;
/** Genders, hours and terms behind a title. */
const TITLE_ENDS =
  /\s*\((?:(?:[dfhmwx]|all genders)(?:[/|, ]+[dfhmwx])*|[\d –-]+%|(?:band|fixed|full|grade|part|permanent|temporary)\b[^)]*)\)/gi;
const [LONGEST_TITLE, MOST_LINES_BEFORE_TITLE] = [80, 8];

/** Title without what else stands in its line: "Forklift Driver" of "FORKLIFT DRIVER - NIGHTS". */
function cleanTitle(text: string): string {
  const words = text
    .replace(/^(?:position|post) of (?:an? )?/i, '')
    .replace(TITLE_ENDS, '')
    .replace(/[!.]$/, '')
    .trim();
  const parts = words.split(/(?=, | [–|-] )(?![^(]*\))/);
  const last = parts.findLastIndex((part) => JOB_TITLE.test(part));
  const title = parts
    .slice(0, last + 1 || 1)
    .join('')
    .replace(PRAISE, '');
  const isLoud = title === title.toUpperCase();
  return capitalizeFirstLetter(
    isLoud ? title.toLowerCase().replace(/(?<![\p{L}'’])\p{L}/gu, (letter) => letter.toUpperCase()) : title,
  );
}

/** Title that a sentence names, as in "We're looking for a friendly Dental Nurse to join our practice". */
function titleIn(sentence: string): string | undefined {
  const [lead] = SOUGHT.exec(sentence) ?? [];
  const words = lead ? sentence.slice(sentence.indexOf(lead) + lead.length) : NEEDED.exec(sentence)?.[1];
  const title = words?.replace(AFTER_TITLE, '').replace(/^(?:\p{Ll}[\p{L}-]*,? )+(?=\p{Lu})/u, '');
  return title && JOB_TITLE.test(title) && title.length <= LONGEST_TITLE ? title : undefined;
}

/** Title of a job: what is labelled as such, or else the first line or sentence that names a job. */
function findTitle(lines: Line[], subjects: string[]): string {
  const labelled = lines
    .flatMap(({ text }, index) => {
      if (TITLE_LABEL.test(text)) return [text.replace(TITLE_LABEL, '')];
      const next = lines[index + 1];
      const couldBe = next && !next.isItem && !/[:|]|[.?,;]$/.test(next.text) && !partOf(next.text);
      return couldBe && TITLE_ABOVE.test(text) ? [next.text] : [];
    })
    .find(
      (text) =>
        text.length <= LONGEST_TITLE && /^\p{L}/u.test(text) && !NO_NAME.test(text.replace(TITLE_ENDS, '')),
    );
  const isTitle = (text: string) =>
    text.length <= LONGEST_TITLE &&
    JOB_TITLE.test(text) &&
    !/[@|]|[.?,;]$|^(?:about|our|the|this|your)\b/i.test(text) &&
    !partOf(text);
  const first = lines
    .slice(0, MOST_LINES_BEFORE_TITLE)
    .filter(({ text, isItem }) => !isItem && !/^[^:]{1,30}:/.test(text) && !SOUGHT.test(text))
    // "HGV Technician | Nights | Daventry"
    .map(({ text }) => (NEEDED.exec(text)?.[1] ?? text).replace(/ \|.*/, ''));
  // "The gig: Customer Happiness Hero"
  const playful = lines.flatMap(({ text }) => {
    const [, label = '', words = ''] = /^([^:]{2,30}): (.{3,60})$/.exec(text) ?? [];
    return label && !OF_OTHERS.test(label) && !partOf(label) && !SOUGHT.test(words) ? [words] : [];
  });
  const named = () =>
    lines
      .flatMap(({ text }) => splitSentences(text))
      .map(titleIn)
      .find(Boolean);
  return cleanTitle(labelled ?? [...subjects, ...first, ...playful].find(isTitle) ?? named() ?? '');
}

const YEARS = /\b(?:19|20)\d\d ?[–—-] ?(?:(?:19|20)\d\d|current|now|present|today)\b/i;
const OF_CV = /^(?:career|education|employment(?: history)?|(?:professional |work )?experience)$/i;
/** Whether a document tells what somebody has done, and not what is to be done. */
const isAboutSomebody = (lines: Line[]) =>
  lines.some(({ text }) => /^(?:name|notice period|salary expectations?): /i.test(text)) ||
  (lines.some(({ text }) => YEARS.test(text)) && lines.some(({ text }) => OF_CV.test(text)));

/** Reads a job description, whoever wrote it and wherever its tasks stand. What isn't clear is left out. */
export function readJob(document: Line[]): Job {
  if (document.length > MOST_LINES || isAboutSomebody(document))
    return { title: '', tasks: [], requirements: [] };
  const { lines, subjects } = withoutMail(document);
  const title = findTitle(lines, subjects);
  const isTitle = ({ text, isItem }: Line) => !isItem && title !== '' && cleanTitle(text) === title;
  const sorted = sectionsOf(lines.filter((line) => !isTitle(line))).flatMap(sortSection);
  const textsOf = (part: Part) => sorted.filter(([, kind]) => kind === part).map(([text]) => text);
  const tasks = textsOf('tasks').flatMap(({ text, isItem }) => (isItem ? [text] : tasksIn(text)));
  return {
    title,
    // A single word is a small heading that nothing marks.
    tasks: tidy(tasks).filter((text) => wordsIn(text) > 1),
    requirements: tidy(textsOf('requirements').map(({ text }) => text.replace(MUST_HAVE, ''))),
  };
}
