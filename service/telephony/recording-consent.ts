import { readFileSync } from 'node:fs';
import path from 'node:path';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import type { PhoneCall } from './phone-calls.ts';
import { CONSENTS } from './spoken-texts.ts';

/** Announcement to the other side that a call is recorded. */
interface Consent {
  /** Path of its sound in the service. */
  path: string;
  text: string;
}

/** Announcement in the language that the member has chosen; undefined when the member wants none. */
export function consentOf(store: Store, call: Pick<PhoneCall, 'teamId' | 'accountId'>): Consent | undefined {
  if (!preferenceOf(store, call, 'playConsentMessage')) return undefined;
  const code = preferenceOf(store, call, 'recordingConsentLanguageCode');
  const file = `recording-consent-${code.replace('-', '_')}.wav`;
  return { path: `/recording-consents/${file}`, text: CONSENTS[code] };
}

/** Sound that is played on the phone. */
export const playSound = (name: string): Response =>
  new Response(readFileSync(path.join(import.meta.dirname, 'sounds', `${name}.webm`)), {
    headers: { 'Content-Type': 'audio/webm' },
  });

/** Plays an announcement by the name that the interface knows. */
export function playConsent({ params }: Context<'/recording-consents/{file}'>): Response {
  const name = params.file.replace(/\.wav$/, '');
  const isKnown = Object.keys(CONSENTS).some(
    (code) => name === `recording-consent-${code.replace('-', '_')}`,
  );
  if (!isKnown) throw new Refusal(404, 'not_found');
  return playSound(name);
}
