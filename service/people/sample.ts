import { readFileSync } from 'node:fs';
import path from 'node:path';
import { subHours } from 'date-fns/subHours';
import type { NewRecords } from '../integrations/fill-tracking-system.ts';
import { newId } from '../server/ids.ts';
import type { Service } from '../server/routing.ts';
import { documentFile } from './documents.ts';
import { contentOfRecord, splitName } from './held-with.ts';
import { saveFields } from './person-fields.ts';
import { changePerson, makePerson, persons } from './persons.ts';
import { SUGGESTED_FIELDS } from './suggested-fields.ts';

/** Clients' employees who attend meetings but have no record in the tracking system. */
export const SAMPLE_GUESTS = [
  'Amelia Whitfield',
  'Bruno Costa',
  'Camille Moreau',
  'Dmitri Volkov',
  'Esther Adeyemi',
  'Frederik Nygaard',
  'Gianna Ricci',
  'Harold Finch-Montgomery',
  'Imani Walker',
  'Jasper de Vries',
  'Keiko Yamamoto',
  'Liam O’Sullivan',
  'Maria-Theresia von Hohenberg',
  'Nadia Karimi',
  'Oscar Lindgren',
  'Paula Jiménez',
  'Quentin Blake',
  'Renata Kowalska',
].map((name) => ({ name, email: `${name.split(' ')[0]?.toLowerCase()}@clients.example` }));

const EMPLOYERS = ['Meridian Logistics', 'Halden Pharma', 'Copperfield & Sons', 'Nimbus Software'];

/** Field values of the index-th candidate. Some have more than others, as in real teams. */
function valuesOf(index: number): Record<string, string> {
  const now = new Date();
  // Noon, as for every day that is stored without a time.
  const start = new Date(Date.UTC(now.getFullYear(), now.getMonth() + 1 + (index % 4), 1, 12));
  const values = {
    'current-employer': EMPLOYERS[index % EMPLOYERS.length]!,
    'expected-salary': `${index % 5 === 4 ? 'EUR' : 'USD'} ${170_000 - 5000 * (index % 9)}`,
    'years-of-experience': String(4 + (index % 12)),
    'willing-to-relocate': String(index % 3 === 0),
    'available-from': start.toISOString(),
    'notice-period': ['30 days', '14 days', '90 days'][index % 3]!,
    languages: JSON.stringify(index % 2 ? ['English'] : ['English', 'German', 'Spanish']),
    skills: JSON.stringify(['Python', 'Spark', 'Airflow', 'Snowflake'].slice(0, 1 + (index % 4))),
    'private-number': `+1781555${String(100 + index).padStart(4, '0')}`,
  };
  return Object.fromEntries(Object.entries(values).slice(0, 9 - (index % 6)));
}

const RESUME = path.join(import.meta.dirname, '../meetings/sample-attachments/resume.pdf');

/** Makes the sample team's persons and its fields for them. */
export async function makeSamplePeople(
  { store, files }: Pick<Service, 'store' | 'files'>,
  teamId: string,
  { candidate, contact }: NewRecords,
): Promise<void> {
  const now = new Date();
  const changedFor = (index: number) => ({ $updatedAt: subHours(now, 3 + index * 29).toISOString() });
  saveFields(store, teamId, SUGGESTED_FIELDS.slice(0, 10));
  for (const [index, record] of [...candidate, ...contact].entries()) {
    const known = contentOfRecord(record);
    // Some persons have a private address too, and some are also clients.
    const privately = { value: `${known.lastName.toLowerCase()}@home.example`, type: 'other' };
    makePerson(store, teamId, {
      ...known,
      tags: index % 9 === 0 ? [...known.tags, 'client'] : known.tags,
      emails: index % 4 === 0 ? [...known.emails, privately] : known.emails,
      values: record.type === 'candidate' ? valuesOf(index) : {},
      ...changedFor(index),
    });
  }
  for (const [index, { name, email }] of SAMPLE_GUESTS.entries()) {
    makePerson(store, teamId, {
      ...splitName(name),
      tags: ['client'],
      emails: [{ value: email, type: 'work' }],
      phoneNumbers: index % 3 === 0 ? [] : [{ value: `+4420794600${10 + index}`, type: 'work' }],
      ...changedFor(index * 2),
    });
  }
  const [daniel] = store.find(persons, { teamId, lastName: 'Brooks' });
  if (!daniel) return;
  const resume = { $id: newId(), fieldKey: 'resume', filename: 'Daniel Brooks - Resume.pdf' };
  await files.write(documentFile(daniel.$id, resume.$id), readFileSync(RESUME));
  changePerson(store, daniel.$id, () => ({ documents: [resume] }));
}
