import { queryOptions, skipToken, type UseQueryOptions, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { type ChangeOptions, useChange } from '../core/change.ts';
import { debounce } from '../ui/debounce.ts';
import { ChangedMeanwhile } from '../ui/error-texts.ts';
import { type Meeting, meetingListKeys } from './meetings.ts';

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
  /** Empty where speakers are not told apart. */
  speaker: string;
  text: string;
  /** Milliseconds from the start of the recording. */
  start: number;
  end: number;
  /** Nobody said it: it tells why this part of the recording has no transcript. */
  isNotice?: boolean;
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
  /** The linked record lacks the notes as they are saved. Absent where the service doesn't tell. */
  isPushDue?: boolean;
  /** The service still writes the transcript, notes or documents. */
  areTextsDue?: boolean;
  /** It has given up on some of them. */
  areTextsRefused?: boolean;
}

interface MeetingIds {
  teamId: string;
  meetingId: string;
}

const meetingPaths = endpoints.v1.teams.meetings;

export async function getMeetingDetails({ teamId, meetingId }: MeetingIds, signal?: AbortSignal) {
  const path = meetingPaths.meetingDetails(teamId, meetingId);
  return (await instance.get<ApiResponse<MeetingDetails>>(path, { signal })).data;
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

/** A meeting's details; nothing is read before both ids are known. The caller reports a failure. */
export function useMeetingDetails(teamId?: string, meetingId?: string, config: DetailsConfig = {}) {
  return useQuery({
    ...meetingDetailsQuery(teamId, meetingId),
    refetchOnWindowFocus: true,
    ...config,
  } as UseQueryOptions<ApiResponse<MeetingDetails>, Error, MeetingDetails>);
}

/** What a change of a meeting's own content touches. */
export const detailsKeys = ({ teamId, meetingId }: MeetingIds) => [
  meetingDetailsQuery(teamId, meetingId).queryKey,
];

/** What a change touches that lists show too. */
export const meetingKeys = (ids: MeetingIds) => [...detailsKeys(ids), ...meetingListKeys(ids)];

/** No type id stands for the built-in type "General". */
export async function changeMeetingType({
  teamId,
  meetingId,
  meetingTypeId,
}: MeetingIds & { meetingTypeId: string | null }): Promise<void> {
  await instance.post(meetingPaths.functions.changeMeetingType(teamId, meetingId), { meetingTypeId });
}

export const useChangeMeetingType = () =>
  useChange(changeMeetingType, { success: 'Meeting type updated successfully', refresh: meetingKeys });

export async function setMeetingAutojoin({
  teamId,
  meetingId,
  autoJoinEnabled,
}: MeetingIds & { autoJoinEnabled: boolean }): Promise<void> {
  await instance.post(meetingPaths.functions.setMeetingAutojoin(teamId, meetingId), { autoJoinEnabled });
}

/** Whether the bot joins the meeting by itself. */
export const useMeetingAutojoin = () => useChange(setMeetingAutojoin, { refresh: meetingKeys });

async function privacySettings({
  teamId,
  meetingId,
  private: isPrivate,
}: MeetingIds & { private: boolean }): Promise<void> {
  await instance.post(meetingPaths.functions.privacySetupForMeetings(teamId, meetingId), {
    private: isPrivate,
  });
}

export const useSetPrivacy = (told: Pick<ChangeOptions<unknown>, 'success' | 'showsError'> = {}) =>
  useChange(privacySettings, { ...told, refresh: meetingKeys });

/** A meeting's privacy is its owner's matter alone, whatever rights others have. */
export function canToggleMeetingPrivacy(
  hasScope: (scope: string) => boolean,
  meetingOwnerId: string,
  currentUserId: string | undefined,
): boolean {
  return meetingOwnerId === currentUserId && hasScope('meetings.edit') && hasScope('meetings:private.edit');
}

/** No contact id unlinks the record. */
export async function linkContact({
  teamId,
  meetingId,
  contactId,
  noteLinks = [],
}: MeetingIds & { contactId: string | null; noteLinks?: Pick<NoteLink, 'id' | 'value'>[] }): Promise<void> {
  await instance.post(meetingPaths.functions.linkContact(teamId, meetingId), {
    contactId,
    noteLinks: noteLinks.map(({ id, value }) => ({ id, value })),
  });
}

/** Where the keys begin under which the linked record's fields are kept, with the values proposed for them. */
export const fieldSuggestionsKey = ({ teamId, meetingId }: MeetingIds) => [
  'meeting-fields-suggestions',
  teamId,
  meetingId,
];

/** Links another record, or changes one of the links that go with it. */
export const useLinkContact = (failure = 'Failed to link record') =>
  useChange(
    (request: Parameters<typeof linkContact>[0] | NoteLinkChange) =>
      'noteLink' in request ? setNoteLink(request) : linkContact(request),
    {
      failure,
      // Another record has other fields to suggest values for.
      refresh: (ids) => [fieldSuggestionsKey(ids), ...meetingKeys(ids)],
    },
  );

interface NoteLinkChange extends MeetingIds {
  /** The record that the member saw beside the link. */
  externalContactId: string | null;
  noteLink: Pick<NoteLink, 'id' | 'value'>;
}

/** The links are stored as a whole with the record, so both are read just before: a colleague may have changed them. */
async function setNoteLink({ externalContactId, noteLink, ...ids }: NoteLinkChange): Promise<void> {
  const { data } = await getMeetingDetails(ids);
  if (data.meeting.externalContactId !== externalContactId)
    throw new ChangedMeanwhile('linked_record_changed');
  const others = data.noteLinks.filter(({ id }) => id !== noteLink.id);
  await linkContact({ ...ids, contactId: externalContactId, noteLinks: [...others, noteLink] });
}

/** Finds what one of a meeting's note links can be set to. */
export async function searchNoteLinks(
  { teamId, meetingId, id, hint }: MeetingIds & { id: string; hint: string },
  signal?: AbortSignal,
) {
  const path = meetingPaths.notes.searchNoteLinks(teamId, meetingId, id);
  return (
    await instance.get<ApiResponse<{ value?: string; displayValue?: string }[]>>(path, {
      params: { hint },
      signal,
    })
  ).data;
}

/** The search behind the chooser of a note link. */
export function useNoteLinkSearch({ teamId, $id: meetingId }: Meeting, id: string) {
  return useMemo(() => {
    const search = debounce(
      (hint: string, signal: AbortSignal) => searchNoteLinks({ teamId, meetingId, id, hint }, signal),
      300,
    );
    return async (hint: string) =>
      (await search(hint)).data.flatMap(({ value, displayValue }) =>
        value ? [{ id: value, name: displayValue || value }] : [],
      );
  }, [teamId, meetingId, id]);
}
