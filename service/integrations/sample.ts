import type { Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';
import { fillTrackingSystem, type NewRecords } from './fill-tracking-system.ts';
import { connections, ownerOf } from './team-integrations.ts';

/** Outside systems of the sample team. Two of them need attention. */
const SYSTEMS = [
  { key: 'bullhorn' },
  { key: 'googleCalendar' },
  { key: 'threeCXTeam' },
  { key: 'greenhouse', status: 'error' },
  { key: 'hubspot', status: 'configuration_pending' },
] as const;

/** Connects the systems, and gives the records of the applicant-tracking system. */
export function connectSampleSystems(store: Store, { teamId, accountId }: Member): NewRecords {
  for (const system of SYSTEMS) {
    store.insert(connections, { teamId, ...ownerOf(system.key, accountId), ...system });
  }
  return fillTrackingSystem(store, teamId, 'bullhorn');
}
