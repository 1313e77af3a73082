import type { Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';
import { connections, ownerOf } from './team-integrations.ts';
import { TRACKING_SYSTEM, type TrackingRecord, trackingRecords } from './tracking-system.ts';

const CANDIDATES = [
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
];
const CONTACTS = [
  'Ewan Fraser (Tidewater Energy)',
  'Caroline Voss (Northwind Freight)',
  'Diego Santos (Lumen Health)',
  'Helen Park (Brightline Bank)',
  'Tobias Lang (Alpenwerk)',
  'Rosa Marino (Casa Verde Foods)',
  'Peter Nyström (Polaris Robotics)',
  'Anita Shah (Kestrel Insurance)',
];
const JOBS = [
  'Lead Data Engineer, Tidewater Energy',
  'Head of Finance, Casa Verde Foods',
  'Senior Product Designer, Lumen Health',
  'Plant Manager, Alpenwerk',
  'Staff Software Engineer, Polaris Robotics',
  'Claims Operations Lead, Kestrel Insurance',
  'Risk Analyst, Brightline Bank',
];

const mailOf = (name: string) =>
  `${name
    .replace(/ \(.*/, '')
    .normalize('NFD')
    .replace(/[^\w ]/g, '')
    .toLowerCase()
    .replace(' ', '.')}@mail.example`;

export type SampleRecords = Record<TrackingRecord['type'], TrackingRecord[]>;

/** Outside systems of the sample team. Two of them need attention. */
const SYSTEMS = [
  { key: TRACKING_SYSTEM },
  { key: 'googleCalendar' },
  { key: 'threeCXTeam' },
  { key: 'greenhouse', status: 'error' },
  { key: 'hubspot', status: 'configuration_pending' },
] as const;

/** Connects the systems, and fills the applicant-tracking system with people and open positions. */
export function connectSampleSystems(store: Store, { teamId, accountId }: Member): SampleRecords {
  for (const system of SYSTEMS) {
    store.insert(connections, { teamId, ...ownerOf(system.key, accountId), ...system });
  }
  const make = (type: TrackingRecord['type'], names: string[], firstNumber: number) =>
    names.map((name, index) =>
      store.insert(trackingRecords, {
        teamId,
        type,
        number: String(firstNumber + index * 7),
        name,
        emails: type === 'job' ? [] : [mailOf(name)],
        phoneNumbers:
          type === 'job'
            ? []
            : [`+1617555${String(100 + index + (type === 'contact' ? 50 : 0)).padStart(4, '0')}`],
      }),
    );
  return {
    candidate: make('candidate', CANDIDATES, 20417),
    contact: make('contact', CONTACTS, 3108),
    job: make('job', JOBS, 811),
  };
}
