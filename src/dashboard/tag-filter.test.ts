import { expect, it } from 'vitest';
import { getOwnTags, getTagOptions, replaceOwnTags, SOURCE_OPTIONS } from './tag-filter.ts';

const SOURCES = SOURCE_OPTIONS.map(({ value }) => value);
const connected = { connected: true, status: 'connected' } as const;

it('offers the tags of connected calendars and calling systems, not those of the whole team', () => {
  const integrations = {
    aircallTeam: connected,
    aircallMember: connected,
    googleCalendar: connected,
    microsoftOutlook: { connected: false, status: 'disconnected' },
    salesforce: connected,
  } as const;
  const labels = getTagOptions(integrations, []).map(({ label }) => label);
  expect(labels.slice(0, 4)).toEqual(['Google Calendar', 'Aircall', '', 'Bot Added Manually']);
  expect(getTagOptions(undefined, [])[0]?.label).toBe('Bot Added Manually');
  // A filter that nobody saw would hide meetings.
  expect(getTagOptions(integrations, ['microsoft_outlook'])[1]?.label).toBe('Microsoft Outlook');
});

it('shows no choice as every option, and keeps what another filter chose', () => {
  expect(getOwnTags(['autoJoin'], SOURCES)).toEqual(SOURCES);
  expect(getOwnTags(['autoJoin', 'voicemail'], SOURCES)).toEqual(['voicemail']);
  expect(replaceOwnTags(['voicemail'], SOURCES, SOURCES)).toEqual([]);
  expect(replaceOwnTags(['autoJoin', 'phone'], SOURCES, ['voicemail'])).toEqual(['autoJoin', 'voicemail']);
  expect(replaceOwnTags(['autoJoin'], SOURCES, SOURCES)).toEqual(['autoJoin']);
});
