import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import type { Caller } from '../server/sessions.ts';
import { kind, type Store, type Stored } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';

export const meetingTypes = kind<Omit<MeetingType, keyof Stored> & { teamId: string; position: number }>(
  'meeting-types',
);

/** Makes a published meeting type for the whole team; what is given takes the place of the usual values. */
export function makeMeetingType(
  store: Store,
  creator: Member,
  type: Partial<MeetingType> & { name: string },
) {
  const { teamId, accountId } = creator;
  return store.insert(meetingTypes, {
    teamId,
    position: store.find(meetingTypes, { teamId }).length,
    scope: 'team',
    status: 'published',
    disabled: false,
    default: false,
    createdBy: accountId,
    activityType: null,
    noteDestination: null,
    autoLinkContact: true,
    script: null,
    noteTemplate: null,
    documentTemplates: [],
    scorecard: null,
    ...type,
  });
}

/** The team's types and the caller's own, in the order that the team gave them. */
export function typesFor(store: Store, caller: Caller, teamId: string) {
  return store
    .find(meetingTypes, { teamId })
    .filter(({ scope, createdBy }) => scope === 'team' || createdBy === caller.account.$id)
    .sort((a, b) => a.position - b.position);
}

/** Whether members may choose the type for a meeting. */
export const isOffered = ({ status, disabled }: Pick<MeetingType, 'status' | 'disabled'>) =>
  status === 'published' && !disabled;
