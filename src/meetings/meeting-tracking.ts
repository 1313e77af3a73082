import { useMemo } from 'react';
import type { MeetingIds } from './meeting.ts';
import { useCaptureEvent } from './track-events.ts';

/** Product analytics of a meeting's page. */
export function useMeetingPostHog({ teamId, meetingId }: MeetingIds) {
  const capture = useCaptureEvent();
  return useMemo(() => {
    const send = (event: string, properties: Record<string, unknown>) =>
      capture(event, { meetingId, teamId, ...properties });
    return {
      trackTabViewed: (tab: string) => send('meeting_tab_viewed', { tab }),
      /** `hadPriorContent`: whether the notes held text when the page opened. */
      trackDatabaseNotesEdited: (hadPriorContent: boolean) =>
        send('database_notes_edited', { hadPriorContent }),
      /** `materialType`: the document's name. */
      trackFollowUpMaterialAction: (action: 'downloaded' | 'emailed' | 'ai_edited', materialType: string) =>
        send('follow_up_material_action', { action, materialType }),
      trackIntelligenceQuerySent: (usedPromptIdea: boolean) =>
        send('intelligence_query_sent', { usedPromptIdea }),
    };
  }, [capture, teamId, meetingId]);
}
