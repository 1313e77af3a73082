import { createHmac, timingSafeEqual } from 'node:crypto';
import { jwtVerify, SignJWT } from 'jose';
import type { paths } from '../../src/core/api/paths.ts';
import type { CallerIdNumber } from '../../src/telephony/caller-ids.ts';
import type { Asks, Context, TeamContext } from '../server/routing.ts';
import { sessions } from '../server/sessions.ts';
import type { Store } from '../server/store.ts';
import { findCallerId } from './caller-ids.ts';

/** Rights of a window that has registered with the exchange. */
export interface DeviceRights {
  accountId: string;
  /** Session in which they were given. */
  sessionId: string;
  /** End of a token, as `Date.now()` tells the time. */
  expiresAt?: number;
  /** Whether incoming calls ring there. */
  rings?: boolean;
  /** Caller ID for which the device was made. */
  phoneNumberId?: string;
  /** Whether it may call from all numbers that were registered with Telnyx. */
  isTelnyx?: boolean;
}

/** Whether the session goes on in which a window got its rights. */
export const isSignedIn = (store: Store, { accountId, sessionId }: DeviceRights): boolean =>
  store.get(sessions, sessionId)?.accountId === accountId;

/**
 * Whether a window still rings and calls. With its token or its session, all of its rights end but that to hand over the sound
 * of its calls.
 */
export const isInService = (store: Store, rights: DeviceRights): boolean =>
  Date.now() < (rights.expiresAt ?? Number.POSITIVE_INFINITY) && isSignedIn(store, rights);

export const mayCallFrom = (
  { phoneNumberId, isTelnyx }: DeviceRights,
  { $id, voipSystem }: CallerIdNumber,
): boolean => $id === phoneNumberId || (isTelnyx === true && voipSystem === 'telnyx');

const TOKEN_LIFETIME = '1h';
/** Time for which a token that has expired still lets a window hand over the sound of its ended calls, and nothing else. */
const LATEST_SOUND = '30d';

const keyOf = (store: Store) => Buffer.from(store.secret('device-tokens'), 'base64');

const issueToken = (
  { store, caller }: Context,
  rights: Pick<DeviceRights, 'rings' | 'phoneNumberId'>,
): Promise<string> =>
  new SignJWT({ accountId: caller.account.$id, sessionId: caller.sessionId, ...rights })
    .setProtectedHeader({ alg: 'HS256' })
    .setIssuedAt()
    .setExpirationTime(TOKEN_LIFETIME)
    .sign(keyOf(store));

/** Token for the device on which the account's incoming calls ring. */
export const issueInboundToken = (context: Context): Promise<string> => issueToken(context, { rings: true });

/** Token for a device that calls from one of the member's numbers. */
export async function issueOutboundToken(context: TeamContext & Asks<'phoneNumberId'>): Promise<string> {
  const { $id: phoneNumberId } = findCallerId(context, context.query.get('phoneNumberId') ?? '');
  return issueToken(context, { phoneNumberId });
}

/** Signature, a point, and the session's id. Passwords from before an update have the signature alone. */
const sipPassword = (store: Store, accountId: string, sessionId = '') =>
  [
    createHmac('sha256', keyOf(store))
      .update(accountId + sessionId)
      .digest('base64url'),
    sessionId,
  ]
    .filter(Boolean)
    .join('.');

export const readSipCredentials = ({
  store,
  caller,
  params,
}: Context<typeof paths.v1.accounts.telnyxSipCredentials>) => ({
  sipUsername: params.accountId,
  sipPassword: sipPassword(store, params.accountId, caller.sessionId),
});

/** Rights that a device's credentials give; undefined when they aren't good. */
export async function readCredentials(store: Store, credentials: string): Promise<DeviceRights | undefined> {
  const [accountId = '', password = ''] = credentials.split(':');
  if (password) {
    const [, sessionId = ''] = password.split('.');
    const [given, wanted] = [password, sipPassword(store, accountId, sessionId)].map((text) =>
      Buffer.from(text),
    );
    const isRight = given!.length === wanted!.length && timingSafeEqual(given!, wanted!);
    return isRight ? { accountId, sessionId, isTelnyx: true } : undefined;
  }
  try {
    const { payload } = await jwtVerify<DeviceRights>(credentials, keyOf(store), {
      algorithms: ['HS256'],
      clockTolerance: LATEST_SOUND,
    });
    return { ...payload, sessionId: payload.sessionId ?? '', expiresAt: (payload.exp ?? 0) * 1000 };
  } catch {
    return undefined;
  }
}
