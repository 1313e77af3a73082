import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { plainText } from '../../texts/html.ts';
import { findKind, isKindAlone, namesOf } from '../reading/find-kind.ts';
import { asksForAny, readLeftOut } from '../reading/leave-out.ts';
import { mendWords } from '../reading/mend-words.ts';
import { findMissing, isPurposeMissing, nameMissing } from '../reading/missing-words.ts';
import { namedJob, ofCandidate } from '../reading/named-job.ts';
import { readRequest } from '../reading/read-request.ts';
import { readWishes } from '../reading/read-wishes.ts';
import { isUsual, PEOPLE } from '../reading/topics.ts';
import { besideTalk } from '../talk-threads.ts';
import { arrange } from './arrange-script.ts';
import {
  CONVERSATIONS,
  INTERVIEW,
  OPENING,
  type Section,
  type Side,
  TALK,
  toScript,
} from './conversations.ts';
import { findTopic, isQuestion, PRIVATE, skillsFor } from './script-topics.ts';

const thread = besideTalk<typeof import('./write-script.ts')>(new URL(import.meta.url));

/** Words for people with whom recruiters talk. Whoever has a call with a nurse speaks with a candidate. */
const SIDES: [Side, RegExp][] = [
  ['candidate', /\b(?:applicants?|candidates?|he|her|him|his|she|somebody|someone|them|trainees?)\b/i],
  [
    'client',
    /\b(?:bank|clients?|clinic|compan(?:y|ies)|customers?|employers?|firm|hiring (?:managers?|team)|hospital|hotel|intake|restaurant|school|start-?up)\b/i,
  ],
  ['colleague', /\b(?:boss|colleagues?|employees?|my team|our team|team members?)\b/i],
];

/** With whom somebody talks: whoever is named first. */
function sideOf(prompt: string): Side | undefined {
  const places = SIDES.map(([side, words]) => ({ side, place: prompt.search(words) }));
  return places.filter(({ place }) => place >= 0).toSorted((one, other) => one.place - other.place)[0]?.side;
}

/** What a script has for each side where no other purpose is known. */
const USUAL = new Map<Side, Section[]>([
  ['candidate', INTERVIEW],
  ['client', CONVERSATIONS.find(({ words }) => words.test('intake'))!.sections],
]);

/** What stands before the purpose of a call: "to apologise", "a candidate who ghosted us". */
const BEFORE_DEED = /(?:^\W*|\b(?:about|and|candidates?|me|that|to|who) (?:an? )?)$/i;

/** What a call is for, in the words of its prompt: "call him to ask for his passport". */
const ERRAND = new RegExp(
  `^[^,.;:!?]*\\bcall(?:ing)?\\b[^,.;:!?]*? to (?!an? |interview|my |our |screen|the |${PEOPLE}\\b)(?<deed>[^.;!?\\n]+)`,
  'i',
);

/** Sections without what is to be left out, which is taken out of their headings, too. */
const leaveOutOf = (sections: Section[], isLeft: (text: string) => boolean): Section[] =>
  sections.flatMap(({ heading, lines }) => {
    const parts = heading.split(' and ').filter((part) => !isLeft(part));
    const rest = lines.filter((line) => !isLeft(line));
    return rest.length > 0 ? [{ heading: parts.join(' and ') || heading, lines: rest }] : [];
  });

/** Conversation for something that its prompt tells, unless that is private. */
const talkFor = (deed: string): Section[] => {
  const lines = PRIVATE.test(deed) ? [OPENING] : [OPENING, `${capitalizeFirstLetter(deed.trim())}.`];
  return TALK.map((section, place) => (place === 0 ? { ...section, lines } : section));
};

/** What is made of a prompt. Whatever it has understood shows in this. */
interface Draft {
  html: string;
  /** Words by which the prompt names what the conversation is for. */
  names: string[];
  job?: string;
  /** What it leaves out, and is known. */
  excluded: string[];
}

