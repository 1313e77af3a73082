import { expect, test, vi } from 'vitest';
import { retryIfAsync, safeRun } from './attempts.ts';
import { formatTime, getLongDateTime, getShortDate } from './dates.ts';
import { formatNewIds } from './ids.ts';
import { avatarColors, getAvatarColors, getInitials } from './initials.ts';
import { formatValueToLocaleString } from './numbers.ts';
import { formatPhoneNumber, getNumberToDial } from './phone-numbers.ts';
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

test.each([
  ['US', '(202) 555-0188', '+12025550188'],
  ['US', '1-202-555-0188', '+12025550188'],
  ['US', '011 44 20 7946 0018', '+442079460018'],
  ['US', '0044 20 7946 0018', '+442079460018'],
  ['US', '202.555.0188 x12', '+12025550188,12'],
  ['US', '+44 20 7946 0018 ext. 12', '+442079460018,12'],
  ['GB', '020 7946 0018', '+442079460018'],
  ['GB', '+44 (0)20 7946 0018', '+442079460018'],
  ['DE', '030/901820', '+4930901820'],
  ['DE', '00442079460018', '+442079460018'],
  ['AT', '00442079460018', '+442079460018'],
  ['CH', '044 668 18 00', '+41446681800'],
  ['FR', '06.12.34.56.78', '+33612345678'],
  ['AU', '0011 44 20 7946 0018', '+442079460018'],
  ['AU', '0044 20 7946 0018', '+442079460018'],
  ['KR', '0044 20 7946 0018', '+442079460018'],
  ['DE', '49 171 5550199', '+491715550199'],
  ['DE', '0491 5550199', '+494915550199'],
  ['US', '415', undefined],
])('a number that is written in %s as %s can be dialled', (country, text, number) => {
  expect(getNumberToDial(text, country)).toBe(number);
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
