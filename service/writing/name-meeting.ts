import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { askModel, FAITHFUL } from './ask-model.ts';
import type { Models } from './model-server.ts';
import { notesText, speechOf, type TeamTexts, transcriptText } from './passages.ts';
import { remarksOf, shareOf } from './remarks.ts';
import { SUBJECTS, subjectAt } from './sorting/subjects.ts';
import { besideTalk, unlessTooLong } from './talk-threads.ts';

const thread = besideTalk<typeof import('./name-meeting.ts')>(new URL(import.meta.url));

const LONGEST_NAME = 80;
const MOST_SUBJECTS = 3;

/** Positions that people name when they say who they are or whom they look for. */
const POSITION =
  /\b(?:I(?:['’]m| am)(?: currently)?|[Ww]e need|[Ww]e(?:['’]re| are) looking for) an? ((?!bit\b|little\b|lot\b)[a-z][\w-]*(?: [a-z][\w-]*){0,3}?(?: (?:at|for|in) \p{Lu}[\w&-]*(?: \p{Lu}[\w&-]*){0,2})?)(?=[,.;]| and\b| who\b| with\b|$)/u;

/** Subjects of those who name a position. Others say "I'm a mother". */
const OF_POSITION = [
  subjectAt('Current job'),
  subjectAt('Career'),
  subjectAt('Position'),
  subjectAt('Requirements'),
];

/** Name made of the position that was spoken of, or else of the subjects. */
export function findName(meeting: TeamTexts): string | undefined {
  const remarks = remarksOf(meeting).filter(({ isTeam }) => !isTeam);
  const position = remarks
    .filter((remark) => shareOf(remark, OF_POSITION) > 0.3)
    .map(({ text }) => POSITION.exec(text))
    .find(Boolean);
  if (position) return capitalizeFirstLetter(position[1]!);
  const labels = SUBJECTS.filter((_, index) => remarks.some(({ shares }) => shares[index]! > 0.5)).map(
    ({ label }) => label,
  );
  const [first, ...others] = labels
    .slice(0, MOST_SUBJECTS)
    .map((label, index) => (index === 0 ? label : label.toLowerCase()));
  if (!first) return undefined;
  return others.length > 0 ? `${[first, ...others.slice(0, -1)].join(', ')} and ${others.at(-1)}` : first;
}

const TASK = `You name a recruiter's meeting by what was talked about, so that it is found again in a list. Answer with the
name alone, in at most eight words, without quotation marks. ${FAITHFUL} When nothing was talked about, answer with a hyphen.`;

/** Names a meeting by what was talked about. Undefined when that can't be told. */
export async function nameMeeting(models: Models, meeting: TeamTexts): Promise<string | undefined> {
  const material = { transcript: transcriptText(meeting), notes: notesText(meeting) };
  if (!models.settings.languageModel) return unlessTooLong(thread.findName(meeting), undefined);
  if (speechOf(meeting).length === 0 && !material.notes) return undefined;
  const [line = ''] = (await askModel(models, TASK, material)).split('\n');
  const name = line.replace(/^[\s"“*#-]+|[\s"”*.]+$/g, '');
  return /\p{L}/u.test(name) && name.length <= LONGEST_NAME ? name : undefined;
}
