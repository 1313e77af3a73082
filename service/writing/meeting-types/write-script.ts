import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { findStranger, takeDeed, takeKind } from '../reading/find-kind.ts';
import { asksForAny, readLeftOut } from '../reading/leave-out.ts';
import { isForeign, mendWords } from '../reading/mend-words.ts';
import { findMissing, nameMissing } from '../reading/missing-words.ts';
import { takeJob } from '../reading/named-job.ts';
import { PEOPLE, Prompt } from '../reading/prompt.ts';
import { readRequest } from '../reading/read-request.ts';
import { areTopicsAll, takeTopics } from '../reading/topics.ts';
import { namedSubjects } from '../sorting/subjects.ts';
import { besideTalk } from '../talk-threads.ts';
import { arrange, countQuestions } from './arrange-script.ts';
import { INTERVIEW, TALK, toScript } from './conversations.ts';
import { CONVERSATIONS, type Side } from './conversations-by-kind.ts';
import { takeLength } from './script-length.ts';
import { mayAsk } from './script-topics.ts';

const thread = besideTalk<typeof import('./write-script.ts')>(new URL(import.meta.url));

/** Words for people with whom recruiters talk. */
const SIDES: [Side, RegExp][] = [
  // Whoever has a call with a nurse speaks with a candidate.
  [
    'candidate',
    /\b(?:applicants?|apprentices?|candidates?|graduates?|he|her|him|his|interns?|school leaver|she|screen(?:ing)?|temps?|trainees?)\b|\b(?:ask|interview(?:ing)?|questions|first (?:\w+ )?(?:call|chat|meeting|talk) with)(?: an?| for| with)* ·/i,
  ],
  [
    'client',
    /\b(?:bank|clients?|clinic|compan(?:y|ies)|customers?|employers?|firm|hiring (?:managers?|team)|hospital|hotel|intake|restaurant|school(?! leaver)|start-?up)\b/i,
  ],
  ['colleague', /\b(?:boss|colleagues?|employees?|my team|our team|team members?)\b/i],
];

/** Whoever needs people is a client: "a parish that needs an organist". */
const NEEDS_PEOPLE = /\bneeds? (?:[\w-]+ )?·/i;

/** With whom somebody talks: whoever is named first, unless it is somebody whom no kind of conversation is for. */
function sideOf(prompt: string): Side | 'other' | undefined {
  if (NEEDS_PEOPLE.test(prompt)) return 'client';
  const places = SIDES.map(([side, words]) => ({ side, place: prompt.search(words) }));
  const [first] = places.filter(({ place }) => place >= 0).toSorted((one, other) => one.place - other.place);
  const stranger = findStranger(prompt, 'between|questions for|with');
  // "With an agency for our clients", but "with a new client"
  const isFirst = stranger && (!first || prompt.indexOf(stranger) + stranger.length <= first.place);
  return isFirst ? 'other' : first?.side;
}

const IS_CONVERSATION = new RegExp(
  `\\b(?:(?:ask|call|chat|check|conversation|de-?brief|discuss|interview|meet|phone|questions?|review|ring|say|script|session|speak|talk|town hall|workshop)(?:ing|s)?|he|she|${PEOPLE})\\b`,
  'i',
);

/** Those with whom somebody talks, and who are no topic: "a talk with a client", but not "start with the salary". */
const WITH_WHOM = new RegExp(
  `(?<!\\babout\\b.*|[,;:].*|\\b(?:begin|end|finish|open|start)) with (?:(?:(?:an?|my|our|the) )?${PEOPLE}\\b)?`,
  'i',
);

/** Script for a prompt, with a first line for what isn't in it. Undefined where the prompt names no conversation. */
export function composeScript(typed: string): string | undefined {
  if (isForeign(typed)) return undefined;
  const { wanted, excluded, unread: ban } = readRequest(mendWords(typed));
  const prompt = new Prompt(wanted);
  const job = takeJob(prompt);
  const side = sideOf(prompt.rest);
  const length = takeLength(prompt);
  const left = readLeftOut(excluded);
  // What isn't to be asked could be anything that such conversations usually have.
  const isOpen = ban !== undefined || left.unknown.length > 0;
  const kind = takeKind(
    prompt,
    CONVERSATIONS.filter(({ sides }) => !isOpen && (!sides || !side || sides.some((one) => one === side))),
  );
  const deed = kind ? undefined : takeDeed(prompt);
  if (kind || deed) prompt.takeTimes();
  // Without a kind, the first sentence tells what the conversation is for.
  const [first = ''] = prompt.rest.split(/(?<=\w{3})[.!?\n]/);
  const isUnclear = findMissing({ rest: first }, '').length > 0;
  prompt.rest = prompt.rest.replace(WITH_WHOM, '. for ');
  const topics = takeTopics(prompt, mayAsk);
  // An agenda tells what it is for.
  if (!kind && !job && !side && !length.minutes && topics.length < 2 && !IS_CONVERSATION.test(wanted))
    return undefined;
  const isPlain = !deed && topics.length === 0 && !isUnclear;
  const sections = kind?.sections ?? (isPlain && !isOpen && side === 'candidate' ? INTERVIEW : TALK);
  const arranged = arrange({
    sections,
    topics,
    length,
    job,
    deed,
    isOnlyTopics: areTopicsAll(prompt),
    isInterview: sections === INTERVIEW || (!kind && side === 'candidate'),
    isAsked: sections === INTERVIEW || (kind !== undefined && !kind.sides),
    isLeft: (line) => excluded.length > 0 && asksForAny(left, line),
    isSectionLeft: (heading) => [...namedSubjects(heading)].some((subject) => left.subjects.has(subject)),
  });
  const withHeadings = toScript(arranged, job);
  const script = /\b(?:no|without) headings\b/i.test(wanted)
    ? withHeadings.replace(/<h3>.*?<\/h3>/g, '')
    : withHeadings;
  const { count = 0, words = '' } = length.wanted ?? {};
  const unmet = count > countQuestions(arranged) ? [words] : [];
  // A talk with our accountant is no interview.
  const unused = job && sections === TALK && !script.includes(job) ? [job] : [];
  const unread = left.unknown.map((name) => `without ${name}`);
  return nameMissing([...findMissing(prompt, script), ...unused, ...unmet, ...unread]) + script;
}

const TASK = `Write the script from which a recruiter holds a conversation: short headings, and under each a list of what to ask or
say, in its order. It fits on one page. The recruiter tells you which conversation it is:`;

/** Writes a page of a script (HTML). Undefined when the prompt names no conversation. */
export async function writeScript(models: Models, prompt: string): Promise<string | undefined> {
  return models.settings.languageModel
    ? await askForHtml(models, `${TASK} ${prompt}`, {})
    : thread.composeScript(prompt);
}
