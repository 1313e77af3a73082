export class RecordedElsewhere extends Error {}

/** Tries for the lock, since a reloaded page or the microphone before this one may need a moment to let go. */
const TRIES = 6;
const PAUSE_MS = 200;

/** Returns the function that releases the lock; none while another tab holds it. */
const tryToHold = (meetingId: string) =>
  new Promise<(() => void) | undefined>((resolve, reject) => {
    const hold = (lock: Lock | null) =>
      lock ? new Promise<void>((release) => resolve(release)) : resolve(undefined);
    navigator.locks.request(`record ${meetingId}`, { ifAvailable: true }, hold).catch(reject);
  });

/** Lets one tab at a time record a meeting. Returns the function that lets go; rejects while another tab records. */
export async function holdRecorder(meetingId: string): Promise<() => void> {
  // The browser says whether the lock is free. A time limit would fail on a busy computer.
  for (let tries = 0; tries < TRIES; tries++) {
    if (tries > 0) await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    const release = await tryToHold(meetingId);
    if (release) return release;
  }
  throw new RecordedElsewhere();
}
