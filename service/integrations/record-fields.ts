import type { FieldSchema, RecordField } from '../../src/fields/fields.ts';
import { kind } from '../server/store.ts';
import type { Change, Values } from './record-changes.ts';
import type { TrackingRecord } from './tracking-system.ts';

/** Field values of the connected system's records; each has one record here. */
export const recordValues = kind<{ teamId: string; contactId: string; values: Values }>('record-values');

/** Changes of these values, in their order. */
export const recordChanges = kind<Change & { teamId: string; contactId: string }>('written-fields');

const field = (id: string, type: RecordField['type'], schema: FieldSchema): RecordField => ({
  id,
  type,
  schema,
});
const optional = (description: string): FieldSchema => ({ description, nullable: true });
const oneOf = (description: string, ...names: string[]): FieldSchema => ({
  ...optional(description),
  options: names.map((label) => ({ label, value: label.toLowerCase().replace(/\W+/g, '-') })),
});

const CURRENCY = {
  enum: 'USD EUR GBP CHF CAD AUD NZD SGD HKD SEK NOK DKK PLN INR ZAR AED'.split(' '),
};
const money = (description: string): FieldSchema => ({
  ...optional(description),
  properties: { currency: CURRENCY },
});
const salary = (description: string): FieldSchema => ({
  ...optional(description),
  properties: { currency: CURRENCY, timeframe: { enum: ['yearly', 'monthly', 'daily', 'hourly'] } },
});

const SKILLS = ['Python', 'Java', 'SQL', 'Spark', 'Airflow', 'Snowflake', 'Figma', 'Accounting', 'Sales'];

/** Fields of each kind of record, as the system defines them. */
export const RECORD_FIELDS: Record<TrackingRecord['type'], RecordField[]> = {
  candidate: [
    field('occupation', 'text', { description: 'Job Title' }),
    field('status', 'select', {
      ...oneOf('Status', 'Active', 'Passive', 'Placed', 'Do not contact'),
      nullable: false,
    }),
    field('salary', 'salary', salary('Current Salary')),
    field('desiredSalary', 'salary', salary('Desired Salary')),
    field('dayRate', 'money', money('Day Rate')),
    field('noticePeriod', 'text', optional('Notice Period')),
    field('dateAvailable', 'text', optional('Available to Start')),
    field('experience', 'number', optional('Years of Experience')),
    field('skills', 'multi-select', oneOf('Skills', ...SKILLS)),
    field('willRelocate', 'boolean', optional('Willing to Relocate')),
    field('comments', 'text', { ...optional('General Comments'), isAddedTo: true }),
  ],
  contact: [
    field('occupation', 'text', { description: 'Job Title' }),
    field('status', 'select', { ...oneOf('Status', 'Prospect', 'Client', 'Former client'), nullable: false }),
    field('salaryLow', 'salary', salary('Pays from')),
    field('salaryHigh', 'salary', salary('Pays up to')),
    field('fee', 'money', money('Fixed Fee')),
    field('startDate', 'text', optional('Needs Somebody to Start')),
    field('openPositions', 'number', optional('Open Positions')),
    field('hiresFor', 'multi-select', oneOf('Hires for', ...SKILLS)),
    field('decides', 'boolean', optional('Decides on Offers')),
  ],
  job: [],
};

const isOneOf = (allowed: unknown[] | undefined, value: unknown) => allowed?.includes(value) ?? false;

/** Whether the system accepts the value for the field. */
export function fits({ type, schema }: RecordField, value: unknown): boolean {
  if (value === null) return schema.nullable ?? false;
  const options = schema.options?.map((option) => option.value) ?? schema.enum;
  switch (type) {
    case 'text':
      return typeof value === 'string' && (value !== '' || (schema.nullable ?? false));
    case 'number':
      return Number.isFinite(value);
    case 'boolean':
      return typeof value === 'boolean';
    case 'select':
      return isOneOf(options, value);
    case 'multi-select':
      return Array.isArray(value) && value.every((one) => isOneOf(options, one));
    case 'money':
    case 'salary': {
      const { amount, currency, timeframe } = value as Record<string, unknown>;
      const { properties } = schema;
      return (
        Number.isFinite(amount) &&
        isOneOf(properties?.currency.enum, currency) &&
        (type === 'money' || isOneOf(properties?.timeframe?.enum, timeframe))
      );
    }
  }
}
