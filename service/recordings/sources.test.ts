import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';

const { store, ask, add } = serviceInMemory();
const { sources } = endpoints.v1.teams.meetings;

it('sends a bot to video meetings alone, which can be paused once it records', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  const send = (joinUrl: string) =>
    ask(anna, 'POST', sources.connectMeetingBot(teamId, $id), { joinUrl, botName: 'Bot' });
  const control = async (action: string) =>
    (await ask(anna, 'POST', sources.controlMeetingBot(teamId, $id), { action })).status;
  const status = async () =>
    (await ask(anna, 'GET', sources.getActiveSource(teamId, $id))).data?.options.status;

  expect((await send('https://example.com/zoom.us')).code).toBe('invalid_meeting_platform');
  expect((await send('https://us02web.zoom.us/j/1')).status).toBe(204);
  expect((await send('https://meet.google.com/abc-defg-hij')).status).toBe(204);
  expect(await status()).toBe('connecting');
  expect(await control('pause')).toBe(409);
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 4000);
  expect(await status()).toBe('waitingRoom');
  clock.mockReturnValue(now + 9000);
  expect(await status()).toBe('recording');
  expect(await control('pause')).toBe(204);
  expect(await status()).toBe('paused');
  clock.mockRestore();
  await ask(anna, 'DELETE', sources.getActiveSource(teamId, $id));
  expect(await status()).toBeUndefined();
});
