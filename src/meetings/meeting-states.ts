import type { Meeting, MeetingStatus } from './meeting.ts';

/** Statuses in which a meeting can still be recorded. */
const LIVE_STATUSES: readonly MeetingStatus[] = ['created', 'started'];

export const isLive = ({ status }: { status: MeetingStatus }) => LIVE_STATUSES.includes(status);

/**
 * Statuses in which the service works on the recording, in this order. "transcrpt" is the service's own
 * spelling.
 */
export const PROCESSING_STATUSES: readonly MeetingStatus[] = [
  'pending',
  'transcrpt',
  'intents',
  'summarize',
  'doc-gen',
];

/** Whether the meeting will soon change by itself, because it is being recorded or processed. */
export const isUnderWay = ({ status, activeSource }: Pick<Meeting, 'status' | 'activeSource'>) =>
  PROCESSING_STATUSES.includes(status) || Boolean(activeSource);

/** Placeholder for a meeting that is not loaded yet. */
export const EMPTY_MEETING: Meeting = {
  $id: '',
  meetingId: '',
  $createdAt: '',
  $updatedAt: '',
  teamId: '',
  accountId: '',
  hostName: '',
  description: '',
  isDescriptionGenerated: false,
  status: 'created',
  activeSource: null,
  externalContactId: null,
  externalEventId: null,
  meetingTypeId: '',
  meetingUrl: '',
  startTime: '',
  endTime: '',
  duration: 0,
  participants: [],
  phoneNumbers: [],
  emails: [],
  personIds: [],
  tags: [],
  noteIds: [],
  notes: [],
  recordingSnippets: [],
  documents: [],
  events: [],
  deletionId: null,
  private: false,
  embeddingPredictedMeetingTypeId: '',
  embeddingPredictedConfidence: 0,
  statusNotesPush: null,
  notesPushedAt: null,
};
