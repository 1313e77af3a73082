import { closeNotice } from '../ui/notices.ts';
import { logOutWith, setAccountHeader } from './api/client.ts';
import { appRoutes } from './app-routes.ts';
import { desktopBridge } from './desktop-bridge.ts';
import { openRoute } from './desktop-form.ts';
import { useTeamStore } from './selected-team.ts';
import { clearSession, leaveSession } from './session.ts';
import { logout, store } from './store.ts';

type Step = () => unknown;

const steps: Step[] = [];

/** Registers what an area must end or forget at logout: a call, a device, filters held in memory. */
export function atLogout(step: Step): void {
  steps.push(step);
}

const sendings: Step[] = [];

/** Registers what an area has to send before a member's session ends. */
export function beforeLogout(send: Step): void {
  sendings.push(send);
}

async function attempt(step: Step): Promise<void> {
  try {
    await step();
  } catch (error) {
    console.error('A step of the logout failed:', error);
  }
}

const LONGEST_SENDING_MS = 5000;

/** Waits a moment for what is still being sent. The rest stays here until its member signs in again. */
export async function sendBeforeLogout(): Promise<void> {
  const isOver = new Promise((resolve) => setTimeout(resolve, LONGEST_SENDING_MS));
  await Promise.race([Promise.all(sendings.map(attempt)), isOver]);
}

/** Ends the session and clears all that it left here. The screen stays; the caller moves on. */
export async function performLogout(): Promise<void> {
  leaveSession();
  for (const step of steps) await attempt(step);
  closeNotice();
  store.dispatch(logout());
  useTeamStore.getState().reset();
  if (desktopBridge) {
    const bridge = desktopBridge;
    await attempt(() => bridge.clearIgnoredNotifications());
    await attempt(() => bridge.clearSessionCache());
  }
  sessionStorage.clear();
  clearSession();
  setAccountHeader(undefined);
  localStorage.removeItem('loggedIn');
  localStorage.removeItem('dashboard');
}

logOutWith(performLogout);

/** Ends the session and returns to the login screen. */
export async function resetApplication(): Promise<void> {
  await performLogout();
  openRoute(appRoutes.login);
}
