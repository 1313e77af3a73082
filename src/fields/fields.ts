import { queryOptions, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { SOON_MS } from '../core/api/list-refresh.ts';
import { useChange } from '../core/change.ts';
import { queryClient } from '../core/query-client.ts';
import { fieldSuggestionsKey } from '../meetings/linked-record.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { Logger } from '../ui/logger.ts';
import type { SelectOption } from '../ui/select-option.ts';

const { fields: fieldPaths } = endpoints.v1.teams.meetings;

export interface Money {
  amount: number | null;
  currency: string;
}

export interface Salary extends Money {
  timeframe: string;
}

/** Value of a field: a list for "multi-select", an object for "money" and "salary". */
export type FieldValue = string | number | boolean | string[] | Money | Salary | null;

/** Description of a linked record's field, with the rules for its value. */
export interface FieldSchema {
  /** Label of the field. */
  description: string;
  /** Whether the field may be emptied. */
  nullable?: boolean;
  /** Whether what is new joins the text that the record holds, as with comments. */
  isAddedTo?: boolean;
  options?: SelectOption<string | boolean>[];
  /** Values of a "select" without options. */
  enum?: string[];
  properties?: { currency: { enum: string[] }; timeframe?: { enum: string[] } };
}

/** Types that can be shown and written; fields of others are left out. */
const FIELD_TYPES = ['text', 'boolean', 'number', 'money', 'select', 'multi-select', 'salary'] as const;

export interface RecordField {
  id: string;
  type: (typeof FIELD_TYPES)[number];
  schema: FieldSchema;
}

/** Field of the linked record, with what it holds and what the service proposes for it. */
export interface FieldSuggestion extends RecordField {
  value?: FieldValue;
  /** Absent when nothing is proposed. */
  suggested?: FieldValue;
}

/** Field with the id of its record, by which it comes back to be written. */
export interface FieldOfRecord extends FieldSuggestion {
  recordId: string;
  value: FieldValue;
  /** Whether a model may soon propose something else. */
  isPreliminary?: boolean;
}

/** Field with the value that is written, and the one that the member saw in the record. */
interface WrittenField extends FieldOfRecord {
  basis?: FieldValue;
}

/** Meeting with its linked record, since another record has other fields. */
interface LinkedRecord extends MeetingIds {
  externalContactId: string;
}

async function getMeetingFieldSuggestions({ teamId, meetingId }: MeetingIds) {
  const path = fieldPaths.getFieldSuggestions(teamId, meetingId);
  const { data } = (await instance.get(path)).data;
  return data.filter(({ type }) => {
    const isKnown = FIELD_TYPES.includes(type);
    if (!isKnown) Logger.warn(`renderEditDialog() ignoring unsupported type. type=${type}`);
    return isKnown;
  });
}

const fieldSuggestionsQuery = ({ externalContactId, ...ids }: LinkedRecord) =>
  queryOptions({
    queryKey: [...fieldSuggestionsKey(ids), externalContactId],
    queryFn: () => getMeetingFieldSuggestions(ids),
  });

/** Whether a model is still reading the meeting, so that plain rules have made the proposals. */
export const arePreliminary = (fields: FieldOfRecord[] = []): boolean =>
  fields.some(({ isPreliminary }) => isPreliminary);

export const useMeetingFieldSuggestions = (record: LinkedRecord) =>
  useQuery({
    ...fieldSuggestionsQuery(record),
    refetchOnMount: 'always',
    refetchOnWindowFocus: true,
    // A list that could not be read again may propose what the notes no longer say.
    refetchInterval: ({ state }) => (state.error !== null || arePreliminary(state.data)) && SOON_MS,
  });

/** Writes the fields' values into the linked record. The service refuses where a colleague was quicker. */
async function updateMeetingFields({
  teamId,
  meetingId,
  fields,
}: MeetingIds & { fields: WrittenField[] }): Promise<void> {
  await instance.put(fieldPaths.updateMeetingFields(teamId, meetingId), { fields });
}

export const useUpdateMeetingFields = (record: LinkedRecord) =>
  useChange(
    async (fields: WrittenField[]) => {
      await updateMeetingFields({ ...record, fields });
      // Puts what was saved into the list, which is right then even if it can't be read again.
      queryClient.setQueryData(fieldSuggestionsQuery(record).queryKey, (before) =>
        before?.map((field) => ({ ...field, ...fields.find(({ id }) => id === field.id) })),
      );
    },
    { refresh: () => [fieldSuggestionsKey(record)] },
  );
