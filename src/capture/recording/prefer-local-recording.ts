import { getLocalStorage, setLocalStorage } from '../../ui/local-storage.ts';

const KEY = 'preferLocalRecording';

/** Whether every meeting page starts recording the microphone by itself. */
export const getPreferLocalRecording = () => getLocalStorage<boolean>(KEY) === true;
export const setPreferLocalRecording = (isPreferred: boolean) => setLocalStorage(KEY, isPreferred);
