import type { Meeting } from '../../src/meetings/meeting.ts';
import { areEarsMissing } from '../hearing/ears.ts';
import { writeLater } from '../meetings/due-texts.ts';
import { languagesOf } from '../meetings/languages.ts';
import { meetings } from '../meetings/meetings.ts';
import type { Service } from '../server/routing.ts';
import { BUILT_IN } from '../server/settings.ts';
import { kind } from '../server/store.ts';

/** Meetings, by their ids, whose recordings nothing could hear here. */
export const unheardMeetings = kind<{
  /** Whether the same computer may hear them later: the speech model just didn't run. */
  isPassing?: boolean;
}>('unheard-meetings', { isOfMeeting: true });

/** Notice while the built-in model doesn't run, as when memory is short. */
export const DEAF =
  'This recording has no transcript yet: Noterra’s speech model can’t run on this computer at the moment. It is tried again every few minutes, and the transcript follows by itself. Where it never runs, a server that recognises speech helps.';

/** Says in a transcript's place why nothing can hear the recording, and what helps. Undefined when something can. */
export function whyUnheard(
  { store, settings }: Pick<Service, 'store' | 'settings'>,
  meeting: Meeting,
): string | undefined {
  const { speechModel } = settings;
  if (speechModel === undefined) {
    return 'This recording has no transcript: Noterra’s speech model doesn’t run on this computer. Once a server that recognises speech is set up, the transcript follows by itself.';
  }
  const languages = languagesOf(store, meeting);
  if (speechModel !== BUILT_IN) return undefined;
  if (languages.size === 0 || languages.has('en')) return areEarsMissing() ? DEAF : undefined;
  return 'This recording has no transcript: by itself, Noterra hears English only, which is not among the Call Languages of the meeting’s owner. If English was spoken, choose it there, and the transcript follows. Other languages need a server that recognises speech.';
}

/** Has recordings heard that nothing could hear before: their owner has chosen English since, or a server was set up. */
export function hearUnheard(service: Service): void {
  const { store } = service;
  for (const { $id } of store.find(unheardMeetings)) {
    const meeting = store.get(meetings, $id);
    if (meeting && whyUnheard(service, meeting)) continue;
    store.transaction(() => {
      store.remove(unheardMeetings, $id);
      if (meeting) writeLater(store, $id, 'transcrpt');
    });
  }
}
