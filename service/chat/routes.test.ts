import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { makeNote } from '../../tests/make-note.ts';
import { BUSY, startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { chatFeedback } from './routes.ts';

const { service, app, store, ask, add } = serviceInMemory();
const calls = endpoints.v1.teams.meetings.chat;

it('answers members who may view the meeting, from the messages that came along alone', async () => {
  const owner = add('Contributor');
  const viewer = add('Viewer', owner.teamId);
  const { teamId, $id } = makeMeeting(store, owner, {
    contents: { meetingNotes: [makeNote('Notice', { combinedNote: '<p>Four weeks</p>' })] },
  });
  const send = (text: string, more = {}) =>
    ask(viewer, 'POST', calls.tolvIntelligence(teamId, $id), { message: { role: 'user', text }, ...more });

  const first = (await send('How long is the notice period?', { history: [] })).data;
  expect(first.response.text).toContain('Four weeks');
  const history = [
    { role: 'user', text: 'How long is the notice period?' },
    { role: 'model', ...first.response },
  ];
  const second = (await send('And then?', { history, chatId: first.chatId })).data;
  expect(second).toMatchObject({ chatId: first.chatId, response: { text: first.response.text } });
  // After "Clear Chat" only the conversation's id is left.
  const cleared = (await send('And then?', { history: [], chatId: first.chatId })).data;
  expect(cleared.response.text).not.toContain('Four weeks');

  const rating = { chatId: first.chatId, responseId: first.response.id, feedback: 'thumbsUp' };
  expect(await ask(viewer, 'POST', calls.postFeedback(teamId, $id), rating)).toMatchObject({ status: 204 });
  expect(store.first(chatFeedback, { meetingId: $id })).toMatchObject({
    ...rating,
    accountId: viewer.accountId,
  });
  const ideas = (await ask(viewer, 'GET', calls.getPrompts(teamId, $id))).data.suggestions;
  expect(ideas).toEqual(['What was said about the start date?']);
});

it('is silent about a question that was given up while the model was busy', async () => {
  const owner = add('Contributor');
  const { teamId, $id } = makeMeeting(store, owner);
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const told = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const models = await startModels({ hear: BUSY, write: BUSY });
  Object.assign(service.settings, models.settings);
  const giveUp = new AbortController();
  const answer = app.request(calls.tolvIntelligence(teamId, $id), {
    method: 'POST',
    headers: { 'content-type': 'application/json', 'x-access-token': (await owner.signIn()).access },
    body: JSON.stringify({ message: { role: 'user', text: 'When does she start?' } }),
    signal: giveUp.signal,
  });
  await vi.waitFor(() => expect(told).toHaveBeenCalled());
  giveUp.abort();
  await answer;
  models.stop();
  expect(logged).not.toHaveBeenCalled();
});
