import bowser from 'bowser';
import type { AccountSession } from '../../src/profile/account-sessions.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context } from '../server/routing.ts';
import { sessions } from '../server/sessions.ts';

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

/** Devices that are signed in to the caller's account: the current one first, then the latest. */
export function listSessions({ store, caller }: Context): { sessions: AccountSession[] } {
  const known = store
    .find(sessions, { accountId: caller.account.$id })
    .reverse()
    .map(({ $id, $createdAt, userAgent }) => ({
      $id,
      $createdAt,
      ...describe(userAgent),
      current: $id === caller.sessionId,
    }));
  return { sessions: known.sort((a, b) => Number(b.current) - Number(a.current)) };
}

/** Signs a device out. Its next request finds no session. */
export function endSession({ store, caller, params }: Context<'{accountId}/{sessionId}'>): void {
  const session = store.get(sessions, params.sessionId);
  if (session?.accountId !== caller.account.$id) throw new Refusal(404, 'session_not_found');
  store.remove(sessions, session.$id);
}
