import type { ConsentLanguage } from '../../src/preferences/preference-table.ts';

/** Announcement that a call is recorded, by the language codes of the members' preference. */
export const CONSENTS: Record<ConsentLanguage, string> = {
  'en-US': 'Please note that this call is being recorded.',
  'en-GB': 'Please note that this call is being recorded.',
  'en-AU': 'Please note that this call is being recorded.',
  'en-IE': 'Please note that this call is being recorded.',
  'en-NZ': 'Please note that this call is being recorded.',
  'fr-FR': 'Veuillez noter que cet appel est enregistré.',
  'fr-CA': 'Veuillez prendre note que cet appel est enregistré.',
  'de-DE': 'Bitte beachten Sie, dass dieses Gespräch aufgezeichnet wird.',
  'nl-NL': 'Houd er rekening mee dat dit gesprek wordt opgenomen.',
  'es-ES': 'Le informamos de que esta llamada se está grabando.',
};

/** Words of the people outside, whom nobody plays. They say so, since they are recorded with the call. */
export const VOICE =
  'Hello! I am only a voice from your own computer, so that you can hear that the call works. What you say to me is recorded.';

/** Greeting for callers of members who have recorded none. */
export const GREETING = 'The person you have called is not available. Please leave a message after the tone.';
