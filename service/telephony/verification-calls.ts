import { randomInt } from 'node:crypto';
import { object, string } from 'yup';
import type { CallerIdNumber } from '../../src/telephony/caller-ids.ts';
import { ownNumberRules } from '../../src/telephony/own-number-rules.ts';
import { callerIds } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { reply, type Sends, type TeamContext } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { callerIdsOf, refuseTeamNumber } from './caller-ids.ts';

interface VerificationCall {
  teamId: string;
  accountId: string;
  phoneNumber: string;
  extension?: string;
  code: string;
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

function placeCall(
  { store, caller, params }: TeamContext,
  about: Pick<VerificationCall, 'phoneNumber' | 'extension' | 'scope'>,
): string {
  const who = { teamId: params.teamId, accountId: caller.account.$id };
  const code = String(randomInt(100_000)).padStart(5, '0');
  store.transaction(() => {
    // Only the latest call to a number counts.
    for (const { $id } of store.find(verificationCalls, { ...who, phoneNumber: about.phoneNumber })) {
      store.remove(verificationCalls, $id);
    }
    store.insert(verificationCalls, { ...who, ...about, code });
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

/** Takes the code that was typed on the phone. */
export function takeTypedCode(store: Store, callId: string, code: string): void {
  const call = store.get(verificationCalls, callId);
  if (!call?.scope || call.code !== code.trim()) throw wrongCode();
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
  const placed = store.first(verificationCalls, {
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
    if (mistakes < MOST_MISTAKES) store.update(verificationCalls, placed.$id, { mistakes });
    else store.remove(verificationCalls, placed.$id);
    throw wrongCode();
  }
  keepNumber(store, placed, { scope, voipSystem: 'telnyx' });
}
