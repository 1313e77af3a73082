import { array, object, string } from 'yup';
import type { Meeting, Presser } from '../../src/meetings/meeting.ts';
import type { OtherTalking } from '../../src/meetings/meeting-details.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { accounts, nameOf } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context } from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import type { Store, Stored } from '../server/store.ts';
import { type FeedingSource, feedingSources, leavingCalls } from './feeding-sources.ts';
import { mayBeRecording } from './held-meetings.ts';

type Asking = Pick<Context, 'store'> & { caller: Pick<Caller, 'account'> };

/** Whether a member may be talking by this source: into their microphone, on the phone, or where they have sent a bot. */
function isFeeding(store: Store, meeting: Meeting, source: FeedingSource & Stored): boolean {
  const { $id, type, accountId, details } = source;
  // Nobody else records into a private meeting. Calls into it end a moment later.
  if (type === 'local') return !meeting.private && mayBeRecording(meeting.$id, accountId);
  const { callId } = details;
  return typeof callId === 'string'
    ? !store.get(leavingCalls, callId)
    : $id === meeting.activeSource?.sourceId;
}

/** Colleagues of the caller who may be talking in a live meeting, with each kind of source by which they do. */
export function othersTalking({ store, caller }: Asking, meeting: Meeting): OtherTalking[] {
  if (!isLive(meeting)) return [];
  const talking = store
    .find(feedingSources, { meetingId: meeting.$id })
    .filter((source) => source.accountId !== caller.account.$id && isFeeding(store, meeting, source));
  const each = new Map(talking.map(({ accountId, type }) => [`${type} ${accountId}`, { accountId, type }]));
  return [...each.values()].flatMap(({ accountId, type }) => {
    const account = store.get(accounts, accountId);
    return account ? { accountId, name: nameOf(account), type } : [];
  });
}

/** Body of a request that may interrupt colleagues: the accounts of those whom its member was told of. */
export const anInterruption = object({ interrupts: array().of(string().required()).default([]) });

/**
 * Refuses a press that would interrupt a colleague of whom its member wasn't told. Whoever names nobody, as other programs and
 * pages of earlier versions do, interrupts nobody. Asked in the moment in which the press takes effect.
 */
export function refuseUntold(
  asking: Asking,
  meeting: Meeting,
  interrupts: string[],
  isInterrupted: (other: OtherTalking) => boolean = () => true,
): void {
  const others = othersTalking(asking, meeting).filter(isInterrupted);
  if (others.some(({ accountId }) => !interrupts.includes(accountId)))
    throw new Refusal(409, 'others_talking');
}

/** The caller, as others learn by whose press something has ended. */
export const presserOf = ({ caller: { account } }: Pick<Context, 'caller'>): Presser => ({
  accountId: account.$id,
  name: nameOf(account),
});
