// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { getStoredEnvironmentKey, storeEnvironmentPreference } from './environments.ts';
import { setAccessToken } from './session.ts';

const tokenOf = (claims: object) => `x.${btoa(JSON.stringify(claims)).replaceAll('=', '')}.x`;

beforeEach(() => {
  localStorage.clear();
  window.location.href = 'https://app.elsewhere.example';
});

test('the token names the environment, then the preference, then the host', () => {
  expect(getStoredEnvironmentKey()).toBe('production-eastus');
  window.location.href = 'http://localhost:3001/app';
  expect(getStoredEnvironmentKey()).toBe('local');
  storeEnvironmentPreference('development-uat1');
  expect(getStoredEnvironmentKey()).toBe('development-uat1');
  setAccessToken(tokenOf({ instance: 'production-westeurope' }));
  expect(getStoredEnvironmentKey()).toBe('production-westeurope');
});

test('what is damaged or unknown is passed over', () => {
  for (const token of [
    'no token',
    'a.%%%.c',
    tokenOf({ instance: 'toString' }),
    tokenOf({ instance: 'mars' }),
  ]) {
    setAccessToken(token);
    expect(getStoredEnvironmentKey()).toBe('production-eastus');
  }
  for (const preference of ['{', 'null', '{"state":{}}', '{"state":{"selectedEnvironment":"mars"}}']) {
    localStorage.setItem('environment', preference);
    expect(getStoredEnvironmentKey()).toBe('production-eastus');
  }
});
