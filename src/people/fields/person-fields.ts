import { queryOptions, useQuery } from '@tanstack/react-query';
import { changeStored } from '../../core/api/change-stored.ts';
import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { useChange } from '../../core/change.ts';
import { useFailureAlert } from '../../core/failure-alert.ts';
import type { PersonField } from '../field-types.ts';

/** Service calls for the fields that a team defined for its persons. */

const paths = endpoints.v1.teams;

async function getFields(teamId: string) {
  return (await instance.get(paths.getFields(teamId))).data;
}

const fieldsQuery = (teamId: string) =>
  queryOptions({
    queryKey: ['get-fields', teamId],
    queryFn: () => getFields(teamId),
    select: ({ fields }) => fields,
  });

export function useFields(teamId: string) {
  const query = useQuery(fieldsQuery(teamId));
  useFailureAlert(query.error);
  return query;
}

/** Fields that the service suggests. */
async function getPreConfiguredFields(teamId: string) {
  return (await instance.get(paths.getPreConfiguredFields(teamId))).data;
}

export function usePreConfiguredFields(teamId: string) {
  const query = useQuery({
    queryKey: ['get-pre-configured-fields', teamId],
    queryFn: () => getPreConfiguredFields(teamId),
    select: ({ data }) => data,
  });
  useFailureAlert(query.error);
  return query;
}

type ChangeFields = (now: PersonField[]) => PersonField[];

interface FieldsUpdate {
  change: ChangeFields;
  /** Text of the alert after the change has worked. */
  success: string;
}

/** Changes the team's fields. The service stores them as one list, so it is read again just before. */
async function setFields(teamId: string, change: ChangeFields): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    const { fields } = await getFields(teamId);
    await instance.post(paths.setFields(teamId), change(fields), unlessOvertaken);
  });
}

export const useSetFields = (teamId: string, failure?: string) =>
  useChange(({ change }: FieldsUpdate) => setFields(teamId, change), {
    success: ({ success }) => success,
    failure,
    refresh: () => [fieldsQuery(teamId).queryKey],
  });

export const addField =
  (field: PersonField): ChangeFields =>
  (now) => {
    if (now.some(({ key }) => key === field.key)) throw new Error('person_field_exists');
    return [...now, field];
  };

/** Changes a field, but only the properties that were edited. */
export const changeField =
  (before: PersonField, edited: Partial<PersonField>): ChangeFields =>
  (now) => {
    if (!now.some(({ key }) => key === before.key)) throw new Error('person_field_not_found');
    const changed = Object.entries(edited).filter(
      ([name, value]) => JSON.stringify(value) !== JSON.stringify(before[name as keyof PersonField]),
    );
    return now.map((field) =>
      field.key === before.key ? { ...field, ...Object.fromEntries(changed) } : field,
    );
  };

export type FieldFlag = 'lock' | 'hidden' | 'disabled';

/**
 * Flips flags of the selected fields relative to what the member saw, even if others have changed them since.
 */
export const switchFlags =
  (seen: PersonField[], flags: FieldFlag[]): ChangeFields =>
  (now) =>
    now.map((field) => {
      const before = seen.find(({ key }) => key === field.key);
      return before ? { ...field, ...Object.fromEntries(flags.map((flag) => [flag, !before[flag]])) } : field;
    });

export const removeFields =
  (keys: string[]): ChangeFields =>
  (now) =>
    now.filter(({ key }) => !keys.includes(key));
