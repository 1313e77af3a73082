/*
 * Invents the people and open positions of a team's tracking system when it is connected. Each
 * name becomes a stored record, and its field values are stored separately under the contact id
 * derived from that record. The number of systems the team already has records of shifts both
 * names and phone numbers, so that a second system differs from the first. Connecting a system
 * again adds nothing.
 */
import type { FieldValue } from '../../src/fields/fields.ts';
import { findPart } from '../../src/integrations/integration-catalog.ts';
import type { Store } from '../server/store.ts';
import { recordValues } from './record-fields.ts';
import { contactIdOf, type TrackingRecord, trackingRecords } from './tracking-system.ts';

type RecordType = TrackingRecord['type'];

const NAMES: Record<RecordType, string[]> = {
  candidate: [
    'Daniel Brooks',
    'Amara Osei',
    'Lucas Ferreira',
    'Hannah Weiss',
    'Ravi Menon',
    'Chloe Dubois',
    'Mateo Alvarez',
    'Ingrid Solberg',
    'Jonas Keller',
    'Leila Haddad',
    'Owen Gallagher',
    'Yuki Tanaka',
    'Sara Lindholm',
    'Victor Petrov',
    'Naomi Clarke',
    'Elias Berg',
    'Fatima Rahman',
    'Theo Laurent',
    'Grace Mbeki',
    'Noah Steiner',
  ],
  contact: [
    'Ewan Fraser (Tidewater Energy)',
    'Caroline Voss (Northwind Freight)',
    'Diego Santos (Lumen Health)',
    'Helen Park (Brightline Bank)',
    'Tobias Lang (Alpenwerk)',
    'Rosa Marino (Casa Verde Foods)',
    'Peter Nyström (Polaris Robotics)',
    'Anita Shah (Kestrel Insurance)',
  ],
  job: [
    'Lead Data Engineer, Tidewater Energy',
    'Head of Finance, Casa Verde Foods',
    'Senior Product Designer, Lumen Health',
    'Plant Manager, Alpenwerk',
    'Staff Software Engineer, Polaris Robotics',
    'Claims Operations Lead, Kestrel Insurance',
    'Risk Analyst, Brightline Bank',
  ],
};

/**
 * Record numbers count up from here in steps of 7, so the third candidate gets 20417 + 14 = 20431.
 * They start anew for each system, so a number alone does not identify a record.
 */
const FIRST_NUMBERS: Record<RecordType, number> = { candidate: 20417, contact: 3108, job: 811 };

const yearly = (amount: number) => ({ amount, currency: 'USD', timeframe: 'yearly' });

/** Field values that a recruiter's records usually have. */
const USUAL: Record<RecordType, Record<string, FieldValue>> = {
  candidate: { occupation: 'Consultant', status: 'passive', salary: yearly(120_000), willRelocate: false },
  contact: { occupation: 'Head of Department', status: 'client', openPositions: 1, decides: true },
  job: {},
};

/**
 * Looked up by the exact full name, including any company in brackets. Renaming somebody in
 * `NAMES` without doing so here leaves that person with the usual values only.
 */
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

export const mailOf = (name: string) =>
  `${name
    .replace(/ \(.*/, '')
    .normalize('NFD')
    .replace(/[^\w ]/g, '')
    .toLowerCase()
    .replace(' ', '.')}@mail.example`;

/** Names with another second half each: a team's further systems know other people than its first. */
function mixNames(names: string[], shift: number): string[] {
  // Splits after the last comma for jobs, otherwise after the first word. A name with neither a
  // comma nor a space would not match, and the call would throw.
  const halves = names.map((name) => /^(.*, |\S+ )(.*)$/.exec(name)!.slice(1) as [string, string]);
  // A shift of 0 returns the names unchanged. With 1, "Daniel Brooks" takes the next second half
  // and becomes "Daniel Osei"; the last name wraps round to the first.
  return halves.map(([first], index) => first + halves[(index + shift) % halves.length]![1]);
}

export type NewRecords = Record<RecordType, TrackingRecord[]>;

/**
 * Gives a newly connected tracking system its people and open positions, with field values to correct. Other systems
 * have none.
 */
export function fillTrackingSystem(store: Store, teamId: string, system: string): NewRecords {
  const known = new Set(store.find(trackingRecords, { teamId }).map((record) => record.system));
  const made: NewRecords = { candidate: [], contact: [], job: [] };
  // Leaves before anything is stored, so the caller gets three empty lists.
  if (known.has(system) || findPart(system)?.category !== 'tracking') return made;
  for (const type of ['candidate', 'contact', 'job'] as const) {
    for (const [index, name] of mixNames(NAMES[type], known.size).entries()) {
      // Keeps phone numbers apart: the first system's candidates get 100 to 119 and its contacts
      // 150 to 157, the second system's start at 300 and 350. More than 50 candidates would run
      // into the contacts.
      const line = 100 + index + (type === 'contact' ? 50 : 0) + known.size * 200;
      const isPerson = type !== 'job';
      const record = store.insert(trackingRecords, {
        teamId,
        system,
        type,
        number: String(FIRST_NUMBERS[type] + index * 7),
        name,
        emails: isPerson ? [mailOf(name)] : [],
        phoneNumbers: isPerson ? [`+1617555${String(line).padStart(4, '0')}`] : [],
      });
      // Personal values win over the usual ones field by field: Ewan Fraser gets his own
      // occupation but keeps the status "client". Mixed names have no entry and get the usual
      // values.
      const values = { ...USUAL[type], ...OF_PERSONS[name] };
      // Comes after the record is stored, since the contact id is made from it. Jobs get an entry
      // too, with no values.
      store.insert(recordValues, { teamId, contactId: contactIdOf(record), values });
      made[type].push(record);
    }
  }
  return made;
}
