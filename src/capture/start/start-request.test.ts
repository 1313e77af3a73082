import type { AxiosInstance } from 'axios';
import { expect, it, vi } from 'vitest';
import { instance } from '../../core/api/client.ts';
import { getNumbersToCall } from '../recording/sources/phone-numbers-to-call.ts';
import { getCreationQuery, getDefaultMeetingName } from './start-request.ts';

const team = { $id: 't', name: 'Team' };
const get = vi.spyOn(instance as AxiosInstance, 'get');

it('takes over what an outside link gives, and completes it from the record', async () => {
  get.mockResolvedValue({
    data: { data: { name: 'Ada', emails: ['ada@example.com'], phoneNumbers: ['+1'] } },
  });
  const given =
    'type=candidate&contactId=17&participant=b@example.com&participant=a@example.com&joinUrl=https://x&other=1';
  expect((await getCreationQuery(new URLSearchParams(given), team)).toString()).toBe(
    new URLSearchParams([
      ['teamId', 't'],
      ['participant', 'b@example.com'],
      ['participant', 'a@example.com'],
      ['participant', 'ada@example.com'],
      ['phoneNumber', '+1'],
      ['description', 'Ada'],
      ['contactId', 'candidate-17'],
      ['joinUrl', 'https://x'],
    ]).toString(),
  );
});

it('links a record that the service does not find, under the usual name', async () => {
  get.mockRejectedValue(new Error('contact_not_found'));
  // The name that is given can't be seen.
  const given = new URLSearchParams({ type: 'candidate', contactId: '17', description: '\u200b' });
  const query = await getCreationQuery(given, team);
  expect(Object.fromEntries(query)).toMatchObject({ contactId: 'candidate-17', integrationError: 'true' });
  expect(query.get('description')).toContain('Noterra Meeting: ');
  expect(getDefaultMeetingName(new Date(2026, 2, 3, 9, 5))).toBe('\u200bNoterra Meeting: Mar 3rd 9:05 am');
});

it('offers each number once, with the dial code of the region', () => {
  const numbers = ['2025550123', '+12025550123', '+442071234567'];
  expect(getNumbersToCall(numbers, { code: 'US' })).toEqual(['+12025550123', '+442071234567']);
  expect(getNumbersToCall(numbers)).toEqual(numbers);
});
