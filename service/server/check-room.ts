import { Refusal } from './refusal.ts';
import { isEqual, type Kind, type Store } from './store.ts';

/** Refuses records of which a team would have too many: all of them are looked at for each meeting, or listed at once. */
export function checkRoom(
  store: Store,
  kind: Kind<{ teamId: string }>,
  teamId: string,
  most: number,
  added = 1,
): void {
  if (store.count(kind, [isEqual('teamId', teamId)]) + added > most) throw new Refusal(409, 'team_is_full');
}
