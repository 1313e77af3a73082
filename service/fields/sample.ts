import type { FieldValue } from '../../src/fields/fields.ts';
import { contactIdOf, type TrackingRecord, trackingRecords } from '../integrations/tracking-system.ts';
import type { Store } from '../server/store.ts';
import { recordValues } from './record-fields.ts';

const yearly = (amount: number) => ({ amount, currency: 'USD', timeframe: 'yearly' });

/** Field values that a recruiter's records usually have. */
const USUAL: Record<TrackingRecord['type'], Record<string, FieldValue>> = {
  candidate: { occupation: 'Consultant', status: 'passive', salary: yearly(120_000), willRelocate: false },
  contact: { occupation: 'Head of Department', status: 'client', openPositions: 1, decides: true },
  job: {},
};

const OF_PERSONS: Record<string, Record<string, FieldValue>> = {
  'Daniel Brooks': {
    occupation: 'Data Engineer',
    status: 'active',
    salary: yearly(140_000),
    desiredSalary: yearly(160_000),
    noticePeriod: 'Two weeks',
    experience: 8,
    skills: ['python', 'sql'],
    comments: 'Met at the data conference in Boston; prefers to be called after two in the afternoon.',
  },
  'Ewan Fraser (Tidewater Energy)': {
    occupation: 'Head of Platform',
    salaryHigh: yearly(175_000),
    fee: { amount: 25_000, currency: 'USD' },
    hiresFor: ['python', 'spark'],
  },
};

/** Fills the fields of the sample team's records, so that there is something to correct. */
export function fillSampleRecords(store: Store, teamId: string): void {
  for (const record of store.find(trackingRecords, { teamId })) {
    const values = { ...USUAL[record.type], ...OF_PERSONS[record.name] };
    store.insert(recordValues, { teamId, contactId: contactIdOf(record), values, decided: {} });
  }
}
