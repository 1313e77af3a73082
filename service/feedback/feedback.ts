import { kind } from '../server/store.ts';

/** What a member thinks of the results of a meeting. */
export const feedback = kind<{
  accountId: string;
  teamId: string;
  meetingId: string;
  value: 'GOOD' | 'NEUTRAL' | 'BAD';
  sources: string[];
  justification: string;
  contactMe: boolean;
}>('feedback');
