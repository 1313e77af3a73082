import { askModel, FAITHFUL } from '../models/ask-model.ts';
import type { Models } from '../models/model-server.ts';
import { isNothing } from '../models/take-answer.ts';
import { isNamed } from '../transcripts/speakers.ts';
import { notesText, speechOf, type TeamTexts } from './reading/passages.ts';
import { talkMaterial } from './reading/talk-material.ts';

const LONGEST_NAME = 80;

/** The person with whom the meeting was held, and the linked job, or one of them. */
function findName(meeting: TeamTexts): string | undefined {
  const { guestName, jobName, teamNames } = meeting;
  const speakers = new Set(speechOf(meeting).map(({ speaker }) => speaker));
  const guests = [...speakers].filter((speaker) => isNamed(speaker) && !teamNames.includes(speaker));
  const person = guestName ?? (guests.length === 1 ? guests[0] : undefined);
  return person && jobName ? `${person} for ${jobName}` : (person ?? jobName);
}

const TASK = `Name this meeting by what was talked about, so that it is found again in a list: with the person, or else the job,
that it is about. Write the name alone, in at most eight words. ${FAITHFUL} When nothing was talked
about, write a hyphen.`;

/** Names a meeting by what was talked about. Undefined when that can't be told. */
export async function nameMeeting(models: Models, meeting: TeamTexts): Promise<string | undefined> {
  if (!models.settings.languageModel) return findName(meeting);
  const material = { ...talkMaterial(meeting), notes: notesText(meeting) };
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
