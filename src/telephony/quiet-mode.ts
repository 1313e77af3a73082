import { atLogout } from '../core/logout.ts';
import { useLocalStorage } from '../ui/local-storage.ts';

/** The key's spelling is older than this file; stored values rely on it. */
export const VOIP_ACTIVE_KEY = 'VoIP-Quite-MOde';

atLogout(() => localStorage.removeItem(VOIP_ACTIVE_KEY));

/** Whether incoming calls are kept from ringing in the application, and the switch for it. */
export const useQuietMode = () => useLocalStorage(VOIP_ACTIVE_KEY, false);
