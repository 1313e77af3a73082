import { expect, test } from 'vitest';
import { describeScopes, findFault, readAccessRequest } from './applications.ts';

const WHOLE = {
  response_type: 'code',
  client_id: 'a',
  redirect_uri: 'https://a.example/',
  code_challenge: 'c',
};

test('a request names the first thing that is wrong with it', () => {
  const cases: [Record<string, string>, RegExp | undefined][] = [
    [WHOLE, undefined],
    [{}, /response_type/],
    [{ ...WHOLE, response_type: 'token', client_id: '' }, /response_type/],
    [{ ...WHOLE, client_id: '' }, /client_id/],
    [{ ...WHOLE, redirect_uri: '' }, /redirect_uri/],
    [{ ...WHOLE, code_challenge: '' }, /PKCE/],
    [{ ...WHOLE, code_challenge_method: 'plain' }, /"S256"/],
    [{ ...WHOLE, code_challenge_method: '' }, /"S256"/],
  ];
  for (const [query, fault] of cases) {
    const found = findFault(readAccessRequest(new URLSearchParams(query)));
    if (fault) expect(found).toMatch(fault);
    else expect(found).toBeUndefined();
  }
});

test('scopes are told in words, unknown ones by their own', () => {
  expect(readAccessRequest(new URLSearchParams()).scope).toBe('read');
  expect(describeScopes('write toString').map(({ name }) => name)).toEqual(['Write Access', 'toString']);
});
