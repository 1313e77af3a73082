import { expect, test } from 'vitest';
import { endpoints } from './endpoints.ts';

test('a value fills its own segment or query value and nothing else', () => {
  const { teams } = endpoints.v1;
  expect(teams.meetingTypes.getMeetingTypes('abc', false, true)).toBe(
    '/v1/teams/abc/meeting-types?includeDisabled=false&includeDraft=true',
  );
  expect(teams.meetings.meetingDetails('abc', 'x/../y?z')).toBe(
    '/v1/teams/abc/meetings/x%2F..%2Fy%3Fz/details',
  );
  expect(teams.getExternalDatasourceUrl('t', 'r', 'd', 'a&b=c')).toMatch(/\?shareToken=a%26b%3Dc$/);
  expect(teams.createSharablePage('abc')).toBe('/v1/teams/abc/sharable-pages/');
  expect(() => teams.meetings.meetingDetails('abc', '..')).toThrow();
});
