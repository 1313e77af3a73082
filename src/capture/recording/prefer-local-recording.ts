import { store } from '../../core/store.ts';
import { getLocalStorage, setLocalStorage } from '../../ui/local-storage.ts';

const KEY = 'preferLocalRecording';

/** Whether every meeting page starts recording the microphone by itself. */
export const getPreferLocalRecording = () => getLocalStorage<boolean>(KEY) === true;
export const setPreferLocalRecording = (isPreferred: boolean) => setLocalStorage(KEY, isPreferred);

/** Whether the next page of a meeting starts recording the microphone by itself, by this wish or the desktop's. */
export const recordsByItself = (): boolean =>
  store.getState().desktopPreferences.autoStartRecording || getPreferLocalRecording();
