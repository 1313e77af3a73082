import type { AxiosRequestConfig } from 'axios';
import { useMemo } from 'react';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { useChange } from '../core/change.ts';
import { debounce } from '../ui/debounce.ts';
import { ChangedMeanwhile } from '../ui/typed-text/changed-meanwhile.ts';
import type { Meeting, MeetingIds } from './meeting.ts';
import { getMeetingDetails, meetingKeys, type NoteLink } from './meeting-details.ts';

const meetingPaths = endpoints.v1.teams.meetings;

/** Links the meeting to a record; null as the contact's id removes the link. */
async function linkContact(
  {
    teamId,
    meetingId,
    contactId,
    noteLinks = [],
  }: MeetingIds & { contactId: string | null; noteLinks?: Pick<NoteLink, 'id' | 'value'>[] },
  options?: AxiosRequestConfig,
): Promise<void> {
  const link = { contactId, noteLinks: noteLinks.map(({ id, value }) => ({ id, value })) };
  await instance.post(meetingPaths.functions.linkContact(teamId, meetingId), link, options);
}

/** Beginning of the query keys of the linked record's fields and the values suggested for them. */
export const fieldSuggestionsKey = ({ teamId, meetingId }: MeetingIds) => [
  'meeting-fields-suggestions',
  teamId,
  meetingId,
];

/** Change of the linked record or of one of its note links. */
export const useLinkContact = (failure = 'Failed to link record') =>
  useChange(
    (request: Parameters<typeof linkContact>[0] | NoteLinkChange) =>
      'noteLink' in request ? setNoteLink(request) : linkContact(request),
    {
      failure: (reason) => `${failure}. ${formatErrorMessage(reason)}`,
      // Another record has other fields, so the suggestions are read again.
      refresh: (ids) => [fieldSuggestionsKey(ids), ...meetingKeys(ids)],
    },
  );

interface NoteLinkChange extends MeetingIds {
  /** Id of the linked record that the member saw beside the note link. */
  externalContactId: string | null;
  noteLink: Pick<NoteLink, 'id' | 'value'>;
}

/**
 * Changes one note link. All of them are stored together with the record, so both are read again just before:
 * a colleague may have changed them.
 */
async function setNoteLink({ externalContactId, noteLink, ...ids }: NoteLinkChange): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    const { data } = await getMeetingDetails(ids);
    if (data.meeting.externalContactId !== externalContactId)
      throw new ChangedMeanwhile('linked_record_changed');
    const others = data.noteLinks.filter(({ id }) => id !== noteLink.id);
    const link = { ...ids, contactId: externalContactId, noteLinks: [...others, noteLink] };
    await linkContact(link, unlessOvertaken);
  });
}

/** Searches the values that a note link can be set to. */
async function searchNoteLinks(
  { teamId, meetingId, id, hint }: MeetingIds & { id: string; hint: string },
  signal?: AbortSignal,
) {
  const path = meetingPaths.notes.searchNoteLinks(teamId, meetingId, id);
  return (
    await instance.get(path, {
      params: { hint },
      signal,
    })
  ).data;
}

/** The search that a note link's menu calls while the member types. */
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
