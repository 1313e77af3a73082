import { kind } from '../server/store.ts';

/** Opinions of members on the results of meetings. */
export const feedback = kind<{
  accountId: string;
  teamId: string;
  meetingId: string;
  value: 'GOOD' | 'NEUTRAL' | 'BAD';
  sources: string[];
  justification: string;
  contactMe: boolean;
}>('feedback', { isOfMeeting: true });
