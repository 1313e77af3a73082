// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react';
import { AxiosError, type InternalAxiosRequestConfig } from 'axios';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { useHeldText } from '../../ui/typed-text/held-text.ts';
import { beginWork } from '../ongoing-work.ts';
import { clearSession, getAccessToken, leaveSession, setAccessToken, startSession } from '../session.ts';
import { answerSignIn, whenSignedInAgain } from '../sign-in-again.ts';
import { instance, logOutWith, setAccountHeader } from './client.ts';
import { formatErrorMessage } from './error-texts.ts';

interface Answer {
  status: number;
  data?: unknown;
  headers?: Record<string, string>;
}

let sent: InternalAxiosRequestConfig[];
let logouts: number;

/** Answers requests as a service would, after whatever `meanwhile` does. */
function serve(answer: Answer, meanwhile = () => {}): void {
  instance.defaults.adapter = async (config) => {
    sent.push(config);
    meanwhile();
    return { statusText: '', headers: {}, data: '', ...answer, config };
  };
}

const failure = () =>
  instance.get('/v1/teams').then(
    () => undefined,
    (error: Error) => error,
  );

beforeEach(() => {
  sent = [];
  logouts = 0;
  localStorage.clear();
  sessionStorage.clear();
  window.location.href = 'http://localhost:3001/app/calls';
  logOutWith(async () => {
    logouts++;
    localStorage.clear();
  });
});

test('each request names the application and itself, and carries the tokens that there are', async () => {
  serve({ status: 204 });
  await instance.get('/v1/ping');
  setAccessToken('a1');
  await instance.get('/v1/ping');
  const [first, second] = sent.map(({ headers }) => headers);
  expect(first?.get('App-Version')).toMatch(/^\d+\.\d+\.\d+$/);
  expect(first?.has('X-Access-Token')).toBe(false);
  expect(second?.get('X-Access-Token')).toBe('a1');
  expect(first?.get('x-request-id')).not.toBe(second?.get('x-request-id'));
});

test('what takes longer than a request can wait is asked for until it is there', async () => {
  // The connection is away for a moment.
  const answers = [202, 202, undefined, 200];
  instance.defaults.adapter = async (config) => {
    sent.push(config);
    const status = answers.shift();
    if (!status) throw new AxiosError('Network Error', AxiosError.ERR_NETWORK, config);
    const data = status === 202 ? { work: 'w1' } : { data: 'Text' };
    return { statusText: '', headers: {}, status, data, config };
  };
  const answer = await instance.request({ method: 'post', url: '/v1/texts', data: { prompt: 'Shorter' } });
  expect(answer.data).toEqual({ data: 'Text' });
  expect(sent.map(({ method, url, data, params }) => [method, url, data, params?.work])).toEqual([
    ['post', '/v1/texts', '{"prompt":"Shorter"}', undefined],
    ...Array(3).fill(['post', '/v1/texts', undefined, 'w1']),
  ]);
});

describe('tokens that an answer brings', () => {
  const rotated = { status: 500, headers: { 'x-access-token': 'a2', 'x-refresh-token': '' } };

  test('replace the stored ones, on failures too', async () => {
    startSession({ access: 'a1', refresh: 'r1' });
    serve(rotated);
    await failure();
    expect([getAccessToken(), localStorage.getItem('X-Refresh-Token')]).toEqual(['a2', 'r1']);
  });

  test('are left to the sign-in when they begin a session', async () => {
    startSession({ access: 'a1' });
    serve({ ...rotated, status: 204 });
    await instance.post('/v1/sessions/email-session', { email: 'a@b.example', password: 'secret' });
    expect(getAccessToken()).toBe('a1');
  });

  test('count no more after a logout or in the next session', async () => {
    startSession({ access: 'a1' });
    serve(rotated, () => localStorage.clear());
    await failure();
    expect(getAccessToken()).toBeUndefined();

    // A logout that still waits for something has ended the session already.
    startSession({ access: 'a1' });
    serve({ ...rotated, status: 401 }, leaveSession);
    await failure();
    expect([getAccessToken(), logouts]).toEqual(['a1', 0]);
    clearSession();

    startSession({ access: 'a1' });
    serve({ ...rotated, status: 401 }, () => startSession({ access: 'next' }));
    await failure();
    expect([getAccessToken(), logouts]).toEqual(['next', 0]);
  });
});

test('requests that are refused together end the session once', async () => {
  startSession({ access: 'a1' });
  serve({ status: 401 });
  const errors = await Promise.all([failure(), failure(), failure()]);
  expect(errors.map((error) => error?.message)).toEqual(['unauthorized', 'unauthorized', 'unauthorized']);
  expect(logouts).toBe(1);
});

