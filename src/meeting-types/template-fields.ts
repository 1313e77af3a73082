import { string } from 'yup';
import { LONGEST_TYPE_NAME, TEMPLATE_NAME } from './type-rules.ts';

/** Form rules of a follow-up template, shared by meeting types and the content library. */
export const templateFields = {
  id: string().required(),
  name: string()
    .matches(
      TEMPLATE_NAME,
      'Follow-up Material name can only contain letters, numbers, spaces, and underscores',
    )
    .trim()
    .required('Document name is required')
    .max(LONGEST_TYPE_NAME, `Document name must be at most ${LONGEST_TYPE_NAME} characters`),
  value: string().required('Follow-up Material template is required'),
};

export const UNIQUE_TEMPLATES = 'Follow-up Material names must be unique';
