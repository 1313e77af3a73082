import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import { getMeetingTypeScope } from '../../src/meeting-types/type-rules.ts';
import { Refusal } from '../server/refusal.ts';
import { type Access, type Context, member, missingPermission } from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import type { Store, Stored } from '../server/store.ts';
import { meetingTypes, type StoredType } from './meeting-types.ts';

type TypeAction = Parameters<typeof getMeetingTypeScope>[0];

export function mayWithType(
  caller: Caller,
  action: TypeAction,
  { teamId, createdBy }: Pick<StoredType, 'teamId' | 'createdBy'>,
): boolean {
  return caller.may(teamId, getMeetingTypeScope(action, createdBy, caller.account.$id));
}

/**
 * Whether the caller may see the type. Colleagues' personal types count, since they name the colleagues'
 * meetings.
 */
function isVisible(caller: Caller, { teamId, scope, createdBy }: StoredType): boolean {
  const isOwn = createdBy === caller.account.$id;
  return scope === 'team' || isOwn || caller.may(teamId, 'meeting-types.view_team');
}

/** A type of the team that the caller may see. */
export function findType(
  store: Store,
  caller: Caller,
  { teamId, meetingTypeId = '' }: Record<string, string>,
): StoredType & Stored {
  const type = store.get(meetingTypes, meetingTypeId);
  if (!type || type.teamId !== teamId || !isVisible(caller, type))
    throw new Refusal(404, 'meeting_type_not_found');
  return type;
}

type FoundType = { type: StoredType & Stored };

const mayDo =
  (action?: TypeAction): Access<FoundType> =>
  (context) => {
    member(context);
    const type = findType(context.store, context.caller, context.params);
    if (action && !mayWithType(context.caller, action, type)) throw missingPermission();
    return { type };
  };

/** Access to the meeting type in the path, which the answer gets as `type`. */
export const mayViewType = mayDo();
export const mayEditType = mayDo('edit');
export const mayDeleteType = mayDo('delete');

export type TypeContext = Context<'{teamId}/{meetingTypeId}'> & FoundType;

/** Whether the caller may change the type's scope. Only its maker can take it back from the team. */
export function mayChangeScope(caller: Caller, type: StoredType, scope: MeetingType['scope']): boolean {
  if (scope === type.scope) return true;
  if (scope === 'account') return type.createdBy === caller.account.$id;
  return caller.may(type.teamId, 'meeting-types:team-wide.edit');
}
