import { expect, test, vi } from 'vitest';
import { retryIfAsync, safeRun } from './attempts.ts';
import { formatTime, getLongDateTime, getShortDate } from './dates.ts';
import { formatNewIds } from './ids.ts';
import { avatarColors, getAvatarColors, getInitials } from './initials.ts';
import { formatValueToLocaleString } from './numbers.ts';
import { formatPhoneNumber } from './phone-numbers.ts';
import { containsText } from './text.ts';

test('values are written for people', () => {
  const table: [unknown, unknown][] = [
    [getInitials('  Ana  Maria de Souza '), 'AS'],
    [getInitials('ana'), 'A'],
    [getInitials(undefined), ''],
    [getAvatarColors(''), avatarColors[0]],
    [getAvatarColors('b'), avatarColors[98 % 9]],
    [getLongDateTime(new Date(2025, 2, 5, 15, 7)), 'March 5, 2025 at 3:07 PM'],
    [getShortDate(new Date(2025, 2, 5)), 'Mar 5, 2025'],
    [getShortDate('no date'), ''],
    [formatTime(7), '00:07'],
    [formatTime(6000), '100:00'],
    [formatValueToLocaleString(1234567), (1234567).toLocaleString()],
    [formatValueToLocaleString(' 42 '), '42'],
    [formatValueToLocaleString('12%'), '12%'],
    [formatValueToLocaleString('   '), '   '],
    [formatPhoneNumber('+12025550123'), '+1 202 555 0123'],
    [formatPhoneNumber('anonymous'), 'anonymous'],
    [formatNewIds('a'.repeat(20)), `0000${'a'.repeat(20)}`],
    [formatNewIds('a'.repeat(24)), 'a'.repeat(24)],
  ];
  for (const [written, expected] of table) expect(written).toEqual(expected);
});

test('a request is repeated until its answer will do, and failures go no further', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const request = vi.fn().mockRejectedValueOnce(new Error('offline')).mockResolvedValue(2);
  await expect(retryIfAsync({ request, condition: (n) => n === 2, limit: 5 })).resolves.toBe(2);
  expect(request).toHaveBeenCalledTimes(2);
  await expect(retryIfAsync({ request, condition: () => false, limit: 3 })).resolves.toBeUndefined();
  expect(request).toHaveBeenCalledTimes(5);
  await expect(safeRun(Promise.reject(new Error('hung up')))).resolves.toBeUndefined();
  expect(error).toHaveBeenCalledTimes(2);
});

test.each([
  ['O’Brien', 'obrien'],
  ["Assistant's Number", 'assistant’s n'],
  ['Zoë Ångström', 'ZOE ang'],
  ['Łukasz Weiß-Sørensen', 'lukasz weiss-so'],
  ['Işıl Yıldız', 'isil yildiz'],
])('%s is found by "%s"', (text, wanted) => expect(containsText(text, wanted)).toBe(true));
