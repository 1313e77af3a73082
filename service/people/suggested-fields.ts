import { type FieldValidation, newField, type PersonField } from '../../src/people/field-types.ts';

const suggest = (
  key: string,
  label: string,
  prompt: string,
  validation: Omit<FieldValidation, 'nullable'>,
): PersonField => newField({ key, label, prompt, validation: { nullable: true, ...validation } });

/** Options of a dropdown, from their labels and stored values. */
const choices = (values: Record<string, string>) =>
  Object.entries(values).map(([label, value]) => ({ key: value, label, value }));

/** Common fields that owners can add to their team's. */
export const SUGGESTED_FIELDS: PersonField[] = [
  suggest('current-employer', 'Current Employer', 'The company for which the person works now', {
    type: 'text',
    min: 0,
    max: 100,
  }),
  suggest('expected-salary', 'Expected Salary', 'What the person wants to earn in a year', {
    type: 'currency',
    tickers: ['USD', 'EUR', 'GBP'],
  }),
  suggest('years-of-experience', 'Years of Experience', 'How many years the person has worked in the field', {
    type: 'number',
    min: 0,
    max: 60,
  }),
  suggest('willing-to-relocate', 'Willing to Relocate', 'Whether the person would move for a new position', {
    type: 'boolean',
  }),
  suggest('available-from', 'Available From', 'The first day on which the person could start', {
    type: 'date',
  }),
  suggest('notice-period', 'Notice Period', 'How long the person is bound to the present employer', {
    type: 'picklist',
    options: choices({
      None: 'none',
      'Two Weeks': '14 days',
      'One Month': '30 days',
      'Three Months': '90 days',
    }),
  }),
  suggest('languages', 'Languages', 'The languages in which the person can work', {
    type: 'multiSelectPicklist',
    options: choices({ English: 'English', French: 'French', German: 'German', Spanish: 'Spanish' }),
  }),
  suggest('skills', 'Skills', 'What the person is good at, a word for each', {
    type: 'multiText',
    minItemLength: 0,
    maxItemLength: 50,
    minItems: 0,
    maxItems: 10,
  }),
  suggest('private-number', 'Private Number', 'A phone number outside office hours', { type: 'phoneNumber' }),
  suggest('resume', 'Resume', "The person's latest resume", { type: 'file' }),
  suggest('assistant-number', "Assistant's Number", 'The phone number of whoever keeps the diary', {
    type: 'phoneNumber',
  }),
  suggest('work-permit', 'Work Permit', 'Whether the person may work in the country, and on what terms', {
    type: 'picklist',
    options: choices({
      Citizen: 'not needed',
      'Permanent Resident': 'permanent',
      'Visa Holder': 'to be renewed',
    }),
  }),
  suggest('desired-position', 'Desired Position', 'What the person would like to do next', {
    type: 'text',
    min: 0,
    max: 100,
  }),
];
