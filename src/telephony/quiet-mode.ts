import { create } from 'zustand';
import { atLogout } from '../core/logout.ts';
import { getLocalStorage, setLocalStorage } from '../ui/local-storage.ts';

/** The odd spelling must stay: browsers have stored values under it. */
const VOIP_ACTIVE_KEY = 'VoIP-Quite-MOde';

const read = () => getLocalStorage(VOIP_ACTIVE_KEY) === true;

/** Whether the member has switched off incoming calls in the application; all windows share it. */
export const useQuietMode = create<boolean>()(read);

export function setQuietMode(isQuiet: boolean): void {
  setLocalStorage(VOIP_ACTIVE_KEY, isQuiet);
  useQuietMode.setState(isQuiet, true);
}

globalThis.window?.addEventListener('storage', ({ key }) => {
  if (key === VOIP_ACTIVE_KEY || key === null) useQuietMode.setState(read(), true);
});

atLogout(() => {
  localStorage.removeItem(VOIP_ACTIVE_KEY);
  useQuietMode.setState(false, true);
});
