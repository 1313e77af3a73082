/*
 * Takes a member's feedback on a meeting, stores it and tags the meeting as having some. The body
 * is checked first, then the meeting is looked up in the team of the path, and only then is
 * anything written.
 */
import { array, boolean, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { LONGEST_FEEDBACK } from '../../src/core/text-limits.ts';
import { findMeeting } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { type Context, ownMembership, post, type Sends } from '../server/routing.ts';
import { feedback } from './feedback.ts';

const { postFeedback } = paths.v1.teams.members;

const someFeedback = object({
  meetingId: string().required(),
  value: string()
    .oneOf(['GOOD', 'NEUTRAL', 'BAD'] as const)
    .required(),
  sources: array(string().required()).default([]),
  justification: string().max(LONGEST_FEEDBACK).defined(),
  contactMe: boolean().default(false),
});

async function keepFeedback(
  context: Context<typeof postFeedback> & Sends<typeof someFeedback>,
): Promise<void> {
  const { accountId, teamId } = context.params;
  const given = await context.body(someFeedback);
  // Looking it up within the path's team keeps feedback from reaching another team's meeting;
  // being allowed to view is enough.
  const { $id } = findMeeting(context, 'view', { teamId, meetingId: given.meetingId });
  // Feedback and tag are stored together or not at all. The set keeps a second feedback from
  // adding the tag twice.
  context.store.transaction(() => {
    context.store.insert(feedback, { accountId, teamId, ...given });
    context.store.update(meetings, $id, ({ tags }) => ({
      tags: [...new Set([...tags, 'feedbackSubmitted'])],
    }));
  });
}

export const feedbackRoutes = [post(postFeedback, ownMembership, keepFeedback)];
