/** Longest wait for a change of devices, since not every system tells of it. */
const LONGEST_WAIT_MS = 2000;

/** Settles when there may be another microphone than before. */
export function awaitDevices(): Promise<void> {
  const { mediaDevices } = navigator;
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      mediaDevices.removeEventListener('devicechange', end);
      resolve();
    };
    const timer = setTimeout(end, LONGEST_WAIT_MS);
    mediaDevices.addEventListener('devicechange', end);
  });
}
