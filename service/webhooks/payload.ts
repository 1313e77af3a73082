import type { Meeting } from '../../src/meetings/meeting.ts';
import { hasText } from '../../src/ui/text.ts';
import type { WebhookEventType } from '../../src/webhooks/webhook-rules.ts';
import { nameOfMeeting } from '../meetings/meetings.ts';
import { withParticipants } from '../meetings/persons-met.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { recordings } from '../recordings/recordings.ts';
import { ownAddress } from '../server/own-pages.ts';
import type { Service } from '../server/routing.ts';
import { wasSaid } from '../transcripts/notices.ts';
import { shareable } from '../writing/reading/kept-parts.ts';
import { writeSummary } from '../writing/tasks.ts';

/** Completed meeting as a webhook receives it. */
export interface CompletedMeeting {
  type: 'meeting.completed';
  meeting: {
    id: string;
    name: string;
    host: string;
    startTime: string;
    endTime: string;
    /** Length in seconds. */
    duration: number;
    participants: string[];
  };
  /** Summary in Markdown. */
  summary: string;
  /** Notes as HTML texts. */
  notes: { name: string; text: string }[];
  /** Passages with times in milliseconds from the start of the recording. */
  transcript: { speaker: string; text: string; start: number; end: number }[];
  /**
   * Recording, if it was kept and is no sample. Its address works for a day, as do those of the attachments, unless the meeting
   * becomes private or is deleted.
   */
  recording: { url: string } | null;
  attachments: { name: string; type: string; url: string }[];
}

export type Sending = Pick<Service, 'store' | 'settings'>;

/** Files of a meeting as an event names them. Whoever asks for one is sent on to storage. */
export function filesOf({ store, settings }: Sending, meeting: Meeting, eventId: string) {
  const addressOf = (file: string) => ownAddress(settings, `/webhook-files/${eventId}/${file}`);
  const isKept = store.get(recordings, meeting.$id) !== undefined && !meeting.hasSampleTalk;
  return {
    recording: isKept ? { url: addressOf('recording') } : null,
    attachments: meeting.documents.map(({ $id, filename: name, filetype: type }) => ({
      name,
      type,
      url: addressOf($id),
    })),
  };
}

async function tellCompleted(service: Sending, meeting: Meeting, eventId: string): Promise<CompletedMeeting> {
  const { store } = service;
  const texts = shareable(teamTextsOf(store, meeting));
  const notes = (texts.meetingNotes ?? []).map(({ name, combinedNote }) => ({
    name,
    text: combinedNote ?? '',
  }));
  const { $id, hostName, startTime, endTime, duration } = meeting;
  const [named] = await withParticipants(store, [meeting]);
  const name = nameOfMeeting(meeting);
  return {
    type: 'meeting.completed',
    meeting: {
      id: $id,
      name,
      host: hostName,
      startTime,
      endTime,
      duration,
      participants: named!.participants,
    },
    summary: notes.some(({ text }) => hasText(text)) ? await writeSummary(texts) : '',
    notes,
    transcript: (texts.speechData ?? []).filter(wasSaid),
    ...filesOf(service, meeting, eventId),
  };
}

/** What each event tells of its meeting. */
export const payloads: Record<WebhookEventType, typeof tellCompleted> = {
  'meeting.completed': tellCompleted,
};

/** Example of each event, for whoever sets up a webhook. */
export const samplePayloads: Record<WebhookEventType, CompletedMeeting> = {
  'meeting.completed': {
    type: 'meeting.completed',
    meeting: {
      id: 'aB3dE5gH7jK9mN1pQ3rS5tU7',
      name: 'Phone Screen: Ada Byron',
      host: 'Olivia Hart',
      startTime: '2026-01-15T09:30:00.000Z',
      endTime: '2026-01-15T10:00:00.000Z',
      duration: 1800,
      participants: ['Ada Byron'],
    },
    summary: '**Pay**\n\n- Earns 155k and is looking for 170k.',
    notes: [{ name: 'Pay', text: '<p>Earns 155k and is looking for 170k.</p>' }],
    transcript: [{ speaker: 'Ada Byron', text: 'I am looking for 170k.', start: 61000, end: 64500 }],
    recording: { url: 'https://storage.noterra.example/phone-screen.webm?signature=a1b2c3' },
    attachments: [
      {
        name: 'resume.pdf',
        type: 'application/pdf',
        url: 'https://storage.noterra.example/resume.pdf?signature=d4e5f6',
      },
    ],
  },
};
