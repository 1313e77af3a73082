import { getLocalStorage, setLocalStorage } from '../ui/local-storage.ts';
import { getSessionStorage, setSessionStorage } from '../ui/session-storage.ts';
import { findSignedInAccount } from './session.ts';

/** Storage key of the member to whom the values beside it belong. */
const MEMBER = 'member';

const STORAGES = [
  { read: getSessionStorage, write: setSessionStorage, clear: () => sessionStorage.clear() },
  // The other values here belong to the computer, such as the chosen microphone.
  { read: getLocalStorage, write: setLocalStorage, clear: () => localStorage.removeItem('dashboard') },
];

/** What each member has chosen for themselves on this computer. The choices of others are put aside. */
const OWN_CHOICES = ['preferLocalRecording'];

function changeMember(last: string, next: string): void {
  for (const key of OWN_CHOICES) {
    setLocalStorage(`${key}-${last}`, getLocalStorage(key));
    setLocalStorage(key, getLocalStorage(`${key}-${next}`));
  }
}

/**
 * Drops what another member has left in the browser: chats, filters, the team. A logout reaches only the tabs that show
 * the interface then, and a tab gets its values back when it returns from another site or is opened again.
 */
export function dropOthersValues(): void {
  const member = findSignedInAccount();
  const last = getLocalStorage<string>(MEMBER);
  if (last && member && last !== member) changeMember(last, member);
  for (const { read, write, clear } of STORAGES) {
    const owner = read<string | undefined>(MEMBER, undefined);
    if (owner && owner !== member) clear();
    if (member) write(MEMBER, member);
  }
}

// Before the stores read their values.
dropOthersValues();
