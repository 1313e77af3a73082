import { desktopBridge } from '../core/desktop-bridge.ts';
import { getLocalStorage } from '../ui/local-storage.ts';
import { openSides } from './open-sides.ts';

export const INPUT_DEVICE_KEY = 'preferred-input-device-id';
export const OUTPUT_DEVICE_KEY = 'preferred-output-device-id';

/** Words in the labels of virtual devices, which pass sound on between programs and hear nothing themselves. */
const VIRTUAL_AUDIO_KEYWORDS = ['blackhole'];

/**
 * Opened streams: the microphone for the level meter, what is to be recorded, and the function that releases them.
 */
export interface AudioCapture {
  metering: MediaStream;
  recording: MediaStream;
  /** Tracks of the devices. Once one of them ends, a side is missing. */
  tracks: MediaStreamTrack[];
  release: () => void;
}

function isVirtualAudioDevice({ label }: Pick<MediaDeviceInfo, 'label'>): boolean {
  return !label || VIRTUAL_AUDIO_KEYWORDS.some((word) => label.toLowerCase().includes(word));
}

type AudioInput = Pick<MediaDeviceInfo, 'deviceId' | 'groupId' | 'label'>;

/** Picks the wanted input, or the microphone behind the system's default entry, or else the first input. */
export function pickAudioDevice<Device extends AudioInput>(
  inputs: readonly Device[],
  selectedDeviceId?: string,
): Device {
  const [first] = inputs;
  if (!first) throw new Error('No audio input devices found');
  const wanted = inputs.find(({ deviceId }) => deviceId === selectedDeviceId);
  if (wanted?.deviceId !== 'default' || isVirtualAudioDevice(wanted)) return wanted ?? first;
  const physical = inputs.filter((device) => !isVirtualAudioDevice(device));
  return physical.find(({ groupId }) => groupId === wanted.groupId) ?? physical[0] ?? wanted;
}

function stopTracks(...streams: MediaStream[]): void {
  for (const stream of streams) for (const track of stream.getTracks()) track.stop();
}

const NOT_ALLOWED = 'Microphone permissions have not been allowed';

const NO_MICROPHONE = 'No microphone was found. Please connect one.';

/** What members can do something about, by the name of the browser's error. */
const MICROPHONE_PROBLEMS = new Map<unknown, string>([
  ['NotAllowedError', NOT_ALLOWED],
  ['NotFoundError', NO_MICROPHONE],
  // Safari's name for it, of an object that is no `Error`. We ask for nothing that a microphone could lack.
  ['OverconstrainedError', NO_MICROPHONE],
  ['NotReadableError', "Your microphone can't be opened. Another program may be using it."],
]);

/** Whether a microphone could not be opened since there is none now, or another program has it. */
export const isMicrophoneAway = (error: unknown): boolean =>
  ![undefined, NOT_ALLOWED].includes(formatMicrophoneProblem(error));

/** Text for people about a microphone that could not be opened; undefined if something else has failed. */
export const formatMicrophoneProblem = (error: unknown): string | undefined =>
  MICROPHONE_PROBLEMS.get((error as { name?: unknown } | undefined)?.name);

/** Asks for a microphone. Returns why there is none; undefined if the member has and allows one. */
export async function findMicrophoneProblem(): Promise<string | undefined> {
  try {
    stopTracks(await navigator.mediaDevices.getUserMedia({ audio: true }));
    return undefined;
  } catch (error) {
    return formatMicrophoneProblem(error) ?? NOT_ALLOWED;
  }
}

const isSafari = () => /^((?!chrome|android).)*safari/i.test(navigator.userAgent);

async function findInputs(): Promise<MediaDeviceInfo[]> {
  const devices = await navigator.mediaDevices.enumerateDevices();
  return devices.filter(({ kind }) => kind === 'audioinput');
}

function openMicrophone(device?: Pick<AudioInput, 'deviceId'>): Promise<MediaStream> {
  const exact = device ? { deviceId: { exact: device.deviceId } } : {};
  const untouched = {
    channelCount: 2,
    sampleRate: 48_000,
    sampleSize: 16,
    noiseSuppression: false,
    echoCancellation: false,
    autoGainControl: false,
  };
  return navigator.mediaDevices.getUserMedia({ audio: isSafari() ? exact : { ...exact, ...untouched } });
}

/**
 * Input that the member has chosen here, or the one behind the system's default entry. Where there is neither, as in Firefox,
 * which asks for a microphone itself, the browser knows which one is meant.
 */
const findChosen = (inputs: MediaDeviceInfo[], chosenId?: string) =>
  inputs.some(({ deviceId }) => deviceId === chosenId || deviceId === 'default')
    ? pickAudioDevice(inputs, chosenId)
    : undefined;

export async function getMicStream(deviceId?: string): Promise<MediaStream> {
  const inputs = await findInputs();
  if (inputs.some(({ label }) => label)) return openMicrophone(findChosen(inputs, deviceId));
  // Devices have names only once the member has allowed one. That one is mostly the right one already.
  const allowed = await openMicrophone();
  const chosen = findChosen(await findInputs(), deviceId);
  const { groupId } = allowed.getAudioTracks()[0]?.getSettings() ?? {};
  if (!chosen || groupId === chosen.groupId) return allowed;
  stopTracks(allowed);
  return openMicrophone(chosen);
}

/** Failure of a system that doesn't let the application hear what the computer plays. */
export class NoSystemAudio extends Error {}

/** Opens what the computer plays, in the desktop form: the other side of a call. */
async function getLoopbackAudioMediaStream(): Promise<MediaStream> {
  await desktopBridge?.enableLoopbackAudio();
  try {
    const stream = await navigator.mediaDevices
      .getDisplayMedia({ video: true, audio: true })
      .catch((cause) => {
        throw new NoSystemAudio('The computer gives no system audio', { cause });
      });
    for (const track of stream.getVideoTracks()) {
      track.stop();
      stream.removeTrack(track);
    }
    return stream;
  } finally {
    await desktopBridge?.disableLoopbackAudio();
  }
}

async function getBothSides(deviceId?: string): Promise<AudioCapture> {
  const opened = await Promise.allSettled([getMicStream(deviceId), getLoopbackAudioMediaStream()]);
  const [microphone, system] = opened;
  if (microphone.status === 'rejected' || system.status === 'rejected') {
    stopTracks(...opened.flatMap((result) => (result.status === 'fulfilled' ? [result.value] : [])));
    throw opened.find((result) => result.status === 'rejected')?.reason;
  }
  const graph = new AudioContext();
  const { member, others, stream } = openSides(graph);
  graph.createMediaStreamSource(microphone.value).connect(member);
  graph.createMediaStreamSource(system.value).connect(others);
  await graph.resume();
  return {
    metering: microphone.value,
    recording: stream,
    tracks: [...microphone.value.getTracks(), ...system.value.getTracks()],
    release: () => {
      stopTracks(stream, microphone.value, system.value);
      void graph.close();
    },
  };
}

/** Opens the microphone and, in the desktop form, what the computer plays as the other side. */
export async function getAudioStream(
  deviceId: string = getLocalStorage(INPUT_DEVICE_KEY, 'default'),
): Promise<AudioCapture> {
  if (desktopBridge) return getBothSides(deviceId);
  const microphone = await getMicStream(deviceId);
  return {
    metering: microphone,
    recording: microphone,
    tracks: microphone.getTracks(),
    release: () => stopTracks(microphone),
  };
}
