import { array, boolean, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { findMeeting } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { type Call, ownMembership, post, type Route } from '../server/routing.ts';
import { feedback } from './feedback.ts';

const { postFeedback } = paths.v1.teams.members;

async function keepFeedback(call: Call<typeof postFeedback>): Promise<void> {
  const { accountId, teamId } = call.params;
  const given = await call.body(
    object({
      meetingId: string().required(),
      value: string()
        .oneOf(['GOOD', 'NEUTRAL', 'BAD'] as const)
        .required(),
      sources: array(string().required()).default([]),
      justification: string().max(500).default(''),
      contactMe: boolean().default(false),
    }),
  );
  const { $id } = findMeeting(call, 'view', { teamId, meetingId: given.meetingId });
  call.store.transaction(() => {
    call.store.insert(feedback, { accountId, teamId, ...given });
    call.store.update(meetings, $id, ({ tags }) => ({ tags: [...new Set([...tags, 'feedbackSubmitted'])] }));
  });
}

export const feedbackRoutes: Route[] = [post(postFeedback, ownMembership, keepFeedback)];
