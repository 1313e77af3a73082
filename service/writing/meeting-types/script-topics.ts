import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { ANY_SKILLS, LEADERSHIP, OPENING, type Section, SKILLS } from './conversations.ts';
import { directQuestion } from './direct-question.ts';

/** What a script is to be about, as a prompt names it. */
export interface Topic {
  heading: string;
  /** Heading of the section of any script that is about it. */
  section?: string;
  /** Lines of any script that are about it. */
  of?: RegExp;
  /** The one question that the prompt has ready for it. */
  question?: string;
  /** What else a candidate may be asked on it. */
  lines: string[];
}

const WHOSE =
  "(?:(?:the|an?|any|her|his|their|current|general|last|new|old|own|past|personal|present|previous|(?:the )?candidate['’]?s?['’]?) )*";
const alone = (names: string) => new RegExp(`^${WHOSE}(?:${names})$`, 'i');
const anywhere = (names: string) => new RegExp(`\\b(?:${names})\\b`, 'i');

/** Topics that prompts often name, with the words that do. The first that holds a name counts. */
const TOPICS: (Topic & { names: RegExp })[] = [
  {
    heading: 'Their Questions',
    names: anywhere(
      "(?:applicants?|candidates?|her|his|their)['’]? (?:own )?questions|(?:he|she|they)(?: wants?| would like|['’]d like) to (?:ask|know)|questions (?:from|of) (?:her|him|them|the candidate)",
    ),
    of: /\bwant to (?:ask|know)\b/i,
    lines: ['What do you want to know from us?', 'What else is open before you can decide?'],
  },
  {
    heading: 'Next Steps',
    names: anywhere('next steps?|what happens (?:afterwards|next|then)'),
    of: /\b(?:what happens next|speak again|until the last day|next talk)\b/i,
    lines: ['Explain what happens next and by when.', 'How can we reach you best in the next days?'],
  },
  {
    heading: 'Other Talks',
    names: anywhere(
      '(?:competing|other) (?:applications|interviews|jobs|offers|options|processes|talks)|(?:applied|interviewing|looking) elsewhere',
    ),
    of: /\bother (?:offers|talks)\b/i,
    lines: ['Which other talks are you in?', 'How far are these talks, and by when do you have to decide?'],
  },
  {
    heading: 'Languages',
    names: anywhere('languages?|dutch|english|french|german|italian|portuguese|spanish'),
    lines: [
      'Which languages do you speak, and where do you use them?',
      'Could we go on in the language of this job for some minutes?',
    ],
  },
  {
    heading: 'Verdict',
    names: anywhere('(?:hire|recommend|take|work with) (?:her|him|them)(?: back)?(?: again)?|rehire'),
    of: /\b(?:hire them again|recommend us)\b/i,
    lines: [],
  },
  {
    heading: 'Salary',
    names: anywhere(
      'compensation|earn\\w*|money|package|paid|pay|day rates?|remuneration|salar(?:y|ies)|wages?',
    ),
    of: /\b(?:salary|what else do you offer)\b/i,
    lines: [
      'Which salary do you expect?',
      'What do you earn today, and what comes on top of it?',
      'Where would you say no?',
    ],
  },
  {
    heading: 'Start and Notice',
    names: anywhere(
      'availab\\w+|notice|(?:can|could|would) (?:he |she |they )?(?:begin|start)|start(?:ing)?(?: dates?)?',
    ),
    of: /\b(?:could you start|start date)\b/i,
    lines: ['When could you start?', 'How long is your notice period, and could it be shorter?'],
  },
  {
    heading: 'Right to Work',
    names: anywhere('(?:right|allowed|permission) to work|visas?|work permits?'),
    lines: ['Are you allowed to work here, and until when?', 'Which papers can you show for it?'],
  },
  {
    heading: 'Working Hours',
    names: anywhere(
      '(?:working )?hours|nights?|overtime|part[- ]time|full[- ]time|shifts?(?: patterns?| work)?|weekends?',
    ),
    of: /\bwhen is the work done\b/i,
    lines: ['Which days and hours can you work?', 'How do you feel about shifts, nights and weekends?'],
  },
  {
    heading: 'Place of Work',
    names: anywhere(
      'commut\\w+|home[- ]?office|locations?|place of work|relocat\\w+|remote(?: work)?|travel(?:ling)?|(?:where|how far) (?:he|she|they) lives?',
    ),
    of: /\bwhere and when is the work done\b/i,
    lines: [
      'How would you get to work, and how long would it take you?',
      'How many days a week do you want to work from home?',
    ],
  },
  {
    heading: 'Qualifications',
    names: anywhere(
      'certificat\\w+|degrees?|education|licen[cs]es?|qualifications?|(?:he|she|they) (?:has |have )?(?:learned|studied)',
    ),
    lines: [
      'Which certificates and licences do you hold, and until when?',
      'What did you learn there that you use every day?',
    ],
  },
  {
    heading: 'Motivation',
    names: anywhere(
      'motivat\\w+|motives?|reasons?(?: for \\w+)?|why (?:(?:did|do|does|has|have|is|was) )?(?:he|she|they) (?:\\w+ ){0,3}(?:appl(?:y|ied)|chang\\w+|interested|leav\\w+|left|looking|quit|wants?)',
    ),
    of: /\b(?:looking for something new|(?:did they|first think about) leav(?:e|ing)|made you stay|the new job offer)\b/i,
    lines: ['Why does this position interest you?', 'What do you want to have reached in three years?'],
  },
  {
    heading: 'Strengths',
    names: anywhere('good at|strengths?'),
    of: /\bbetter than others\b/i,
    lines: ['What do you do better than others?', 'What do colleagues ask you for help with?'],
  },
  {
    heading: 'Weaknesses',
    names: anywhere('bad at|weak(?:ness(?:es)?| (?:points|spots))'),
    of: /\b(?:criticism|need(?:ed)? help|something that you did badly)\b/i,
    lines: ['What do you find hard in your work?', 'What have others criticised, and what did you change?'],
  },
  {
    heading: 'Skills',
    names: alone(
      '(?:hard |key |soft |technical )?(?:abilities|expertise|technical(?: (?:part|questions|stuff|things))?|knowledge|know-how|skills?|tools?)|(?:what|which) tools .*',
    ),
    of: /\b(?:skills are a must|does this job well)\b/i,
    lines: ANY_SKILLS,
  },
  {
    heading: 'Background',
    names: alone(
      '(?:(?:career|job|professional|work) )?(?:background|career|cvs?|experience|history|jobs?|r[ée]sum[ée]s?|roles?)',
    ),
    of: /\b(?:were they responsible|work together, and for how long)\b/i,
    lines: ['Why did you leave your last positions?', 'Which of your jobs taught you the most, and what?'],
  },
  {
    heading: 'Management',
    names: alone('(?:line )?(?:boss(?:es)?|leadership|management|managers?)'),
    of: /\b(?:manager|who leads them)\b/i,
    lines: [
      'What kind of manager do you work best with?',
      'What should your last manager have done differently?',
    ],
  },
  {
    heading: 'Team',
    names: alone('(?:colleagues|(?:company |team )?culture|teams?|team ?work)'),
    of: /\byour team\b|\bwho will they work with\b/i,
    lines: [
      'What do you need from a team to work well?',
      'Tell me about a conflict with a colleague. How did it end?',
    ],
  },
  { heading: 'Position', names: alone('job|position|role|vacancy'), lines: [] },
  {
    heading: 'Person',
    names: anywhere('criteria|ideal candidate|must-haves?|person|requirements?'),
    lines: [],
  },
  { heading: 'Process', names: alone('(?:(?:hiring|interview) )?(?:process|rounds?|steps)'), lines: [] },
];

