/** Member by whose press something has ended. */
export interface Presser {
  accountId: string;
  name: string;
}

/** The source that records a meeting, as the service last knew it. */
export interface ActiveSource {
  /** Present while a source is attached. */
  sourceId?: string;
  type?: 'bot' | 'phone' | 'telnyx' | 'conference' | 'local';
  options?: { status?: 'connecting' | 'waitingRoom' | 'recording' | 'paused' };
  /** The colleague who has disconnected the last bot or conference call, once none is attached. */
  endedBy?: Presser;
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

const DEFAULT_LENGTH_MS = 30 * 60_000;

/** End for a planned meeting that has none. */
export const getDefaultEndTime = (startTime: string): string =>
  new Date(Date.parse(startTime) + DEFAULT_LENGTH_MS).toISOString();

/** Most attachments that a meeting can have. */
export const MOST_ATTACHMENTS = 5;

/** A file that a member added to a meeting, unlike the documents that the service writes. */
export interface MeetingAttachment {
  $id: string;
  filename: string;
  /** A MIME type. */
  filetype: string;
  /** The account that uploaded it. */
  uploadedBy: string;
  $createdAt: string;
  /** Whether the service found no text in it that it can read. Only a meeting's details tell. */
  isUnreadable?: boolean;
}

/** A named part cut out of a meeting's recording. */
export interface RecordingSnippet {
  $id: string;
  meetingId: string;
  title: string;
  description: string;
  /** Whole seconds from the recording's start. */
  startTime: number;
  endTime: number;
  mediaType: 'audio' | 'video';
  /** State of the snippet; "pending" until the service has accepted it. */
  status: 'pending' | 'processing' | 'completed' | 'failed';
  $createdAt: string;
  $updatedAt: string;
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
  /** The linked record of the applicant-tracking system. */
  externalContactId: string | null;
  externalEventId: string | null;
  /** Id of the meeting's type; null stands for the built-in type "General". */
  meetingTypeId: string | null;
  meetingUrl: string;
  startTime: string;
  endTime: string;
  /** Whether it has ended by itself, once nobody was heard of any more. Who still records it goes on. */
  wasLeft?: boolean;
  /** The member who has ended it. */
  endedBy?: Presser;
  /** Length of the recording in seconds. */
  duration: number;
  /**
   * Whether its talk is a sample: nobody plays the people whom bots and conference calls meet. Its screens say
   * so, and nothing of it goes into a person's record, to a connected system or to a client.
   */
  hasSampleTalk?: boolean;
  participants: string[];
  phoneNumbers: string[];
  emails: string[];
  /** Persons of the team's records who took part; filled in when the meeting has ended. */
  personIds: string[];
  tags: string[];
  noteIds: string[];
  notes: unknown[];
  recordingSnippets: RecordingSnippet[];
  documents: MeetingAttachment[];
  events: unknown[];
  /** Set while the meeting is deleted and can be restored. */
  deletionId: string | null;
  deletedBy?: Presser;
  /** Whether only the owner may see the meeting. */
  private: boolean;
  embeddingPredictedMeetingTypeId: string;
  embeddingPredictedConfidence: number;
  /**
   * What became of a meeting that nobody has held: its planned time is over, it was only opened, or its recording has not
   * arrived. Lists alone tell.
   */
  neverHeld?: 'missed' | 'opened' | 'not uploaded';
  statusNotesPush: string | null;
  notesPushedAt: string | null;
}

export interface MeetingIds {
  teamId: string;
  meetingId: string;
}
