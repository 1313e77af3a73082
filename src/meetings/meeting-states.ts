import type { Meeting, MeetingStatus } from './meeting.ts';

/** Statuses that have a value in a table, in its order. The compiler asks each table for every new status. */
export const statusesWith = <Value>(
  table: Record<MeetingStatus, Value>,
  value: Value,
): readonly MeetingStatus[] =>
  (Object.keys(table) as MeetingStatus[]).filter((status) => table[status] === value);

/** What a meeting does in each status. The service processes it in this order; "transcrpt" is its own spelling. */
const PHASES: Record<MeetingStatus, 'live' | 'processing' | 'over'> = {
  created: 'live',
  started: 'live',
  pending: 'processing',
  transcrpt: 'processing',
  intents: 'processing',
  summarize: 'processing',
  'doc-gen': 'processing',
  completed: 'over',
  failed: 'over',
  cancelled: 'over',
};

/** Statuses in which a meeting can still be recorded. */
export const LIVE_STATUSES = statusesWith(PHASES, 'live');

export const isLive = ({ status }: { status: MeetingStatus }) => LIVE_STATUSES.includes(status);

/** Statuses in which the service works on the recording, in this order. */
export const PROCESSING_STATUSES = statusesWith(PHASES, 'processing');

/** Time after which the service has ended a meeting that its call has left. */
const LEFT_MS = 60_000;

/** Whether the meeting may soon change by itself, because it is being recorded or processed, or was just left. */
export const isUnderWay = (meeting: Pick<Meeting, 'status' | 'activeSource' | '$updatedAt'>) =>
  PROCESSING_STATUSES.includes(meeting.status) ||
  Boolean(meeting.activeSource) ||
  (isLive(meeting) && Date.now() - Date.parse(meeting.$updatedAt) < LEFT_MS);

/**
 * A meeting's fields when it was just created. Those that are stored by now lack what is added here: it has to be optional, or
 * a migration in `service/older-data.ts` supplies it.
 */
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
