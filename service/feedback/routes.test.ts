/*
 * Tests that feedback tags the meeting it is about, and that a member of another team can't give
 * any.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';

const { store, ask, add } = serviceInMemory();

it('marks the meeting, of the same team alone', async () => {
  const [anna, stranger] = [add('Contributor'), add('Owner')];
  const { $id: meetingId } = makeMeeting(store, anna);
  const give = async ({ teamId, accountId }: typeof anna) => {
    const body = { meetingId, value: 'GOOD', sources: ['ATS Sync'], justification: '', contactMe: false };
    const path = endpoints.v1.teams.members.postFeedback(teamId, accountId);
    // Each member asks for themselves, under their own team and account. The stranger's request
    // thus fails only at the meeting, which isn't in their team.
    return (await ask(accountId === anna.accountId ? anna : stranger, 'POST', path, body)).status;
  };
  expect(await give(stranger)).toBe(404);
  // The refused feedback has left no tag.
  expect(store.get(meetings, meetingId)?.tags).toEqual([]);
  expect(await give(anna)).toBe(204);
  expect(store.get(meetings, meetingId)?.tags).toEqual(['feedbackSubmitted']);
});