/** Puts a script together from what recruiters talk about. Undefined where the prompt names no conversation. */
function draftScript(prompt: string, isPlain = false): Draft | undefined {
  const { wanted, excluded, most } = readRequest(prompt);
  const named = namedJob(wanted);
  const text = ofCandidate(wanted, named);
  const side = sideOf(text);
  const conversation = findKind(
    CONVERSATIONS.filter((one) => !one.sides || !side || one.sides.includes(side)),
    text,
  );
  if (
    !conversation &&
    !named &&
    !/\b(?:ask|call(?:ing)?|chat|conversation|discuss\w*|find out|meeting|questions?|script|speak(?:ing)?|talk(?:ing)?|tell|with)\b/i.test(
      wanted,
    )
  )
    return undefined;
  const isInterview = !conversation || conversation.sections === INTERVIEW;
  const deed = isInterview ? ERRAND.exec(wanted)?.groups?.deed : undefined;
  const usual = conversation?.sections ?? USUAL.get(side ?? 'candidate') ?? TALK;
  const sections = deed ? talkFor(deed) : isPlain ? TALK : usual;

  const left = readLeftOut(excluded);
  const wishes = readWishes(deed ? wanted.replace(`to ${deed}`, '') : text, (name, isKnown) => {
    const topic = conversation && isKindAlone(conversation, name) ? undefined : findTopic(name);
    return topic !== undefined && (!isKnown || isUsual(name) || topic.heading === 'Questions');
  });
  // "Script"
  if (!conversation && !named && !side && !deed && wishes.topics.length === 0) return undefined;
  const ofJob = sections.map(({ heading, lines }) => ({
    heading,
    lines: heading === 'Skills' ? skillsFor(named?.job ?? '') : lines,
  }));
  const arranged = arrange(
    excluded.length > 0 ? leaveOutOf(ofJob, (text) => asksForAny(left, text)) : ofJob,
    {
      ...wishes,
      isInterview: sections === INTERVIEW,
      count: most.questions ?? most.lines,
      isShort: /\b(?:brief|quick|short)\b/i.test(wanted),
    },
  );
  const hasHeadings = !/\b(?:without|no) (?:headings|sections|titles)\b/i.test(prompt);
  return {
    html: toScript(arranged, named?.job, hasHeadings),
    names: namesOf(conversation, text),
    job: named?.job,
    excluded: excluded.filter((name) => !left.unknown.includes(name)),
  };
}

/** Words of those who want no more questions than some number. */
const AT_MOST = /\b(?:at most|keep|max\w*|more than|up to)\b/i;

/** Whether a phrase only limits the questions of a script that has no more of them anyway. */
function isKept(phrase: string, prompt: string, html: string): boolean {
  const { questions = 0 } = AT_MOST.test(prompt) ? readRequest(phrase).most : {};
  return questions > 0 && plainText(html).split('\n').filter(isQuestion).length <= questions;
}

/** Script for a prompt, with a first line for what isn't in it. Undefined where the prompt names no conversation. */
export function composeScript(typed: string): string | undefined {
  const prompt = mendWords(typed);
  const draft = draftScript(prompt);
  if (!draft) return undefined;
  const missing = findMissing(prompt, draftScript);
  // A call of which the purpose isn't known is no interview.
  const { html } = !isPurposeMissing(prompt, missing, draft.names, BEFORE_DEED)
    ? draft
    : draftScript(prompt, true)!;
  return nameMissing(missing.filter((phrase) => !isKept(phrase, prompt, html))) + html;
}

const TASK = `Write the script from which a recruiter holds a conversation: short headings, and under each a list of what to ask or
say, in its order. It fits on one page. The recruiter tells you which conversation it is:`;

/** Writes a page of a script (HTML). Undefined when the prompt names no conversation. */
export async function writeScript(models: Models, prompt: string): Promise<string | undefined> {
  return models.settings.languageModel
    ? await askForHtml(models, `${TASK} ${prompt}`, {})
    : thread.composeScript(prompt);
}
