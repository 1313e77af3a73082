import type { FieldSuggestion } from '../../../src/fields/fields.ts';
import { askModel, FAITHFUL } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import { isNothing } from '../../models/take-answer.ts';
import { notesOf, notesText, speechOf, type TeamTexts } from '../reading/passages.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { besideTalk } from '../talk-threads.ts';
import type { Proposals } from './find-values.ts';
import type { AskedField } from './named-values.ts';
import { listFields, readAnswers, takeValues } from './take-values.ts';

const { findValues } = besideTalk<typeof import('./find-values.ts')>(
  new URL('./find-values.ts', import.meta.url),
);

const TASK = `Fill in the fields of the recruiter's record from this meeting. Write one JSON object that holds, by the fields' names, a
value for each field of which the meeting says something, and no others. ${FAITHFUL} These are the fields, with what they ask for
and the form of their values:`;

/**
 * Values that a model finds for fields, in their form. Undefined where there is none, or nothing to read. Others than those that
 * it finds may be known by rules.
 */
export async function askForValues(
  models: Models,
  fields: AskedField[],
  meeting: TeamTexts,
): Promise<Proposals | undefined> {
  const isAnythingKnown = notesOf(meeting).length + speechOf(meeting).length > 0;
  if (!models.settings.languageModel || !isAnythingKnown) return undefined;
  const material = { ...talkMaterial(meeting), notes: notesText(meeting) };
  try {
    const text = await askModel(models, `${TASK}\n${listFields(fields)}`, material, { isLetter: false });
    const written = isNothing(text) ? {} : readAnswers(text);
    return written && takeValues(fields, written, meeting.countries);
  } catch (error) {
    // A model that is away is asked again later.
    if (!(error instanceof ModelFailure) || error.isPassing) throw error;
    return undefined;
  }
}

/**
 * Proposes values for fields from notes and transcript. `isFinal` is false where a model may find more another time. The
 * caller checks whether the values fit their fields.
 */
export async function proposeValues(
  models: Models,
  fields: FieldSuggestion[],
  meeting: TeamTexts,
): Promise<{ values: Proposals; isFinal: boolean }> {
  const written = await askForValues(models, fields, meeting).catch((error) => {
    if (error instanceof ModelFailure) return undefined;
    throw error;
  });
  return { values: { ...(await findValues(fields, meeting)), ...written }, isFinal: written !== undefined };
}
