import { createHmac, timingSafeEqual } from 'node:crypto';
import { jwtVerify, SignJWT } from 'jose';
import type { paths } from '../../src/core/api/paths.ts';
import type { CallerIdNumber } from '../../src/telephony/caller-ids.ts';
import type { Asks, Context, TeamContext } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { findCallerId } from './caller-ids.ts';

/** Rights of a window that has registered with the exchange. */
export interface DeviceRights {
  accountId: string;
  /** Whether incoming calls ring there. */
  rings?: boolean;
  /** Caller ID for which the device was made. */
  phoneNumberId?: string;
  /** Whether it may call from all numbers that were registered with Telnyx. */
  isTelnyx?: boolean;
}

export const mayCallFrom = (
  { phoneNumberId, isTelnyx }: DeviceRights,
  { $id, voipSystem }: CallerIdNumber,
): boolean => $id === phoneNumberId || (isTelnyx === true && voipSystem === 'telnyx');

const TOKEN_LIFETIME = '1h';
/** Time for which a token that has expired still lets a window hand over the sound of its ended calls, and nothing else. */
const LATEST_SOUND = '30d';

const keyOf = (store: Store) => Buffer.from(store.secret('device-tokens'), 'base64');

const issueToken = (store: Store, rights: DeviceRights): Promise<string> =>
  new SignJWT({ ...rights })
    .setProtectedHeader({ alg: 'HS256' })
    .setIssuedAt()
    .setExpirationTime(TOKEN_LIFETIME)
    .sign(keyOf(store));

/** Token for the device on which the account's incoming calls ring. */
export const issueInboundToken = ({ store, caller }: Context): Promise<string> =>
  issueToken(store, { accountId: caller.account.$id, rings: true });

/** Token for a device that calls from one of the member's numbers. */
export async function issueOutboundToken(context: TeamContext & Asks<'phoneNumberId'>): Promise<string> {
  const { $id: phoneNumberId } = findCallerId(context, context.query.get('phoneNumberId') ?? '');
  return issueToken(context.store, { accountId: context.caller.account.$id, phoneNumberId });
}

const sipPassword = (store: Store, accountId: string) =>
  createHmac('sha256', keyOf(store)).update(accountId).digest('base64url');

export const readSipCredentials = ({
  store,
  params,
}: Context<typeof paths.v1.accounts.telnyxSipCredentials>) => ({
  sipUsername: params.accountId,
  sipPassword: sipPassword(store, params.accountId),
});

/** Rights that a device's credentials give, and their end; undefined when they aren't good. */
export async function readCredentials(
  store: Store,
  credentials: string,
): Promise<(DeviceRights & { expiresAt?: number }) | undefined> {
  const [accountId = '', password = ''] = credentials.split(':');
  if (password) {
    const [given, wanted] = [password, sipPassword(store, accountId)].map((text) => Buffer.from(text));
    const isRight = given!.length === wanted!.length && timingSafeEqual(given!, wanted!);
    return isRight ? { accountId, isTelnyx: true } : undefined;
  }
  try {
    const { payload } = await jwtVerify<DeviceRights>(credentials, keyOf(store), {
      algorithms: ['HS256'],
      clockTolerance: LATEST_SOUND,
    });
    const expiresAt = (payload.exp ?? 0) * 1000;
    return expiresAt > Date.now() ? { ...payload, expiresAt } : { accountId: payload.accountId, expiresAt };
  } catch {
    return undefined;
  }
}
