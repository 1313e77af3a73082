import {
  queryOptions,
  skipToken,
  type UseQueryOptions,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { type ErrorCode, formatErrorMessage } from '../core/api/error-texts.ts';
import { useChange } from '../core/change.ts';
import { typeKeys } from '../meeting-types/meeting-types.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { Logger } from '../ui/logger.ts';
import type { ActiveSource, Meeting, MeetingIds } from './meeting.ts';
import { meetingListKeys, refreshMeetingLists } from './meetings.ts';

/** A meeting's note in one category. */
export interface MeetingNote {
  $id: string;
  name: string;
  /** The text that the member typed during the meeting, as HTML. */
  manualNote: string | null;
  /** The note as shown and edited after the meeting, as HTML. */
  combinedNote: string | null;
  /** Prompt from which the service writes the note. */
  prompt: string;
  /** Style of the note, from -1 to 1; -1 is none. */
  detailLevel: number;
  /** Whether only members write the note, never the service. */
  manualOnly: boolean;
  externalFieldIds: string[];
}

/** Script pages as HTML, shown one at a time. */
export interface MeetingScript {
  pages: string[];
}

export interface TranscriptSegment {
  /** Name of the speaker; empty where speakers are not told apart. */
  speaker: string;
  text: string;
  /** Milliseconds from the start of the recording. */
  start: number;
  end: number;
  /** Whether the text is a notice that tells why this part of the recording has no transcript. */
  isNotice?: boolean;
  /** Whether the words are only guessed, as in bad sound. No other text quotes them. */
  isUnclear?: boolean;
}

/** A document that the service wrote from the meeting; its name is unique within the meeting. */
export interface FollowUpDocument {
  name: string;
  updatedAt: string;
  size: number;
  /** "predefined" when it was written from a template of the meeting's type. */
  type: 'predefined' | 'adhoc';
  /** Whether it still asks for something in brackets, which keeps it from being published by itself. */
  hasGaps?: boolean;
  /** Whether its template has it published, which hasn't happened. */
  isUnpublished?: boolean;
  /** Whether that is because the words that it holds may be somebody else's than the linked person's. */
  mayBeOfAnother?: boolean;
}

/** A further record of the connected system to which the notes are linked. */
export interface NoteLink {
  id: string;
  label: string;
  value?: string | null;
  displayValue?: string | null;
  /** Fixed list of values; without it, values are found by search. */
  options?: { value: string; label: string }[];
}

/** The record of the connected system that a meeting is linked to. */
export interface LinkedContact {
  id: string;
  name: string;
  link: string;
  /** Key of the integration. */
  source: string;
}

/** Documents that are written anew since somebody has asked for it. */
export interface Renewal {
  /** Number of all of them, and names of those that aren't there yet. */
  all: number;
  left: string[];
  /** Why no more come. */
  failure?: { code: ErrorCode; message: string };
}

/** A colleague who may be talking in a live meeting, and by which kind of source. */
export interface OtherTalking {
  accountId: string;
  name: string;
  type: NonNullable<ActiveSource['type']>;
}

/** A meeting with everything that belongs to it. */
export interface MeetingDetails {
  meeting: Meeting;
  meetingNotes: MeetingNote[] | null;
  meetingScript: MeetingScript | null;
  speechData: TranscriptSegment[] | null;
  documents: FollowUpDocument[];
  noteLinks: NoteLink[];
  contact: LinkedContact | undefined;
  /** Whether the linked record lacks the notes as they are saved; absent where the service doesn't tell. */
  isPushDue: boolean | undefined;
  /** How much of the recording is heard already, in seconds, while the service listens to it. */
  hearing: { until: number; duration: number } | undefined;
  /** Whether the service is still writing the transcript, notes or documents. */
  areTextsDue: boolean | undefined;
  /** Whether a model has refused some of the texts, and whether notes are among them. */
  areTextsRefused: boolean | undefined;
  areNotesRefused: boolean | undefined;
  /** What people can do about texts that have not come so far. */
  adviceOnTexts: string | undefined;
  renewal: Renewal | undefined;
  /** How many lines of the live meeting were heard so far. */
  linesHeard: number | undefined;
  /** Colleagues who may be talking in the live meeting. */
  talking: OtherTalking[];
}

const meetingPaths = endpoints.v1.teams.meetings;

export async function getMeetingDetails(
  { teamId, meetingId }: MeetingIds,
  signal?: AbortSignal,
): Promise<ApiResponse<MeetingDetails>> {
  const path = meetingPaths.meetingDetails(teamId, meetingId);
  return (await instance.get(path, { signal })).data;
}

export const meetingDetailsQuery = (teamId?: string, meetingId?: string) =>
  queryOptions({
    queryKey: ['meeting-details', teamId, meetingId],
    queryFn:
      teamId && meetingId ? ({ signal }) => getMeetingDetails({ teamId, meetingId }, signal) : skipToken,
    select: ({ data }) => data,
  });

type DetailsConfig = Omit<
  UseQueryOptions<ApiResponse<MeetingDetails>, Error, MeetingDetails>,
  'queryKey' | 'queryFn' | 'select'
>;

/** A meeting's details; waits until both ids are known. Failures are left to the caller to report. */
export function useMeetingDetails(teamId?: string, meetingId?: string, config: DetailsConfig = {}) {
  return useQuery({
    ...meetingDetailsQuery(teamId, meetingId),
    refetchOnWindowFocus: true,
    ...config,
  } as UseQueryOptions<ApiResponse<MeetingDetails>, Error, MeetingDetails>);
}

/** Query keys to refresh after a change that only the meeting's own page shows. */
export const detailsKeys = ({ teamId, meetingId }: MeetingIds) => [
  meetingDetailsQuery(teamId, meetingId).queryKey,
];

/** Query keys to refresh after a change that lists show too. */
export const meetingKeys = (ids: MeetingIds) => [...detailsKeys(ids), ...meetingListKeys(ids)];

async function restoreMeeting({ teamId, meetingId }: MeetingIds): Promise<void> {
  await instance.post(meetingPaths.restoreMeeting(teamId, meetingId));
}

/** Restores a deleted meeting. The meeting, read again, shows the outcome. */
export const useRestoreMeeting = () => useChange(restoreMeeting, { refresh: meetingKeys });

async function updateMeetingName({ teamId, meetingId, name }: MeetingIds & { name: string }): Promise<void> {
  await instance.patch(meetingPaths.updateMeetingName(teamId, meetingId), { name });
}

/** Renames a meeting and shows the outcome. Rejects when the name wasn't saved. */
export function useUpdateMeetingName({ teamId, meetingId }: MeetingIds) {
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  return async (name: string) => {
    try {
      await updateMeetingName({ teamId, meetingId, name });
    } catch (error) {
      Logger.error(error);
      showAlert(formatErrorMessage(error as Error), 'error');
      throw error;
    }
    refreshMeetingLists(queryClient, teamId);
    await queryClient.invalidateQueries({ queryKey: meetingDetailsQuery(teamId, meetingId).queryKey });
    showAlert('Meeting name has been updated successfully', 'success');
  };
}

/** Sets a meeting's type; null stands for the built-in type "General". */
async function changeMeetingType({
  teamId,
  meetingId,
  meetingTypeId,
}: MeetingIds & { meetingTypeId: string | null }): Promise<void> {
  await instance.post(meetingPaths.functions.changeMeetingType(teamId, meetingId), { meetingTypeId });
}

export const useChangeMeetingType = () =>
  useChange(changeMeetingType, {
    success: 'Meeting type updated successfully',
    // A type that was deleted meanwhile is offered no longer.
    refresh: (request) => [...meetingKeys(request), ...typeKeys(request)],
  });

async function setMeetingAutojoin({
  teamId,
  meetingId,
  autoJoinEnabled,
}: MeetingIds & { autoJoinEnabled: boolean }): Promise<void> {
  await instance.post(meetingPaths.functions.setMeetingAutojoin(teamId, meetingId), { autoJoinEnabled });
}

/** Switches whether the bot joins the meeting by itself. */
export const useMeetingAutojoin = () =>
  useChange(setMeetingAutojoin, { refresh: meetingKeys, inTurn: 'auto-join' });
