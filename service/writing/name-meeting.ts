import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { askModel, FAITHFUL } from '../models/ask-model.ts';
import type { Models } from '../models/model-server.ts';
import { isNothing } from '../models/take-answer.ts';
import { wasSaid } from '../transcripts/notices.ts';
import { isNamed } from '../transcripts/speakers.ts';
import { sideOf } from './notes/fit-notes.ts';
import { JOB_TITLE } from './reading/job-titles.ts';
import { notesText, speechOf, type TeamTexts } from './reading/passages.ts';
import { type Remark, readTalk, sentencesOf, shareOf } from './reading/remarks.ts';
import { talkMaterial } from './reading/talk-material.ts';
import { sortTalk } from './sorting/read-talk.ts';
import { type Label, type Side, SUBJECTS, subjectAt } from './sorting/subjects.ts';
import { besideTalk, unlessTooLong } from './talk-threads.ts';

const thread = besideTalk<typeof import('./name-meeting.ts')>(new URL(import.meta.url));

const LONGEST_NAME = 80;
const MOST_SUBJECTS = 3;
const LIST = new Intl.ListFormat('en-GB');
/** How certain a talk's subjects have to be, so that its kind is known. */
const LEAST_CERTAIN = 0.6;

/** Words within a name. Abbreviations such as "QA" keep their letters. */
const lowerFirst = (text: string) => text.replace(/^\p{Lu}(?=\p{Ll})/u, (letter) => letter.toLowerCase());

