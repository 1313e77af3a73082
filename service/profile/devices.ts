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

/** Computers don't tell their model, but browsers tell the system. */
const COMPUTERS: Record<string, string> = {
  macOS: 'Mac',
  Windows: 'Windows PC',
  Linux: 'Linux PC',
  'Chrome OS': 'Chromebook',
};

/** What a browser says of itself and its device; what it doesn't tell is left out. */
function describe(userAgent: string): Partial<AccountSession> {
  if (!userAgent) return {};
  const { browser, os, platform } = bowser.parse(userAgent);
  return {
    deviceType: DEVICE_TYPES[platform.type ?? ''],
    deviceBrand: platform.vendor,
    deviceModel: platform.model ?? COMPUTERS[os.name ?? ''],
    // The desktop application is a browser of its own.
    clientName: browser.name === 'Electron' ? 'Noterra' : browser.name || undefined,
  };
}

/** The devices that are signed in to the caller's account: the caller's own first, then the latest. */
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

/** Signs a device out: its next request finds no session. */
export function endSession({ store, caller, params }: Context<'{accountId}/{sessionId}'>): void {
  const session = store.get(sessions, params.sessionId);
  if (session?.accountId !== caller.account.$id) throw new Refusal(404, 'session_not_found');
  store.remove(sessions, session.$id);
}
