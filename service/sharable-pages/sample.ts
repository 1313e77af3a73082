import type { FieldConfig } from '../../src/branding/branding.ts';
import { brandings } from '../branding/routes.ts';
import { meetings } from '../meetings/meetings.ts';
import { recordings } from '../recordings/recordings.ts';
import { newId } from '../server/ids.ts';
import type { Service } from '../server/routing.ts';
import { addSnippet, newSnippet } from '../snippets/snippets.ts';
import type { Member } from '../teams/make-team.ts';
import { sharablePages } from './pages.ts';

/** Snippets of the sample meetings, by the meeting's name. */
const SNIPPETS = {
  'Phone Screen: Daniel Brooks': [
    {
      title: 'From twelve hours to ten minutes',
      description: 'What his team has made of the nightly forecast',
      startTime: 39,
      endTime: 52,
    },
    { title: 'Why he is looking around', description: '', startTime: 55, endTime: 67 },
  ],
  'Intake Call: Tidewater Energy': [
    {
      title: 'Three months after the start',
      description: 'What has to be true by then',
      startTime: 12,
      endTime: 23,
    },
  ],
};

const LOGO = `<svg xmlns="http://www.w3.org/2000/svg" width="232" height="72" viewBox="0 0 232 72"><rect width="72" height="72" rx="16" fill="#0B6E8A"/><path d="M15 44q10.5-15 21 0t21 0M15 30q10.5-15 21 0t21 0" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round"/><text x="88" y="47" font-family="Georgia,serif" font-size="32" fill="#0B3C49">Harbour</text></svg>`;

const shown = (value: string | null): FieldConfig => ({ isEnabled: true, value });

/** Sample submittal with its snippets and the team's branding. */
export async function makeSampleSubmittal(service: Service, owner: Member): Promise<void> {
  const { store } = service;
  const { teamId, accountId } = owner;
  for (const [description, chosen] of Object.entries(SNIPPETS)) {
    const recording = store.get(recordings, store.first(meetings, { teamId, description })?.$id ?? '');
    for (const each of recording ? chosen : []) await addSnippet(service, newSnippet(recording!, each));
  }
  const screening = store.first(meetings, { teamId, description: 'Phone Screen: Daniel Brooks' })!;
  store.insert(sharablePages, {
    teamId,
    accountId,
    referenceId: newId(),
    title: 'Daniel Brooks for Tidewater Energy',
    description: 'Two moments of our first conversation, and his profile.',
    layoutId: 'feature',
    meetingIds: [screening.$id],
    datasources: [
      ...screening.recordingSnippets.map(({ $id }) => ({ type: 'snippet' as const, sourceId: $id })),
      { type: 'document' as const, sourceId: 'Candidate Profile' },
    ].map((source) => ({ $id: newId(), meetingId: screening.$id, ...source })),
  });
  store.insert(brandings, {
    $id: teamId,
    isEnabled: true,
    header: {
      templateId: '1-header',
      logoImage: shown(`data:image/svg+xml;base64,${Buffer.from(LOGO).toString('base64')}`),
      headerImage: shown(null),
      tagline: shown(null),
      caption: shown('People who keep the lights on'),
      email: shown('hello@harbour-talent.example'),
      phoneNumber: shown('+1 617 555 0100'),
      color: '#E6F2F5',
      fontColor: '#0B3C49',
      font: 'Georgia',
    },
    footer: {
      templateId: '2-footer',
      tagline: shown('Harbour Talent'),
      address: shown('12 Quay Street, Boston'),
      copyright: shown('© Harbour Talent'),
      instagram: shown(null),
      linkedIn: shown('harbour-talent'),
      xTwitter: shown(null),
      color: '#0B3C49',
      fontColor: null,
      font: 'Georgia',
    },
    miscellaneous: { documentBgColor: null, headingFont: 'Georgia', bodyFont: 'Arial', bodyFontColor: null },
  });
}
