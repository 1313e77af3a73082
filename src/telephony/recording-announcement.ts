import { getStoredEnvironment } from '../core/environments.ts';
import { settings } from '../core/settings.ts';
import type { ConsentLanguage } from '../preferences/preference-table.ts';
import { Logger } from '../ui/logger.ts';

/** File names of the announcements, by the language code of the member's preference. */
const RECORDINGS: Record<ConsentLanguage, string> = {
  'en-US': 'en_US',
  'en-GB': 'en_GB',
  'en-AU': 'en_AU',
  'en-NZ': 'en_AU',
  'en-IE': 'en_IE',
  'fr-FR': 'fr_FR',
  'fr-CA': 'fr_CA',
  'de-DE': 'de_DE',
  'nl-NL': 'nl_NL',
  'es-ES': 'es_ES',
};

/** Address of the announcement that a call is being recorded. */
export function getAnnouncementUrl(language?: ConsentLanguage): string {
  const { key, baseUrl } = getStoredEnvironment();
  const host = key === 'local' ? baseUrl : settings.contentUrl;
  const recording = (language && RECORDINGS[language]) ?? RECORDINGS['en-US'];
  return `${host}/recording-consents/recording-consent-${recording}.wav`;
}

let audioContext: AudioContext | undefined;

/** Microphones that an announcement is being mixed with, by the sender of the mix. */
const mixed = new WeakMap<RTCRtpSender, MediaStreamTrack>();

/** The calling package mutes all sent sound. During an announcement, this mutes only the microphone. */
export function keepAnnouncing(sender: RTCRtpSender | undefined, isMuted: boolean): void {
  const microphone = sender && mixed.get(sender);
  if (!microphone || !sender.track) return;
  sender.track.enabled = true;
  microphone.enabled = !isMuted;
}

async function load(url: string): Promise<HTMLAudioElement> {
  const audio = new Audio();
  audio.crossOrigin = 'anonymous';
  audio.src = url;
  await new Promise((resolve, reject) => {
    audio.addEventListener('canplaythrough', resolve, { once: true });
    audio.addEventListener('error', () => reject(new Error('Failed to load audio')), { once: true });
  });
  return audio;
}

const playToEnd = (audio: HTMLAudioElement) =>
  new Promise((resolve, reject) => {
    audio.addEventListener('ended', resolve, { once: true });
    audio.addEventListener('error', () => reject(audio.error), { once: true });
    audio.play().catch(reject);
  });

/**
 * Plays an announcement to the far end of a call, mixed with the microphone; the member doesn't hear it. Resolves
 * when only the microphone is sent again, and never fails.
 */
export async function playRecordingAnnouncement(
  sender: RTCRtpSender | undefined,
  url: string,
): Promise<void> {
  const microphone = sender?.track;
  if (!microphone) return Logger.warn('playRecordingAnnouncement: Missing audio sender or track');
  audioContext ??= new AudioContext();
  await audioContext.resume();
  const mix = audioContext.createMediaStreamDestination();
  const voice = audioContext.createMediaStreamSource(new MediaStream([microphone]));
  voice.connect(mix);
  const [track] = mix.stream.getAudioTracks();
  let audio: HTMLAudioElement | undefined;
  try {
    if (!track) throw new Error('No mixed track available');
    audio = await load(url);
    audioContext.createMediaElementSource(audio).connect(mix);
    mixed.set(sender, microphone);
    await sender.replaceTrack(track);
    await playToEnd(audio);
  } catch (error) {
    Logger.error('playRecordingAnnouncement: Error', error);
  } finally {
    // Unless the member has chosen another microphone meanwhile.
    if (sender.track === track) {
      await sender
        .replaceTrack(microphone)
        .catch((error) => Logger.error('playRecordingAnnouncement: Failed to restore track', error));
    }
    mixed.delete(sender);
    audio?.pause();
    voice.disconnect();
  }
}