/** Words that belong to no job title, and end one that is read backwards. */
const NO_PART = new Set(
  `a about all an and another any are as at be been being but by can do either ex for former from get got had has have her his
  i i'd i'm i've in is it its just like my need needs new no of on or other our proper really second the their them they this
  two three four five six was we well were who with you your your're`.split(/\s+/),
);
const [MOST_WORDS_BEFORE, LAST_WORD] = [3, /[\p{L}'’/-]+$/u];

/** Titles that say little alone. */
const SAYS_LITTLE =
  /^(?:assistants?|associate|executive|head|hand|lead|leader|manager|officer|operator|owner|partner|principal|trainee)$/i;

/** What stands before the job that a talk is about, by the side with which it is held. */
const BEFORE_JOB: Record<Side, RegExp> = {
  candidate: /\b(?:as|I['’]m|I am|I was|I['’]ve been)(?: (?:an?|the))?$/i,
  client: /\b(?:about|after|find|for|it['’]s|needs?|want)(?: (?:an?|another))?$|^(?:my|our)$/i,
  reference: /\bas(?: an?)?$/i,
};
/** What stands before the job for which somebody has applied. */
const APPLIED = /\b(?:advert\w*|application|applied|applying|put in)(?: for)?(?: (?:an?|the))?$/i;

/** Job that a sentence names, with the words before it: "a senior payroll manager at Dunmore Textiles". */
function findJob(text: string): { job: string; before: string } | undefined {
  const found = JOB_TITLE.exec(text);
  if (!found || /[^s]s$/i.test(found[0])) return undefined;
  let start = found.index;
  for (let count = 0; count < MOST_WORDS_BEFORE; count++) {
    const before = text.slice(0, start).trimEnd();
    const [word = ''] = LAST_WORD.exec(before) ?? [];
    if (word === '' || before.length === start || NO_PART.has(word.toLowerCase().replace('’', "'"))) break;
    start = before.length - word.length;
  }
  const end = found.index + found[0].length;
  const [behind = ''] =
    /^(?:(?<= of) \p{L}+| (?:at|for) \p{Lu}[\w&-]*(?: \p{Lu}[\w&-]*){0,2})/u.exec(text.slice(end)) ?? [];
  const job = text.slice(start, end) + behind;
  if (SAYS_LITTLE.test(job)) return undefined;
  return { job: capitalizeFirstLetter(job), before: text.slice(0, start).trim() };
}

/** Subjects on which people name the job that a talk is about. */
const ON_JOB = {
  candidate: ['Current job', 'Career'],
  client: ['Position', 'Requirements'],
  reference: ['Working together'],
} as const satisfies Record<Side, Label[]>;

/** The job that a talk is about: the one for which somebody has applied, or the first that is named on the main subject. */
function findJobOf(meeting: TeamTexts, side: Side): string | undefined {
  const sentences = sentencesOf(meeting);
  const sorted = sortTalk(sentences);
  const named = sentences.flatMap(({ text }, place) => {
    const found = findJob(text);
    return found ? [{ ...found, shares: sorted[place]!.shares }] : [];
  });
  const applied = named.find(({ before }) => APPLIED.test(before));
  if (applied && side === 'candidate') return applied.job;
  const meant = named.filter(({ before }) => BEFORE_JOB[side].test(before));
  const told = ON_JOB[side].flatMap((label) => meant.filter((one) => shareOf(one, [subjectAt(label)]) > 0.3));
  return told[0]?.job;
}

/** Person for whom somebody asks for a reference. */
const ASKED_ABOUT =
  /\b(?:reference (?:for|on)|(?:calling|it['’]s|ringing) about|regarding) (\p{Lu}[\p{L}'’-]+ \p{Lu}[\p{L}'’-]+)/u;

/** Name of the guest, or of the person whom a reference is about, where it's known. */
function findPerson({ guestName, teamNames, speechData }: TeamTexts): string | undefined {
  const speakers = new Set((speechData ?? []).filter(wasSaid).map(({ speaker }) => speaker));
  const guests = [...speakers].filter((speaker) => isNamed(speaker) && !teamNames.includes(speaker));
  return guestName ?? (guests.length === 1 ? guests[0] : undefined);
}

/** Name for a reference. Whoever gives it is named only where nobody knows whom it is about. */
function nameReference(meeting: TeamTexts, person?: string, job?: string): string {
  const asked = speechOf(meeting).map(({ text }) => ASKED_ABOUT.exec(text)?.[1]);
  const subject = meeting.isGuestAbsent && !meeting.isContact && person ? person : asked.find(Boolean);
  if (subject) return `Reference for ${subject}`;
  if (job) return `Reference for ${/^[aeiou]/i.test(job) ? 'an' : 'a'} ${lowerFirst(job)}`;
  return person ? `Reference from ${person}` : 'Reference check';
}

/** What was spoken of, by the subjects of the talk. */
function nameSubjects(remarks: Remark[]): string | undefined {
  const labels = SUBJECTS.filter((_, index) => remarks.some(({ shares }) => shares[index]! > 0.5));
  const names = labels.slice(0, MOST_SUBJECTS).map(({ label }) => lowerFirst(label));
  return names.length > 0 ? capitalizeFirstLetter(LIST.format(names)) : undefined;
}

/** Name made of the person and the job that a talk is about, or else of its subjects. */
export function findName(meeting: TeamTexts): string | undefined {
  const { remarks, certainty } = readTalk(meeting);
  const person = findPerson(meeting);
  if (remarks.length === 0) return undefined;
  const { jobName } = meeting;
  if (jobName) return person ? `${person} for ${jobName}` : jobName;
  if (certainty < LEAST_CERTAIN) return person;
  const side = sideOf(remarks);
  const job = findJobOf(meeting, side);
  if (side === 'reference') return nameReference(meeting, person, job);
  if (person && job) return side === 'client' ? `${job} for ${person}` : `${person}, ${lowerFirst(job)}`;
  return person ?? job ?? nameSubjects(remarks.filter(({ isTeam }) => !isTeam));
}

const TASK = `Name this meeting by what was talked about, so that it is found again in a list: with the person, or else the job,
that it is about. Write the name alone, in at most eight words. ${FAITHFUL} When nothing was talked
about, write a hyphen.`;

/** Names a meeting by what was talked about. Undefined when that can't be told. */
export async function nameMeeting(models: Models, meeting: TeamTexts): Promise<string | undefined> {
  const material = { ...talkMaterial(meeting), notes: notesText(meeting) };
  if (!models.settings.languageModel) return unlessTooLong(thread.findName(meeting), undefined);
  if (speechOf(meeting).length === 0 && !material.notes) return undefined;
  const lines = (await askModel(models, TASK, material, { isLetter: false }))
    .replaceAll('**', '')
    .split('\n');
  // Some models say first what they do: "I would name this meeting:"
  const line = lines.find((one) => /\p{L}/u.test(one) && !/:\s*$/.test(one)) ?? '';
  const [, quoted] = /^(?:a|i|the|this|you)\b.*["“]([^"”]+)["”]\W*$/i.exec(line) ?? [];
  const name = (quoted ?? line).replace(
    /^(?:[^:]*\b(?:name|title)\b[^:]*:\s|\d+[.)]\s|[\s"“*#-])+|[\s"”*.]+$/gi,
    '',
  );
  const isName = !isNothing(name) && name.length <= LONGEST_NAME;
  return isName ? name : undefined;
}
