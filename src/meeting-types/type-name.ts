import { string } from 'yup';
import { hasVisibleText } from '../ui/text.ts';
import type { MeetingType } from './meeting-types.ts';
import { comparableName, LONGEST_TYPE_NAME } from './type-rules.ts';

/** Form rule of a type's name, which must be unique among the team's types. */
export const uniqueTypeName = (label: string, otherTypes: Pick<MeetingType, 'name'>[]) =>
  string()
    .trim()
    .required(`${label} is required`)
    .test('visible', `${label} is required`, (name) => hasVisibleText(name))
    .max(LONGEST_TYPE_NAME, `Meeting type name must be at most ${LONGEST_TYPE_NAME} characters`)
    .test(
      'unique',
      'A meeting type with this name already exists. Please choose a different name.',
      (wanted = '') => !otherTypes.some(({ name }) => comparableName(name) === comparableName(wanted)),
    );
