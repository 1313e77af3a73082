import { randomInt } from 'node:crypto';
import { object, string } from 'yup';
import type { CallerIdNumber } from '../../src/telephony/caller-ids.ts';
import { ownNumberRules } from '../../src/telephony/own-number-rules.ts';
import { accounts, callerIds } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { missingPermission, reply, type Sends, type TeamContext } from '../server/routing.ts';
import { callerOf } from '../server/sessions.ts';
import { kind, type Store } from '../server/store.ts';
import { callerIdsOf, refuseTeamNumber } from './caller-ids.ts';

interface VerificationCall {
  teamId: string;
  accountId: string;
  phoneNumber: string;
  extension?: string;
  code: string;
  /** Whether its code counts no more: others were sent for it too often, or there was another call. */
  isOver: boolean;
  /** Number of wrong codes that were sent for it. */
  mistakes?: number;
  /**
   * Scope of the number once it is verified. A call without one reads the code out, and the scope is sent with
   * the code.
   */
  scope?: CallerIdNumber['scope'];
}

/** Calls by which members prove that a number is theirs; the outbox page shows them until they succeed. */
export const verificationCalls = kind<VerificationCall>('verification-calls');

const aScope = string<'team' | 'account'>().oneOf(['team', 'account']).required();

/** Member's earlier registration of the number, if there is one. */
function findRegistered({ store, caller, params }: TeamContext, phoneNumber: string, extension = '') {
  return callerIdsOf(store, params.teamId, caller.account.$id).find(
    (number) => number.value === phoneNumber && (number.extension ?? '') === extension,
  );
}

/** Time for which a code counts, and most calls that a member can have in it. More would let them guess one. */
const [LONGEST_WAIT_MS, MOST_CALLS] = [3_600_000, 10];

function removeOldCalls(store: Store): void {
  const latest = new Date(Date.now() - LONGEST_WAIT_MS).toISOString();
  for (const { $id, $createdAt } of store.find(verificationCalls)) {
    if ($createdAt < latest) store.remove(verificationCalls, $id);
  }
}

function placeCall(
  { store, caller, params }: TeamContext,
  about: Pick<VerificationCall, 'phoneNumber' | 'extension' | 'scope'>,
): string {
  const { teamId } = params;
  const accountId = caller.account.$id;
  const code = String(randomInt(100_000)).padStart(5, '0');
  store.transaction(() => {
    removeOldCalls(store);
    const recent = store.find(verificationCalls, { accountId });
    if (recent.length >= MOST_CALLS) throw new Refusal(429, 'too_many_requests');
    // Only the latest call to a number counts.
    for (const call of recent) {
      const isSame = call.teamId === teamId && call.phoneNumber === about.phoneNumber;
      if (isSame) store.update(verificationCalls, call.$id, { isOver: true });
    }
    store.insert(verificationCalls, { teamId, accountId, ...about, code, isOver: false });
  });
  return code;
}

/** Stores the number of a call that has succeeded, in place of its earlier registration. */
function keepNumber(
  store: Store,
  { $id, teamId, accountId, phoneNumber, extension }: VerificationCall & { $id: string },
  more: Pick<CallerIdNumber, 'scope' | 'voipSystem'>,
): void {
  store.transaction(() => {
    const own = { teamId, accountId, value: phoneNumber, type: 'callerId' } as const;
    for (const earlier of store.find(callerIds, own)) {
      if ((earlier.extension ?? '') === (extension ?? '')) store.remove(callerIds, earlier.$id);
    }
    store.insert(callerIds, { ...own, extension, ...more });
    store.remove(verificationCalls, $id);
  });
}

/** Number of wrong codes that end a call, so that none can be guessed. */
const MOST_MISTAKES = 5;

const wrongCode = () => new Refusal(400, 'invalid_or_expired_otp', 'This is not the code.');

const aCallerId = object({ ...ownNumberRules, scope: aScope });

/** Calls the number; the answer holds the code to type on the phone, or says why there is none. */
export async function registerCallerId(
  context: TeamContext & Sends<typeof aCallerId>,
): Promise<{ verificationCode: string } | { message: string }> {
  const about = await context.body(aCallerId);
  refuseTeamNumber(context, about.scope);
  const registered = findRegistered(context, about.phoneNumber, about.extension);
  // A number that was registered with Telnyx comes back from there.
  const isKept = registered && registered.voipSystem !== 'telnyx';
  if (isKept && (registered.scope === 'team' || about.scope === 'account')) {
    return { message: 'This number is already registered to the team' };
  }
  return { verificationCode: placeCall(context, about) };
}

/** Takes the code that was typed on the phone, if the member who had it called may still register the number. */
export function takeTypedCode(store: Store, callId: string, code: string): void {
  const call = store.get(verificationCalls, callId);
  if (!call?.scope || call.isOver || call.code !== code.trim()) throw wrongCode();
  const account = store.get(accounts, call.accountId);
  const needed = call.scope === 'team' ? '*' : 'settings:member.edit';
  if (!account || !callerOf(store, account).may(call.teamId, needed)) throw missingPermission();
  keepNumber(store, call, { scope: call.scope });
}

const aTelnyxNumber = object(ownNumberRules);

/** Calls the number, as Telnyx does, and reads a code out. */
export async function callWithCode(
  context: TeamContext & Sends<typeof aTelnyxNumber>,
): Promise<Response | undefined> {
  const about = await context.body(aTelnyxNumber);
  const registered = findRegistered(context, about.phoneNumber, about.extension);
  if (registered?.voipSystem === 'telnyx') return reply(201, {});
  placeCall(context, about);
}

const aCode = object({ ...ownNumberRules, scope: aScope, code: string().required() });

export async function submitCode(context: TeamContext & Sends<typeof aCode>): Promise<void> {
  const { store, caller, params, body } = context;
  const { phoneNumber, extension, code, scope } = await body(aCode);
  refuseTeamNumber(context, scope);
  removeOldCalls(store);
  const placed = store.first(verificationCalls, {
    isOver: false,
    teamId: params.teamId,
    accountId: caller.account.$id,
    phoneNumber,
  });
  const registered = findRegistered(context, phoneNumber, extension);
  // The answer to the first time may have been lost.
  if (!placed && registered?.voipSystem === 'telnyx' && registered.scope === scope) return;
  if (!placed || placed.scope) throw wrongCode();
  if (placed.code !== code) {
    const mistakes = (placed.mistakes ?? 0) + 1;
    store.update(verificationCalls, placed.$id, { mistakes, isOver: mistakes === MOST_MISTAKES });
    throw wrongCode();
  }
  keepNumber(store, placed, { scope, voipSystem: 'telnyx' });
}
