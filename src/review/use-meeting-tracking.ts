import { useMemo } from 'react';
import type { MeetingIds } from '../meetings/meetings.ts';
import { useCaptureEvent } from '../meetings/track-events.ts';

/** Sends what a member does on a meeting's page to product analytics. */
export function useMeetingPostHog({ teamId, meetingId }: MeetingIds) {
  const capture = useCaptureEvent();
  return useMemo(() => {
    const send = (event: string, properties: Record<string, unknown>) =>
      capture(event, { meetingId, teamId, ...properties });
    return {
      trackTabViewed: (tab: string) => send('meeting_tab_viewed', { tab }),
      /** `hadPriorContent`: the notes held text when the page opened. */
      trackDatabaseNotesEdited: (hadPriorContent: boolean) =>
        send('database_notes_edited', { hadPriorContent }),
    };
  }, [capture, teamId, meetingId]);
}
