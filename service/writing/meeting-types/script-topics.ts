import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { isName, subjectsOf } from '../reading/topics.ts';
import { type Label, namedSubjects, subjectAt } from '../sorting/subjects.ts';
import { ANY_SKILLS, LEADERSHIP, OPENING, type Section, SKILLS } from './conversations.ts';

/** What a script is to be about, as a prompt names it. */
interface Topic {
  name: string;
  heading: string;
  subjects: Set<number>;
  /** The one question that the prompt has ready for it. */
  question?: string;
}

/** What else candidates can be asked on a subject. */
const QUESTIONS = new Map(
  (
    [
      [
        'Other talks',
        'Which other talks are you in?',
        'How far are these talks, and by when do you have to decide?',
      ],
      [
        'Salary',
        'Which salary do you expect?',
        'What do you earn today, and what comes on top of it?',
        'Where would you say no?',
      ],
      ['Availability', 'When could you start?', 'How long is your notice period, and could it be shorter?'],
      ['Notice period', 'When could you start?', 'How long is your notice period, and could it be shorter?'],
      [
        'To bear in mind',
        'Are you allowed to work here, and until when?',
        'Which papers can you show for it?',
      ],
      [
        'Working hours',
        'Which days and hours can you work?',
        'How do you feel about shifts, nights and weekends?',
      ],
      [
        'Place of work',
        'How would you get to work, and how long would it take you?',
        'How many days a week do you want to work from home?',
      ],
      [
        'Qualifications',
        'Which certificates and licences do you hold, and until when?',
        'What did you learn there that you use every day?',
      ],
      [
        'Motivation',
        'Why does this position interest you?',
        'What do you want to have reached in three years?',
      ],
      ['Reason for leaving', 'Why are you leaving?', 'What could your employer do to keep you?'],
      ['Strengths', 'What do you do better than others?', 'What do colleagues ask you for help with?'],
      [
        'Weaknesses',
        'What do you find hard in your work?',
        'What have others criticised, and what did you change?',
      ],
      [
        'Career',
        'Why did you leave your last positions?',
        'Which of your jobs taught you the most, and what?',
      ],
      [
        'Team and company',
        'What do you need from a team to work well?',
        'Tell me about a conflict with a colleague. How did it end?',
      ],
      ['Next steps', 'Explain what happens next and by when.', 'How can we reach you best in the next days?'],
      ['Skills', ...ANY_SKILLS],
      ['Small talk', 'How has your week been?'],
    ] satisfies [Label, ...string[]][]
  ).map(([label, ...lines]) => [subjectAt(label as Label), lines] as const),
);
/** Subjects that hold many things, of which a name means one: "Excel", "teamwork". */
const OF_MANY = new Set(
  (['Skills', 'Strengths', 'Weaknesses', 'Career', 'Current job', 'To bear in mind'] as const).map(subjectAt),
);

const [SALARY, SMALL_TALK] = (['Salary', 'Small talk'] as const).map(subjectAt) as [number, number];

/** Names that mean all of such a subject. */
const WHOLE =
  /^(?:(?:(?:hard|key|professional|soft|technical|work) )?(?:background|career|experience|history|skills)|cv|right to work|strengths?|tech stack|tools?|visas?|weakness(?:es)?|work permits?)$/i;

/** Line on a topic that a prompt names, and of which nothing else is known: any question could miss what is meant. */
const NEUTRAL = 'Ask about {topic}.';
/** Questions on what somebody does or knows, and on anything of which a prompt wants a number of them. */
const GENERIC = {
  interview: [
    'What is your experience with {topic}? Ask for an example.',
    'Tell me about a problem with {topic}. What did you do?',
    'What do you find hardest about {topic}, and how do you deal with it?',
    'What would you do differently about {topic} today?',
    'What have you learned about {topic} lately, and from whom?',
  ],
  other: ['What can you tell me about {topic}?', 'What should be different about {topic}?'],
};

const VERBS = 'are|can|could|did|do|does|had|has|have|is|should|was|were|will|would';
/** Questions that a prompt has ready: "can she drive", and "why he left". */
const [DIRECT, INDIRECT] = [
  new RegExp(
    `^(?:(?:how|what|when|where|which|who|why)\\b.*? )?(?:${VERBS}) (?:he|she|they|we|you(?! (?:please )?(?:create|do|draft|give|help|make|prepare|write)))\\b`,
    'i',
  ),
  /^(?!.* (?:ask|I)\b)(?:how|if|what|when|where|whether|which|who|why) \S+ \S/i,
];

