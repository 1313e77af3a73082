import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { detailsKeys } from '../meetings/meeting-details.ts';
import type { IconName } from '../ui/app-icon.tsx';

export type FeedbackMode = 'GOOD' | 'NEUTRAL' | 'BAD';

interface Mood {
  mode: FeedbackMode;
  name: string;
  picture: IconName;
  tooltip: string;
  emoji: IconName;
  question: string;
  placeholder: string;
}

export const feedbackOptions: Mood[] = [
  {
    mode: 'GOOD',
    name: 'Good',
    picture: 'fluent-emoji-flat:smiling-face-with-smiling-eyes',
    tooltip: 'Noterra crushed it',
    emoji: 'emojione:clapping-hands',
    question: 'Awesome! What did you like?',
    placeholder: "What made this call great? We'd love to keep it going",
  },
  {
    mode: 'NEUTRAL',
    name: 'Neutral',
    picture: 'fluent-emoji-flat:neutral-face',
    tooltip: 'Could be better',
    emoji: 'fluent-emoji-flat:man-shrugging',
    question: 'What are the things we can improve?',
    placeholder: 'What could we do to make this better next time?',
  },
  {
    mode: 'BAD',
    name: 'Bad',
    picture: 'fluent-emoji-flat:frowning-face',
    tooltip: 'Something went wrong',
    emoji: 'twemoji:grimacing-face',
    question: "Let's fix it. What went wrong?",
    placeholder: "What didn't work? Please tell us, we'd love to learn and make it right.",
  },
];

export const issueTypes = [
  'Bot Joining the Call',
  'Call Transcription',
  'Summary & Notes',
  'Follow-up Materials',
  'ATS Sync',
  'Snippets & Submittals',
];

interface Feedback {
  teamId: string;
  accountId: string;
  meetingId: string;
  value: FeedbackMode;
  /** Chosen issues, from `issueTypes`. */
  sources: string[];
  justification: string;
  contactMe: boolean;
}

async function submitFeedback({ teamId, accountId, ...feedback }: Feedback): Promise<void> {
  await instance.post(endpoints.v1.teams.members.postFeedback(teamId, accountId), feedback);
}

export const useSubmitFeedback = () =>
  useChange(submitFeedback, {
    success: 'Thank you for your feedback',
    refresh: detailsKeys,
    showsError: true,
  });
