import { INPUT_DEVICE_KEY, OUTPUT_DEVICE_KEY } from '../audio/streams.ts';
import { getLocalStorage } from '../ui/local-storage.ts';
import { Logger } from '../ui/logger.ts';
import type { TwilioDevice } from './phone-connection.ts';

const CHECK_MS = 5000;

/** The preferred device of a kind, else the system's default if the browser lists one. */
function pick(devices: readonly MediaDeviceInfo[], kind: MediaDeviceKind, key: string) {
  const find = (id: string) => devices.find((device) => device.kind === kind && device.deviceId === id);
  return find(getLocalStorage(key, 'default')) ?? find('default');
}

/** Whether it is the same device. Another one may have become the system's default. */
const isSame = (one?: MediaDeviceInfo, other?: MediaDeviceInfo) =>
  one?.deviceId === other?.deviceId && one?.groupId === other?.groupId;

/** Keeps a call on the member's chosen microphone and speaker, even if the choice changes. */
export function followPreferredDevices({ audio }: Pick<TwilioDevice, 'audio'>): () => void {
  let applied: [microphone?: MediaDeviceInfo, speaker?: MediaDeviceInfo] = [];
  const check = async () => {
    const devices = await navigator.mediaDevices.enumerateDevices();
    const microphone = pick(devices, 'audioinput', INPUT_DEVICE_KEY);
    const speaker = pick(devices, 'audiooutput', OUTPUT_DEVICE_KEY);
    const [before, speakerBefore] = applied;
    if (isSame(microphone, before) && isSame(speaker, speakerBefore)) return;
    if (microphone) await audio?.setInputDevice(microphone.deviceId);
    if (speaker && audio?.isOutputSelectionSupported) await audio.speakerDevices.set(speaker.deviceId);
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
