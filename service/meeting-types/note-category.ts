import { array, boolean, number, object, string } from 'yup';
import {
  LARGEST_STYLE,
  LONGEST_CATEGORY_NAME,
  LONGEST_NOTE_PROMPT,
  NO_STYLE,
} from '../../src/meeting-types/note-category.ts';
import { aLine } from '../server/a-line.ts';

/** Schema of a category, for a meeting type or for a single meeting. */
export const aNoteCategory = object({
  name: aLine(LONGEST_CATEGORY_NAME).required(),
  prompt: string().defined().max(LONGEST_NOTE_PROMPT),
  detailLevel: number().min(NO_STYLE).max(LARGEST_STYLE).required(),
  manualOnly: boolean().required(),
  externalFieldIds: array(string().required()).default([]),
});
