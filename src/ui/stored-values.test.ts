// @vitest-environment happy-dom
import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { useLocalStorage } from './local-storage.ts';
import { useSessionStorage } from './session-storage.ts';

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
  vi.restoreAllMocks();
});

test('session state is JSON, and null removes it', () => {
  sessionStorage.setItem('count', '3');
  sessionStorage.setItem('text', 'not JSON');
  expect(renderHook(() => useSessionStorage('count', 0)).result.current[0]).toBe(3);
  expect(renderHook(() => useSessionStorage('text', '')).result.current[0]).toBe('not JSON');

  const { result } = renderHook(() => useSessionStorage<string | null>('tab', 'notes'));
  expect(result.current[0]).toBe('notes');
  expect(sessionStorage.getItem('tab')).toBeNull();
  act(() => result.current[1]('fields'));
  expect(sessionStorage.getItem('tab')).toBe('"fields"');
  act(() => result.current[1](null));
  expect(sessionStorage.getItem('tab')).toBeNull();
});

test('local state keeps texts as they are, and changes within one event add up', () => {
  const { result } = renderHook(() => useLocalStorage('count', 0));
  act(() => {
    result.current[1]((count) => count + 1);
    result.current[1]((count) => count + 1);
  });
  expect(result.current[0]).toBe(2);
  expect(localStorage.getItem('count')).toBe('2');

  const text = renderHook(() => useLocalStorage('device', 'default'));
  act(() => text.result.current[1]('mic 1'));
  expect(localStorage.getItem('device')).toBe('mic 1');
  localStorage.setItem('device', '');
  expect(renderHook(() => useLocalStorage('device', 'default')).result.current[0]).toBe('default');
});

test('a storage that refuses never breaks a screen', () => {
  const refuse = () => {
    throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
  };
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('localStorage', { getItem: refuse, setItem: refuse });
  vi.stubGlobal('sessionStorage', { getItem: refuse, setItem: refuse });
  for (const useStorage of [useLocalStorage, useSessionStorage]) {
    const { result } = renderHook(() => useStorage('key', 'a'));
    act(() => result.current[1]('b'));
    expect(result.current[0]).toBe('b');
  }
  expect(warn).toHaveBeenCalledTimes(4);
  vi.unstubAllGlobals();
});
