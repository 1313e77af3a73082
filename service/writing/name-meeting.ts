/*
 * Gives a meeting a short name. Where a language model is set, it is asked for one from the talk
 * and notes, and its answer is reduced to one line; the known guest and job serve as the fallback,
 * and as the only source without a model.
 */
import { aText, orNothing } from '../models/answer-form.ts';
import { askForParts, FAITHFUL, unlessRefused } from '../models/ask-model.ts';
import { cleanText } from '../models/clean-text.ts';
import type { Models } from '../models/model-server.ts';
import { textOf } from '../models/take-answer.ts';
import { plainText } from '../texts/html.ts';
import { isNamed } from '../transcripts/speakers.ts';
import { notesText, speechOf, type TeamTexts } from './reading/passages.ts';
import { talkMaterial } from './reading/talk-material.ts';

const LONGEST_OWN_NAME = 80;

/** The person with whom the meeting was held, and the linked job, or one of them. */
function findName(meeting: TeamTexts): string | undefined {
  const { guestName, jobName, teamNames } = meeting;
  const speakers = new Set(speechOf(meeting).map(({ speaker }) => speaker));
  const guests = [...speakers].filter((speaker) => isNamed(speaker) && !teamNames.includes(speaker));
  // A guest already known wins. Otherwise a named speaker from outside the team counts only when
  // there is exactly one, as two would leave open whom the meeting is about.
  const person = guestName ?? (guests.length === 1 ? guests[0] : undefined);
  return person && jobName ? `${person} for ${jobName}` : (person ?? jobName);
}

const TASK = `Name this meeting by what was talked about, so that it is found again in a list: with the person, or else the job,
that it is about. ${FAITHFUL}`;
const FORM = { name: orNothing(aText('in at most eight words, or null when nothing was talked about')) };

async function byModel(models: Models, meeting: TeamTexts, notes: string): Promise<string | undefined> {
  const material = { ...talkMaterial(meeting), notes };
  const text = textOf((await askForParts(models, TASK, material, FORM)).name) ?? '';
  // A name is one line, without marks or quotes around it.
  const name = plainText(cleanText(text))
    .split('\n')[0]!
    .replace(/^["“](.*)["”]$/, '$1');
  // A name of 81 characters is dropped whole, not cut, and so is the empty text that a null answer
  // became.
  return name && name.length <= LONGEST_OWN_NAME ? name : undefined;
}

/** Names a meeting by what was talked about. Undefined when that can't be told. */
export async function nameMeeting(models: Models, meeting: TeamTexts): Promise<string | undefined> {
  // Stands before the check for speech and notes, so without a model even a silent meeting is
  // named by its guest or job.
  if (!models.settings.languageModel) return findName(meeting);
  const notes = notesText(meeting);
  if (speechOf(meeting).length === 0 && !notes) return undefined;
  return unlessRefused(byModel(models, meeting, notes), () => findName(meeting));
}
