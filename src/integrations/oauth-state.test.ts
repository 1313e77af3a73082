import type { AxiosInstance } from 'axios';
import { expect, test, vi } from 'vitest';
import { instance } from '../core/api/client.ts';
import { parseOAuthState, registerOAuth } from './oauth-state.ts';

test('a state that is no record can’t be read', () => {
  expect(parseOAuthState(null)).toEqual({});
  expect(parseOAuthState('{"type":"lever"}')).toEqual({ type: 'lever' });
  for (const text of ['', '{', 'null', '7', '"lever"', '[]']) expect(parseOAuthState(text)).toBeUndefined();
});

test('some systems want their code sent in another way', async () => {
  const post = vi.spyOn(instance as AxiosInstance, 'post').mockResolvedValue({});
  const state = { accountId: 'a', teamId: 't', extras: { region: 'eu' } };
  for (const type of ['lever', 'salesloft', 'zohoRecruit', 'slack'])
    await registerOAuth({ ...state, type }, 'http://localhost/oauth-callback?code=c');
  const sent = { accountId: 'a', code: 'c' };
  expect(post.mock.calls).toEqual([
    ['/v1/oauth/authorize', { ...sent, type: 'lever', teamId: 't', extras: { region: 'eu' } }],
    ['/v1/oauth/authorize', { ...sent, type: 'salesloft', teamId: null, extras: {} }],
    [
      '/v1/oauth/authorize',
      { ...sent, type: 'zohoRecruit', teamId: 't', extras: { region: 'eu', accountsServer: null } },
    ],
    ['/v1/oauth/slack/authorize', { teamId: 't', code: 'c', redirectUrl: 'http://localhost/oauth-callback' }],
  ]);
});

test('an address can name the connection when no state comes back', async () => {
  const post = vi.spyOn(instance as AxiosInstance, 'post').mockResolvedValue({});
  const address = 'http://localhost/oauth-callback/teams/t/accounts/a/integrations/webex?code=c';
  await registerOAuth({}, address);
  await registerOAuth({ type: 'lever' }, address);
  expect(post.mock.calls.map(([, request]) => request)).toMatchObject([{ type: 'webex' }, { type: 'lever' }]);
});
