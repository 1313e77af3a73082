import type { Meeting } from '../capture/meetings.ts';

/** One database-note category of a meeting. */
export interface MeetingNote {
  $id: string;
  name: string;
  /** What the member typed during the meeting, as HTML. */
  manualNote: string | null;
  /** The note as shown and edited after the meeting, as HTML. */
  combinedNote: string | null;
  /** What the service is told when it writes the note. */
  prompt: string;
  /** The note's style, from -1 to 1; -1 is none. */
  detailLevel: number;
  /** Written by hand only. */
  manualOnly: boolean;
  externalFieldIds: string[];
}

/** Pages of HTML, shown one at a time. */
export interface MeetingScript {
  pages: string[];
}

export interface TranscriptSegment {
  speaker: string;
  text: string;
  /** Milliseconds from the start of the recording. */
  start: number;
  end: number;
}

/** A document that the service wrote from the meeting; its name is unique within the meeting. */
export interface FollowUpDocument {
  name: string;
  updatedAt: string;
  size: number;
  type: string;
}

/** A further record of the connected system to which the notes are linked. */
export interface NoteLink {
  id: string;
  label: string;
  value?: string | null;
  displayValue?: string | null;
  /** A fixed list to choose from; without it, values are found by search. */
  options?: { value: string; label: string }[];
}

/** The record of the connected system that a meeting is linked to. */
export interface LinkedContact {
  id: string;
  name: string;
  link: string;
  /** The integration's key. */
  source: string;
}

/** A meeting with everything that belongs to it. */
export interface MeetingDetails {
  meeting: Meeting;
  meetingNotes: MeetingNote[] | null;
  meetingScript: MeetingScript | null;
  speechData: TranscriptSegment[] | null;
  documents: FollowUpDocument[];
  noteLinks: NoteLink[];
  contact?: LinkedContact;
}
