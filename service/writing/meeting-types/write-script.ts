import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { asksForAny, type LeftOut, readLeftOut } from '../reading/leave-out.ts';
import { readRequest, spellOut } from '../reading/read-request.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { namedTopics } from '../reading/topics.ts';
import { besideTalk } from '../talk-threads.ts';
import { arrange } from './arrange-script.ts';
import { CONVERSATIONS, INTERVIEW, type Section, toScript } from './conversations.ts';
import { namedJob } from './named-job.ts';
import { findTopic, isUsual, skillsFor } from './script-topics.ts';
import { readWishes } from './script-wishes.ts';

const thread = besideTalk<typeof import('./write-script.ts')>(new URL(import.meta.url));

/** Whom a talk is with, or for what, which is no topic of its own. */
const NO_TOPIC =
  /\b(?:candidates?|clients?|compan(?:y|ies)|customers?|looking for|jobs?|managers?|needs?|positions?|roles?|search|vacanc(?:y|ies))\b/i;

/** Who takes part in a conversation: "intake with Northgate Hospital". */
const WITH_SOMEBODY =
  /\b(?:briefing|call|chat|check-?in|conversation|debrief|intake|meeting|screen|talk) with ((?!(?:focus|questions)\b)[\p{L}'’-]+)/giu;

/** Sections without what is to be left out, which is taken out of their headings, too. */
const leaveOutOf = (sections: Section[], isLeft: (text: string) => boolean): Section[] =>
  sections.flatMap(({ heading, lines }) => {
    const parts = heading.split(' and ').filter((part) => !isLeft(part));
    const rest = lines.filter((line) => !isLeft(line));
    return parts.length > 0 ? [{ heading: parts.join(' and '), lines: rest }] : [];
  });

/** Question that a prompt quotes to have it left out: "where do you see yourself in five years". */
const QUOTED = /^["“]?(?:are|can|do|how|tell me|what|where|which|who|why)\b.*\byou/i;
/** Words that a question shares with one that means the same. */
const FEWEST_SHARED = 2;

/** Tells whether a line is to be left out; undefined where it isn't known what is. */
function findLeftOut(names: string[]): ((text: string) => boolean) | undefined {
  const left: LeftOut = readLeftOut(names);
  const quoted = left.unknown.filter((name) => QUOTED.test(name)).map(tellingWords);
  if (quoted.length < left.unknown.length) return undefined;
  return (text) => {
    const words = tellingWords(text);
    return (
      asksForAny(left, text) ||
      quoted.some((question) => [...words].filter((word) => question.has(word)).length >= FEWEST_SHARED)
    );
  };
}

const AT_MOST =
  /\b(?:at most|below|fewer than|less than|max(?:imal|imum)?|no more than|tops|under|up to|within)\b/i;

/** Words around a call with a candidate that tell nothing of its purpose. */
const PLAIN_CALL =
  /^\W*(?:(?:an?|can|could|first|for|give|got|have|hello|help|hi|i|initial|intro\w*|is|it['’]?s|just|me|my|need|new|next|our|phone|please|questions?|quick|script|short|some|the|there['’]?s|to|today|tomorrow|video|we|with|write|you|\d+)(?:['’]\w+)?\W+)*(?:call|chat|conversation|meeting|talk) with (?:(?:an?|new|our|the) )*(?:applicants?|candidates?)(?: (?:as|for|who applied (?:as|for)) (?:(?:an?|our|the) )?candidate)?(?: (?:at|for|in) (?:an?|one of our|our|the) (?:[\w-]+ ){0,2}(?:agency|bank|care home|clients?|clinic|depot|factory|hospital|hotel|kitchen|office|plant|practice|restaurant|school|shop|site|store|team|warehouse))?(?: (?:at \d[\d:.]*(?: ?[ap]m)?|later|now|on \w+day|this (?:afternoon|evening|morning)|today|tomorrow))*\W*(?:what (?:can|do|should) i ask(?: her| him| them)?\W*)?$/i;

/** Parts of a prompt that leave something out. */
const LEFT_OUT =
  /[,.;]\s*(?:and |but |please )*(?:don['’]t (?:ask|mention)|leave out|no|nothing (?:about|on)|skip|spare|without)\b[^,.;]*/gi;

/** Kind of conversation that a prompt is for. Whoever has a call with a nurse speaks with a candidate. */
function findConversation(wanted: string, named: ReturnType<typeof namedJob>) {
  const find = (text: string) => CONVERSATIONS.find(({ words }) => words.test(text));
  const ofCandidate = named ? `${wanted.slice(0, named.start)}candidate${wanted.slice(named.end)}` : wanted;
  const isInterview =
    PLAIN_CALL.test(ofCandidate.replace(LEFT_OUT, '')) ||
    /^\W*(?:questions to )?ask (?:an?|the) candidate\b|\bquestions for (?:an?|the|our) candidate\b/i.test(
      ofCandidate,
    ) ||
    (named && /^\W*\S+(?: \S+){0,3}\W*$/.test(wanted));
  return find(wanted) ?? find(ofCandidate) ?? (isInterview ? CONVERSATIONS.at(-1) : undefined);
}

/**
 * Puts a script together from what recruiters talk about; undefined when the prompt names no conversation, or wants something
 * that isn't understood.
 */
export function composeScript(prompt: string): string | undefined {
  const { rest, ...wishes } = readWishes(spellOut(prompt));
  const { wanted, excluded, most, isBeyondRules, language } = readRequest(rest);
  const named = namedJob(wanted);
  const conversation = findConversation(wanted, named);
  const isLeft = findLeftOut(excluded);
  if (!conversation || wishes.isUnread || isBeyondRules || language || !isLeft) return undefined;

  const isInterview = conversation.sections === INTERVIEW;
  const besideJob = (named ? `${wanted.slice(0, named.start)}.${wanted.slice(named.end)}` : wanted).replace(
    WITH_SOMEBODY,
    (whole, name: string) => (isUsual(findTopic(name) ?? { heading: '', lines: [] }) ? whole : '.'),
  );
  const names = namedTopics(besideJob).filter(
    (topic) => !NO_TOPIC.test(topic) && !conversation.words.test(topic),
  );
  // "Questions about what he'd do if …" are asked for, unlike "someone else" in "went with someone else".
  const isMissed = (name: string) => !findTopic(name) && !besideJob.includes(`with ${name}`);
  if (names.some(isMissed)) return undefined;
  const topics = names.flatMap((name) => findTopic(name) ?? []);
  const sections = conversation.sections.map(({ heading, lines }) => ({
    heading,
    lines: heading === 'Skills' ? skillsFor(named?.job ?? '') : lines,
  }));
  const arranged = arrange(excluded.length > 0 ? leaveOutOf(sections, isLeft) : sections, {
    ...wishes,
    also: [...wishes.also, ...topics],
    isInterview,
    count: most.questions ?? most.lines,
    isShort: /\b(?:brief|quick|short)\b/i.test(rest),
    isMost: AT_MOST.test(rest),
    words: most.words,
  });
  const hasHeadings = !/\b(?:without|no) (?:headings|sections|titles)\b/i.test(prompt);
  const script = arranged && toScript(arranged, named?.job, hasHeadings);
  // Referees are asked about somebody else.
  const [you, your] = conversation === CONVERSATIONS[0] ? ['they', 'their'] : ['you', 'your'];
  return script?.replaceAll('{you}', you).replaceAll('{your}', your);
}

const TASK = `Write the script from which a recruiter holds a conversation: short headings, and under each a list of what to ask or
say, in its order. It fits on one page. The recruiter tells you which conversation it is:`;

/** Writes a page of a script (HTML). Undefined when the prompt names no conversation. */
export async function writeScript(models: Models, prompt: string): Promise<string | undefined> {
  return models.settings.languageModel
    ? await askForHtml(models, `${TASK} ${prompt}`, {})
    : thread.composeScript(prompt);
}
