// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { dropOthersValues } from './members-values.ts';
import { clearSession, setAccessToken } from './session.ts';

const signIn = (accountId: string) => setAccessToken(['', btoa(JSON.stringify({ accountId })), ''].join('.'));

test('a member finds again what they have left in the browser, and nobody else does', () => {
  signIn('ada');
  dropOthersValues();
  localStorage.setItem('microphone', 'headset');
  localStorage.setItem('dashboard', 'filters');
  localStorage.setItem('preferLocalRecording', 'true');
  sessionStorage.setItem('chat', 'question');
  const left = () => [
    sessionStorage.getItem('chat'),
    localStorage.getItem('dashboard'),
    localStorage.getItem('preferLocalRecording'),
    localStorage.getItem('microphone'),
  ];
  dropOthersValues();
  expect(left()).toEqual(['question', 'filters', 'true', 'headset']);
  clearSession();
  dropOthersValues();
  signIn('bob');
  dropOthersValues();
  expect(left()).toEqual([null, null, null, 'headset']);
  sessionStorage.setItem('chat', 'another');
  dropOthersValues();
  expect(left()[0]).toBe('another');
  signIn('ada');
  dropOthersValues();
  expect(left()).toEqual([null, null, 'true', 'headset']);
});