test('a request that took its token just before another window signed in again is sent once more', async () => {
  startSession({ access: 'a1' });
  instance.defaults.adapter = async (config) => {
    const status = config.headers.get('X-Access-Token') === 'a2' ? 200 : 401;
    setAccessToken('a2');
    return { statusText: '', headers: {}, data: '', status, config };
  };
  expect(await failure()).toBeUndefined();
  expect([getAccessToken(), logouts]).toEqual(['a2', 0]);
});

test('a refused session waits for the end of a recording, or for a new sign-in', async () => {
  startSession({ access: 'a1' });
  serve({ status: 401 });
  const endFirst = beginWork();
  expect((await failure())?.message).toBe('unauthorized');
  startSession({ access: 'a2' });
  endFirst();
  await new Promise((resolve) => setTimeout(resolve));
  expect([getAccessToken(), logouts]).toEqual(['a2', 0]);

  const end = beginWork();
  await failure();
  expect([getAccessToken(), logouts]).toEqual(['a2', 0]);
  end();
  await vi.waitFor(() => expect([getAccessToken(), logouts]).toEqual([undefined, 1]));
});

test('nothing of a recording is sent for somebody who has signed in in another window', async () => {
  const tokenOf = (accountId: string) => ['', btoa(JSON.stringify({ accountId })), ''].join('.');
  serve({ status: 204 });
  setAccountHeader('ada');
  const end = beginWork();
  startSession({ access: tokenOf('bob') });
  expect(await failure()).toMatchObject({ message: 'unauthorized', status: 401 });
  expect(sent).toEqual([]);
  startSession({ access: tokenOf('ada') });
  expect(await failure()).toBeUndefined();
  end();
  setAccountHeader(undefined);
});

test('what is refused while words are unsaved is sent again once their member is back', async () => {
  const typing = renderHook(() => useHeldText(true));
  startSession({ access: 'a1' });
  instance.defaults.adapter = async (config) => ({
    statusText: '',
    headers: {},
    data: '',
    status: config.headers.get('X-Access-Token') === 'a2' ? 200 : 401,
    config,
  });
  const requests = [failure(), failure()];
  await vi.waitFor(() => expect(whenSignedInAgain()).toBeDefined());
  requests.push(failure());
  startSession({ access: 'a2' });
  answerSignIn(true);
  expect(await Promise.all(requests)).toEqual([undefined, undefined, undefined]);

  startSession({ access: 'a3' });
  const refused = failure();
  await vi.waitFor(() => expect(whenSignedInAgain()).toBeDefined());
  answerSignIn(false);
  expect((await refused)?.message).toBe('unauthorized');
  // Nobody is asked to sign in for a logout.
  await expect(instance.delete('/v1/sessions/current')).rejects.toThrow('unauthorized');
  expect(logouts).toBe(0);
  typing.unmount();
});

test('a refused share token leaves the member signed in', async () => {
  startSession({ access: 'a1' });
  serve({ status: 401 });
  await instance.get('/v1/regions', { headers: { 'X-SHARE-TOKEN': 's' } }).catch(() => {});
  expect([getAccessToken(), logouts]).toEqual(['a1', 0]);
});

test('failures carry the code of the service, and are worded for people', async () => {
  const cases: [Answer, string, string][] = [
    [
      { status: 404, data: { code: 'meeting_not_found' } },
      'meeting_not_found',
      'The meeting could not be found.',
    ],
    [{ status: 500 }, 'internal_server_error', 'An error has occurred, please try again later.'],
    [{ status: 413 }, 'internal_server_error', 'An error has occurred, please try again later.'],
    [
      { status: 403, data: { code: 'insufficient_permissions', message: 'Ask Ada.' } },
      'Ask Ada.',
      'Something went wrong. Please try again. (Ask Ada.)',
    ],
    [{ status: 403, data: { code: 'odd' } }, 'odd', 'Something went wrong. Please try again. (odd)'],
  ];
  for (const [answer, message, text] of cases) {
    serve(answer);
    const error = await failure();
    expect(error).toMatchObject({ message, status: answer.status });
    expect(formatErrorMessage(error)).toBe(text);
  }
});

test.each([403, 404, 429])(
  'a status %i of somebody who stands before the service refuses nothing',
  async (status) => {
    serve({ status, data: '<h1>Blocked</h1>' });
    expect(await failure()).toMatchObject({ message: 'no_connection', status: undefined });
  },
);

test('a request without an answer fails without showing its tokens', async () => {
  startSession({ access: 'secret-token' });
  instance.defaults.adapter = undefined;
  const error = await instance.request({ url: 'http://127.0.0.1:1/' }).catch((reason: Error) => reason);
  expect(error).toBeInstanceOf(Error);
  expect(JSON.stringify(Object.getOwnPropertyNames(error))).not.toContain('config');
});
