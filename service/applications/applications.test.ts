/*
 * Plays an application's request for access from end to end against the service in memory. The
 * test opens the application's page, takes the request out of its link, and posts it as a member's
 * answer, changing one value at a time.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';

const { app, ask, add } = serviceInMemory();
const { authorize, getClient } = endpoints.v1.oauth2;

it('answers an application at its registered address alone', async () => {
  const page = await (await app.request('http://localhost:5000/outside-application')).text();
  const link = new URL(page.match(/href="([^"]*)"/)![1]!.replaceAll('&amp;', '&'));
  // The rest becomes the body of the answer, whose schema has no response_type.
  const { response_type, ...request } = Object.fromEntries(link.searchParams);
  const member = add('Viewer');
  const answer = (change = {}) =>
    ask(member, 'POST', authorize, { ...request, consent: 'approve', ...change });
  expect((await ask(member, 'GET', getClient(request.client_id!))).data.client_name).toBe('Talent Map');

  const allowed = new URL((await answer()).content.redirect_uri);
  expect(allowed.origin + allowed.pathname).toBe('http://localhost:5000/outside-application');
  expect(Object.fromEntries(allowed.searchParams)).toEqual({
    code: expect.any(String),
    state: request.state,
  });
  // The error is set before the state and the registered address has no query, so this order is
  // fixed.
  const denied = (await answer({ consent: 'deny' })).content.redirect_uri;
  expect(denied).toContain('?error=access_denied&state=');

  // Each row spoils one value of a request that otherwise passes, so the status belongs to that
  // value.
  for (const [change, status] of [
    [{ redirect_uri: 'http://localhost:5000/outside-application/more' }, 400],
    [{ redirect_uri: 'javascript:alert(1)' }, 400],
    [{ client_id: 'unheard-of' }, 404],
    [{ code_challenge: 'short' }, 400],
    [{ code_challenge_method: 'plain' }, 400],
  ] as const) {
    expect((await answer(change)).status, JSON.stringify(change)).toBe(status);
  }
});
