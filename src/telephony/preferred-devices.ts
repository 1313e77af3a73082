import { INPUT_DEVICE_KEY, OUTPUT_DEVICE_KEY } from '../audio/streams.ts';
import { getLocalStorage } from '../ui/local-storage.ts';
import { Logger } from '../ui/logger.ts';
import type { TwilioDevice } from './phone-connection.ts';

const CHECK_MS = 5000;

/** The preferred device of a kind, else the system's default if the browser lists one. */
function pick(devices: readonly MediaDeviceInfo[], kind: MediaDeviceKind, key: string): string | undefined {
  const ids = devices.filter((device) => device.kind === kind).map(({ deviceId }) => deviceId);
  const preferred = getLocalStorage(key, 'default');
  return [preferred, 'default'].find((id) => ids.includes(id));
}

/** Keeps a call on the member's chosen microphone and speaker, even if the choice changes. */
export function followPreferredDevices({ audio }: Pick<TwilioDevice, 'audio'>): () => void {
  let applied: (string | undefined)[] = [];
  const check = async () => {
    const devices = await navigator.mediaDevices.enumerateDevices();
    const microphone = pick(devices, 'audioinput', INPUT_DEVICE_KEY);
    const speaker = pick(devices, 'audiooutput', OUTPUT_DEVICE_KEY);
    if (applied[0] === microphone && applied[1] === speaker) return;
    if (microphone) await audio?.setInputDevice(microphone);
    if (speaker && audio?.isOutputSelectionSupported) await audio.speakerDevices.set(speaker);
    applied = [microphone, speaker];
  };
  const run = () => void check().catch((error) => Logger.error("The call's audio devices:", error));
  run();
  const timer = setInterval(run, CHECK_MS);
  return () => {
    clearInterval(timer);
    // Closes the microphone.
    void audio?.unsetInputDevice().catch(Logger.error);
  };
}
