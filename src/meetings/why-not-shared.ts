import type { Meeting } from './meeting.ts';

/** Reason why people outside the team are shown nothing of a meeting; undefined when they may be. */
export function whyNotShared({
  private: isPrivate,
  hasSampleTalk,
}: Pick<Meeting, 'private' | 'hasSampleTalk'>): string | undefined {
  if (isPrivate) return 'This meeting is private, so nothing of it is shown to others.';
  return hasSampleTalk
    ? 'The talk of this meeting is a sample, so nothing of it is shown to others.'
    : undefined;
}
