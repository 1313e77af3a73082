import type { FieldSuggestion } from '../../../src/fields/fields.ts';
import { askModel } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import {
  type MeetingTexts,
  notesOf,
  notesText,
  speechOf,
  type TeamTexts,
  transcriptText,
} from '../reading/passages.ts';
import { besideTalk } from '../talk-threads.ts';
import type { Proposals } from './find-values.ts';

const { findValues } = besideTalk<typeof import('./find-values.ts')>(
  new URL('./find-values.ts', import.meta.url),
);

const TASK = `You fill in the fields of a recruiter's record from the notes and the transcript of a meeting. <fields> lists
them as JSON. Answer with one JSON object that holds, by the fields' ids, a value for each field of which the meeting
says something, and no others. The value of a "text" is a short text, of a "number" a number, of a "boolean" true or
false, of a "select" the value of one of its options, of a "multi-select" a list of such values, of "money"
{"amount": 600, "currency": "USD"}, of a "salary" {"amount": 90000, "currency": "USD", "timeframe": "yearly"}. Where notes and transcript differ, the notes are right.`;

async function askForValues(
  models: Models,
  fields: FieldSuggestion[],
  meeting: MeetingTexts,
): Promise<Proposals> {
  const text = await askModel(models, TASK, {
    fields: JSON.stringify(fields),
    notes: notesText(meeting),
    transcript: transcriptText(meeting),
  });
  try {
    return JSON.parse(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1));
  } catch {
    throw new ModelFailure(422, 'model_refused');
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
  const isAnythingKnown = notesOf(meeting).length + speechOf(meeting).length > 0;
  if (models.settings.languageModel && isAnythingKnown) {
    try {
      return { values: await askForValues(models, fields, meeting), isFinal: true };
    } catch (error) {
      if (!(error instanceof ModelFailure)) throw error;
    }
  }
  return { values: await findValues(fields, meeting), isFinal: false };
}
