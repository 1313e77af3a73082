import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import { reorderAmong } from '../../src/meeting-types/type-rules.ts';
import type { Caller } from '../server/sessions.ts';
import { kind, type Store, type Stored } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';

export type StoredType = Omit<MeetingType, keyof Stored> & { teamId: string };

export const meetingTypes = kind<StoredType>('meeting-types', { mostOfTeam: 5_000_000 });

/** Order of a team's types, by their ids; the record's id is the team's. */
const typeOrder = kind<{ ids: string[] }>('meeting-type-order');

const EMPTY_TYPE = {
  scope: 'team',
  status: 'published',
  disabled: false,
  default: false,
  activityType: null,
  noteDestination: null,
  autoLinkContact: true,
  script: null,
  noteTemplate: null,
  documentTemplates: [],
  scorecard: null,
} satisfies Partial<MeetingType>;

/** Makes a meeting type. Unless told otherwise it is published, for the whole team. */
export function makeMeetingType(
  store: Store,
  { teamId, accountId }: Pick<Member, 'teamId' | 'accountId'>,
  type: Partial<MeetingType> & { name: string },
) {
  return store.transaction(() => {
    const ids = typesOfTeam(store, teamId).map(({ $id }) => $id);
    const made = store.insert(meetingTypes, { ...EMPTY_TYPE, createdBy: accountId, ...type, teamId });
    store.save(typeOrder, teamId, { ids: [...ids, made.$id] });
    return made;
  });
}

/** All types of a team in the team's order, also those that only their makers see. */
export function typesOfTeam(store: Store, teamId: string) {
  const ids = store.get(typeOrder, teamId)?.ids ?? [];
  const places = new Map(ids.map((id, place) => [id, place]));
  const placeOf = ({ $id }: Stored) => places.get($id) ?? ids.length;
  return store.find(meetingTypes, { teamId }).sort((a, b) => placeOf(a) - placeOf(b));
}

/** Changes the order of the team's types. Types that aren't named keep their places. */
export function reorderTypes(store: Store, teamId: string, wanted: string[]): void {
  store.transaction(() => {
    const ids = typesOfTeam(store, teamId).map(({ $id }) => $id);
    store.save(typeOrder, teamId, { ids: reorderAmong(ids, wanted) });
  });
}

/** Types that the caller can use: the team's and the caller's own. */
export const typesFor = (store: Store, caller: Pick<Caller, 'account'>, teamId: string) =>
  typesOfTeam(store, teamId).filter(
    ({ scope, createdBy }) => scope === 'team' || createdBy === caller.account.$id,
  );

/** Whether members may choose the type for a meeting. */
export const isOffered = ({ status, disabled }: Pick<MeetingType, 'status' | 'disabled'>) =>
  status === 'published' && !disabled;
