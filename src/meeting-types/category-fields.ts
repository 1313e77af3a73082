import { array, boolean, number, string } from 'yup';
import { hasText } from '../ui/text.ts';
import { LARGEST_STYLE, LONGEST_CATEGORY_NAME, LONGEST_NOTE_PROMPT, NO_STYLE } from './note-category.ts';

/** The fields of a note category, alike in a meeting type and in a single meeting. */
export const categoryFields = {
  name: string()
    .trim()
    .required('Category name is required')
    .max(LONGEST_CATEGORY_NAME, `Category name must be less than ${LONGEST_CATEGORY_NAME} characters`),
  prompt: string()
    .defined()
    .max(LONGEST_NOTE_PROMPT, `Prompt must be less than ${LONGEST_NOTE_PROMPT} characters`)
    .when('manualOnly', ([isManual], prompt) =>
      isManual ? prompt : prompt.test('filled', 'Prompt is required', hasText),
    ),
  // Null comes from the toggle buttons when the chosen style is pressed again.
  detailLevel: number()
    .transform((value, given) => (given === null ? NO_STYLE : value))
    .min(NO_STYLE)
    .max(LARGEST_STYLE)
    .required(),
  manualOnly: boolean().required(),
  externalFieldIds: array(string().required()).required(),
};
