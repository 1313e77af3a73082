import type { Meeting } from './meeting.ts';

/** Reason why people outside the team are shown nothing of a meeting; undefined when they may be. */
export const whyNotShared = ({ private: isPrivate }: Pick<Meeting, 'private'>): string | undefined =>
  isPrivate ? 'This meeting is private, so nothing of it is shown to others.' : undefined;

/** The same for its snippets. A sample talk is only in them: documents are written without it. */
export const whySnippetsNotShared = (meeting: Pick<Meeting, 'private' | 'hasSampleTalk'>) =>
  whyNotShared(meeting) ??
  (meeting.hasSampleTalk
    ? 'The talk of this meeting is a sample, so no snippet of it is shown to others.'
    : undefined);