/** Parts of most conversations, each with its line. */
const USUAL: [names: RegExp, heading: string, line: string][] = [
  [/^(?:her|his|their) questions$/i, 'Their Questions', 'What do you want to know from us?'],
  [/^(?:greeting|intro\w*|welcome)$/i, 'Welcome', OPENING],
];

/** What nobody may be asked, whatever a prompt says. */
export const PRIVATE =
  /\b(?:ages?|children|disabilit\w+|famil\w+|(?<!mental )health(?! (?:and|care|insurance))|husband|kids|married|nationality|politic\w*|pregnan\w*|relig\w*|wife)\b/i;
/** Words for what somebody earns, and not for what something costs. */
const PAY =
  /\b(?:comp|compensation|ctc|earn\w*|equity|money|ote|package|pay|rates?|remuneration|salar\w+|wages?)\b/i;

/** Topic that some words name; undefined where they aren't understood. */
export function findTopic(name: string): Topic | undefined {
  // "On Friday" tells when.
  if (PRIVATE.test(name) || /^(?:mon|tues|wednes|thurs|fri|satur|sun)day$/i.test(name)) return undefined;
  const question = DIRECT.test(name) ? `Ask: ${name}?` : INDIRECT.test(name) && `Ask ${name}.`;
  if (question) return { name, heading: 'Questions', question, subjects: new Set() };
  const usual = USUAL.find(([names]) => names.test(name));
  if (usual) return { name, heading: usual[1], question: usual[2], subjects: new Set() };
  // "Position cancelled" tells something, and names nothing to ask about.
  return isName(name) && !/(?<!requir)(?<!e)ed$/.test(name)
    ? { name, heading: capitalizeFirstLetter(name), subjects: subjectsOf(name) }
    : undefined;
}

/** Questions on a line of work, which the last words of a job's name tell: a mobile crane operator writes no software. */
export function skillsFor(job: string): string[] {
  const line = job.split(' ').slice(-2).join(' ');
  const lines = SKILLS.find(({ words }) => words.test(line))?.lines ?? ANY_SKILLS;
  return LEADERSHIP.words.test(job) ? [...lines, ...LEADERSHIP.lines] : lines;
}

export const isQuestion = (line: string) => line.includes('?') || line.startsWith('Ask ');

/** What a script has on a topic already. */
function ownLines({ subjects }: Topic, sections: Section[]): string[] {
  // "What does it cost you while they stay open?" asks for no pay.
  const isOn = (text: string) =>
    [...subjectsOf(text)].some(
      (subject) => subjects.has(subject) && (subject !== SALARY || PAY.test(text) || /\boffer/i.test(text)),
    );
  return sections.flatMap(({ heading, lines }) => {
    const isAll = [...namedSubjects(heading.replace(/^The /, ''))].some((subject) => subjects.has(subject));
    return lines.filter((line) => isQuestion(line) && (isAll || isOn(line)));
  });
}

/** Section on a topic: what a script has on it already, and then what else can be asked, up to some lines in all. */
export function sectionOn(
  topic: Topic,
  sections: Section[],
  isInterview: boolean,
  most = Number.POSITIVE_INFINITY,
): Section {
  const { name, heading, subjects, question } = topic;
  if (question) return { heading, lines: [question] };
  const isOneOf = (subject: number) =>
    OF_MANY.has(subject) || (isInterview && subject === SALARY && !PAY.test(name));
  const isOne = subjects.size > 0 && !WHOLE.test(name) && [...subjects].every(isOneOf);
  const isUnknown = subjects.size === 0 && !Number.isFinite(most);
  const anyTopic = isInterview ? GENERIC.interview : GENERIC.other;
  const generic = (isUnknown ? [NEUTRAL] : anyTopic).map((line) => line.replace('{topic}', () => name));
  const own = isOne ? [] : ownLines(topic, sections);
  const isUsual = !isOne && (isInterview || subjects.has(SMALL_TALK));
  const more = isUsual ? [...subjects].flatMap((subject) => QUESTIONS.get(subject) ?? []) : [];
  const known = [...new Set([...own, ...more])];
  // Whoever wants five questions on shifts gets them.
  const lines =
    known.length === 0 || (most > known.length && Number.isFinite(most)) ? [...known, ...generic] : known;
  return { heading, lines: lines.slice(0, Math.max(own.length, most)) };
}
