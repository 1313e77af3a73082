import { expect, test } from 'vitest';
import { CATALOG_ENTRIES, toSlug } from './integration-catalog.ts';
import { changedFlags, type IntegrationFlag, toFlagValues } from './integration-flags.ts';
import { toKeyRequest } from './key-request.ts';
import { offeredIntegrations } from './offered-integrations.ts';

test('the catalogue names each integration once, also in addresses, and connects each part by itself', () => {
  const slugs = CATALOG_ENTRIES.map(({ name }) => toSlug(name));
  expect(new Set(slugs).size).toBe(slugs.length);
  const keys = CATALOG_ENTRIES.flatMap(({ parts }) => parts.map(({ key }) => key));
  expect(keys.filter((key, index) => keys.indexOf(key) !== index)).toEqual([]);
  expect(slugs).toEqual(expect.arrayContaining(['cats-api-key', 'cats-oauth', '8x8-work', 'aws-s3']));
});

test('an integration is offered once all of its parts are', () => {
  const state = { connected: false, status: 'disconnected' } as const;
  const offered = offeredIntegrations({
    threeCXTeam: state,
    aircallTeam: state,
    aircallMember: state,
    act: state,
  });
  expect(offered.map(({ name, states }) => [name, states.length])).toEqual([
    ['Act', 1],
    ['Aircall', 2],
  ]);
});

test('some outside systems get their values in a form of their own', () => {
  const login = { username: 'ada', password: 'é:1' };
  expect(toKeyRequest('act', { ...login, databaseName: 'd' })).toEqual({
    type: 'act',
    apiKey: Buffer.from('ada:é:1', 'latin1').toString('base64'),
    extras: { databaseName: 'd' },
  });
  expect(() => toKeyRequest('act', { ...login, username: 'Łukasz' })).toThrow('credentials_not_encodable');
  const pc = { ...login, databaseId: 'd', customDomain: '' };
  expect(toKeyRequest('pcRecruiter', { ...pc, twoFactorCode: '' }).extras).toEqual(pc);
  expect(toKeyRequest('pcRecruiter', { ...pc, twoFactorCode: '1' }).extras).toEqual({
    ...pc,
    twoFactorCode: '1',
    twoFactorMethod: 'AUTHENTICATOR',
    appId: 'PCR9',
  });
});

test('only changed flags are written, and none that was never there', () => {
  const flag = (key: string, type: string, value: unknown) =>
    ({ key, type, label: key, value }) as IntegrationFlag;
  const flags = [
    flag('mode', 'select', 'a'),
    flag('fields', 'multi-select', '["x", "y"]'),
    flag('odd', 'multi-select', 'no list'),
    flag('on', 'boolean', false),
    flag('gone', 'text', undefined),
    flag('none', 'text', null),
  ];
  const values = { mode: 'a', fields: ['x', 'y'], odd: [], on: false, gone: undefined };
  expect(changedFlags(flags, values)).toEqual([]);
  expect(changedFlags(flags, { ...values, fields: ['x'], on: true })).toEqual([
    { flagKey: 'fields', value: '["x"]' },
    { flagKey: 'on', value: 'true' },
  ]);
  expect(toFlagValues([flag('on', 'boolean', 'false')])).toEqual({ on: false });
});
