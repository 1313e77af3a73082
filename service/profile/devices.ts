import bowser from 'bowser';
import type { AccountSession } from '../../src/profile/account-sessions.ts';
import { findAll, replyLong } from '../server/read-long-lists.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context } from '../server/routing.ts';
import { sessionList, sessions } from '../server/sessions.ts';

const DEVICE_TYPES: Record<string, string> = {
  mobile: 'smartphone',
  tablet: 'tablet',
  desktop: 'computer',
};

/** Names for computers by system, since browsers don't tell a computer's model. */
const COMPUTERS: Record<string, string> = {
  macOS: 'Mac',
  Windows: 'Windows PC',
  Linux: 'Linux PC',
  'Chrome OS': 'Chromebook',
};

/** Description of a device, as far as its browser tells. */
function describe(userAgent: string): Partial<AccountSession> {
  if (!userAgent) return {};
  const { browser, os, platform } = bowser.parse(userAgent);
  return {
    deviceType: DEVICE_TYPES[platform.type ?? ''],
    deviceBrand: platform.vendor,
    deviceModel: platform.model ?? COMPUTERS[os.name ?? ''],
    // The desktop application shows up as a browser of its own.
    clientName: browser.name === 'Electron' ? 'Noterra' : browser.name || undefined,
  };
}

type SignedIn = Pick<Context, 'store' | 'caller'>;

/** The device that asks, unless it was signed out meanwhile. */
export function readCurrentSession({ store, caller }: SignedIn): AccountSession | undefined {
  const session = store.get(sessions, caller.sessionId);
  if (!session) return undefined;
  const { $id, $createdAt, userAgent } = session;
  return { $id, $createdAt, ...describe(userAgent), current: true };
}

/** Devices that are signed in to the caller's account: the current one first, then the latest. */
export const listSessions = (context: SignedIn) => replyLong(() => readSessions(context));

async function readSessions(context: SignedIn) {
  const { store, caller } = context;
  const current = readCurrentSession(context) ?? [];
  const known = await findAll(
    store,
    sessionList,
    [['accountId = ?', caller.account.$id]],
    'createdAt, place',
  );
  const others = known.filter(({ $id }) => $id !== caller.sessionId).reverse();
  // Most say the same of themselves, and to read that takes long.
  const devices = new Map<string, Partial<AccountSession>>();
  const toSession = ({ $id, $createdAt, userAgent }: (typeof known)[number]): AccountSession => {
    const device = devices.get(userAgent) ?? describe(userAgent);
    devices.set(userAgent, device);
    return { $id, $createdAt, ...device, current: false };
  };
  return { sessions: [current, others.map(toSession)].flat() };
}

/** Signs a device out. Its next request finds no session. */
export function endSession({ store, caller, params }: Context<'{accountId}/{sessionId}'>): void {
  const session = store.get(sessions, params.sessionId);
  if (session?.accountId !== caller.account.$id) throw new Refusal(404, 'session_not_found');
  store.remove(sessions, session.$id);
}
