import type { Meeting } from './meeting.ts';

/** Reason why people outside the team are shown nothing of a meeting; undefined when they may be. */
export const whyNotShared = ({ private: isPrivate }: Pick<Meeting, 'private'>): string | undefined =>
  isPrivate ? 'This meeting is private, so nothing of it is shown to others.' : undefined;

/** Reason why they are shown no snippets of a meeting. A sample talk is heard in these; documents leave it out. */
export const whySnippetsNotShared = (meeting: Pick<Meeting, 'private' | 'hasSampleTalk'>) =>
  whyNotShared(meeting) ??
  (meeting.hasSampleTalk
    ? 'The talk of this meeting is a sample, so no snippet of it is shown to others.'
    : undefined);
