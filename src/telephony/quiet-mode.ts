import { create } from 'zustand';
import { atLogout } from '../core/logout.ts';
import { getLocalStorage, setLocalStorage } from '../ui/local-storage.ts';

/** The key's spelling is older than this file; stored values rely on it. */
const VOIP_ACTIVE_KEY = 'VoIP-Quite-MOde';

const read = () => getLocalStorage(VOIP_ACTIVE_KEY) === true;

/** Whether the member keeps incoming calls from ringing in the application, in every window alike. */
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
