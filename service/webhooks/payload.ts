import type { Meeting } from '../../src/meetings/meeting.ts';
import { hasText } from '../../src/ui/text.ts';
import { attachmentFile } from '../meetings/attached-documents.ts';
import { nameOfMeeting } from '../meetings/meetings.ts';
import { withParticipants } from '../meetings/persons-met.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { addressOfRecording } from '../recordings/recordings.ts';
import type { Service } from '../server/routing.ts';
import { findAnswer } from '../writing/answer-question.ts';
import { shareable } from '../writing/kept-parts.ts';
import { speechOf } from '../writing/passages.ts';

/** Time for which the addresses of files work that a webhook receives. */
const FILES_MS = 24 * 3_600_000;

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
  /** Recording, if it was kept and is no sample. Its address works for a day, as do those of the attachments. */
  recording: { url: string } | null;
  attachments: { name: string; type: string; url: string }[];
}

export type MeetingFiles = Pick<Service, 'store' | 'files'>;

/** Files of a meeting, with addresses that work for a day from now on. */
export function filesOf(service: MeetingFiles, meeting: Meeting) {
  const url = meeting.hasSampleTalk ? undefined : addressOfRecording(service, meeting, FILES_MS);
  const attachments = meeting.documents.map(({ $id, filename: name, filetype: type }) => {
    const file = attachmentFile(meeting.$id, $id);
    return { name, type, url: service.files.address(file, 'read', { lifetimeMs: FILES_MS, download: name }) };
  });
  return { recording: url ? { url } : null, attachments };
}

export function payloadOf(service: MeetingFiles, meeting: Meeting): CompletedMeeting {
  const { store } = service;
  const texts = shareable(teamTextsOf(store, meeting));
  const notes = (texts.meetingNotes ?? []).map(({ name, combinedNote }) => ({
    name,
    text: combinedNote ?? '',
  }));
  const question = { question: 'Summarize this meeting', history: [] };
  const { $id, hostName, startTime, endTime, duration, participants } = withParticipants(store, meeting);
  const name = nameOfMeeting(meeting);
  return {
    type: 'meeting.completed',
    meeting: { id: $id, name, host: hostName, startTime, endTime, duration, participants },
    summary: notes.some(({ text }) => hasText(text)) ? findAnswer(texts, question) : '',
    notes,
    transcript: speechOf(texts),
    ...filesOf(service, meeting),
  };
}

export const SAMPLE_PAYLOAD: CompletedMeeting = {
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
};