/** Words that no name of a topic has, but a wish that nobody here understands: "a smile", "what would hurt him". */
const NO_NAME =
  /^(?:an?|another|no|one|some\w*)\b|\b(?:answers?|anything|are|bang|call|can|could|do|does|easy|everything|facts?|fun|funny|hard|he|how|i|ice ?breakers?|interview(?:ing)?|is|it|joke|me|mood|nice|note|ones?|positive|questions?|screen(?:ing)?|script|she|should|small talk|stuff|that|they|things?|this|tough|usual|warm|we|what|when|where|whether|which|who|why|will|would|you)\b/i;
/** Most words of a topic that has questions of its own, and of any other. */
const [LONGEST_NAME, MOST_WORDS] = [10, 5];

/** Questions on what has no own. */
const GENERIC = {
  interview: [
    'What is your experience with {topic}? Ask for an example.',
    'What would you do differently about {topic} today?',
    'What do you find hardest about {topic}, and how do you deal with it?',
    'Tell me about a problem with {topic}. What did you do?',
    'What have you learned about {topic} lately, and from whom?',
  ],
  other: [
    'What can you tell me about {topic}? Ask for an example.',
    'What should be different about {topic}?',
  ],
};

/** Beginning of what names no topic, but leaves one out. */
const LEAVES_OUT =
  /\b(?:avoid|but|don['’]?t|except|leave (?:.* )?out|no|not|nothing|omit|skip|spare|without)\b/i;

/** Topic that some words name; undefined where they aren't understood. */
export function findTopic(words: string): Topic | undefined {
  const name = words.trim();
  if (LEAVES_OUT.test(name) || name.split(' ').length > LONGEST_NAME) return undefined;
  const isName = name.length > 1 && !NO_NAME.test(name) && name.split(' ').length <= MOST_WORDS;
  const known = TOPICS.find(({ names }) => names.test(name));
  if (known) return { ...known, section: known.heading, heading: isName ? name : known.heading };
  const question = directQuestion(name);
  if (question) return { heading: 'Questions', question, lines: [] };
  return isName ? { heading: name, lines: [] } : undefined;
}

/** Whether a topic is one that prompts often name. */
export const isUsual = ({ section, question }: Topic): boolean =>
  section !== undefined || question !== undefined;

/** Questions on a line of work, which the last words of a job's name tell: a mobile crane operator writes no software. */
export function skillsFor(job: string): string[] {
  const line = job.split(' ').slice(-2).join(' ');
  const lines = SKILLS.find(({ words }) => words.test(line))?.lines ?? ANY_SKILLS;
  return LEADERSHIP.words.test(job) ? [...lines, ...LEADERSHIP.lines] : lines;
}

/** Fewest lines of a section that stands alone. */
const FEWEST_LINES = 2;

/** What a script has on a topic already. */
export function ownSection({ heading, section, of }: Topic, sections: Section[]): Section {
  const lines = sections.flatMap((one) =>
    one.heading.replace(/^The /, '') === section ? one.lines : one.lines.filter((line) => of?.test(line)),
  );
  return {
    heading: capitalizeFirstLetter(heading.replace(/^(?:her|his|the|their) /i, '')),
    lines: lines.filter((line) => line !== OPENING),
  };
}

/** Section on a topic: what a script has on it already, and then what else can be asked. */
export function sectionOn(topic: Topic, sections: Section[], isInterview: boolean): Section {
  const { heading, lines } = ownSection(topic, sections);
  if (topic.question) return { heading, lines: [topic.question] };
  const known = [...new Set([...lines, ...(isInterview ? topic.lines : [])])];
  const asked = isInterview ? GENERIC.interview : GENERIC.other;
  const more =
    known.length < (topic.heading === topic.section ? 1 : FEWEST_LINES)
      ? asked.map((line) => line.replace('{topic}', () => topic.heading))
      : [];
  return { heading, lines: [...known, ...more] };
}
