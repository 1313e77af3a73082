/** What feeds a meeting now, as the service last knew it. */
export interface ActiveSource {
  /** Present while a source is attached. */
  sourceId?: string;
  type?: 'bot' | 'phone' | 'telnyx' | 'conference';
  options?: { status?: 'connecting' | 'waitingRoom' | 'recording' | 'paused' };
}

export type MeetingStatus =
  | 'created'
  | 'started'
  | 'pending'
  | 'transcrpt'
  | 'intents'
  | 'summarize'
  | 'doc-gen'
  | 'completed'
  | 'failed'
  | 'cancelled';

/** The meeting can be captured. */
export const LIVE_STATUSES: readonly MeetingStatus[] = ['created', 'started'];

/** The service works on the recording, in this order. "transcrpt" is the service's own spelling. */
export const PROCESSING_STATUSES: readonly MeetingStatus[] = [
  'pending',
  'transcrpt',
  'intents',
  'summarize',
  'doc-gen',
];

/** A file that a member added to a meeting; the documents that the service writes are others. */
export interface MeetingAttachment {
  $id: string;
  filename: string;
  /** A MIME type. */
  filetype: string;
  /** The account that uploaded it. */
  uploadedBy: string;
  $createdAt: string;
}

export interface Meeting {
  $id: string;
  meetingId: string;
  $createdAt: string;
  $updatedAt: string;
  teamId: string;
  /** The member who owns the meeting. */
  accountId: string;
  hostName: string;
  /** The meeting's name. */
  description: string;
  isDescriptionGenerated: boolean;
  status: MeetingStatus;
  activeSource: ActiveSource | null;
  /** The linked applicant-tracking record. */
  externalContactId: string | null;
  externalEventId: string | null;
  /** None stands for the built-in type "General". */
  meetingTypeId: string | null;
  meetingUrl: string;
  startTime: string;
  endTime: string;
  /** Length of the recording in seconds. */
  duration: number;
  participants: string[];
  phoneNumbers: string[];
  emails: string[];
  tags: string[];
  noteIds: string[];
  notes: unknown[];
  recordingSnippets: unknown[];
  documents: MeetingAttachment[];
  events: unknown[];
  /** Set while the meeting is deleted and can be restored. */
  deletionId: string | null;
  /** Only the owner may see the meeting. */
  private: boolean;
  embeddingPredictedMeetingTypeId: string;
  embeddingPredictedConfidence: number;
  statusNotesPush: string | null;
  notesPushedAt: string | null;
}

/** A meeting before anything was read. */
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
