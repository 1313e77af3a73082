import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { useChange } from '../../core/change.ts';
import { createMeetingType } from '../meeting-type-changes.ts';
import { typeKeys } from '../meeting-types.ts';

const { functions } = endpoints.v1.teams.meetingTypes;

interface NewTypeRequest {
  teamId: string;
  name: string;
  /** The content library from which the type is made. */
  trainingDataId?: string;
  /** The job description from which the type is made. */
  file?: File;
  /** Fires when nobody waits for the type any more. */
  signal: AbortSignal;
}

/**
 * Creates a personal draft, either empty, from the content library or from a job description. Returns its id.
 */
async function createDraft({ teamId, name, trainingDataId, file, signal }: NewTypeRequest) {
  const draft = { name, scope: 'account', status: 'draft' } as const;
  if (file) {
    const form = new FormData();
    for (const [part, value] of Object.entries({ file, ...draft })) form.append(part, value);
    const path = functions.generateMeetingTypeFromJobDescription(teamId);
    return (await instance.post(path, form, { signal })).data.data;
  }
  if (trainingDataId) {
    const path = functions.generateMeetingTypeFromTrainingData(teamId);
    return (await instance.post(path, { ...draft, trainingDataId }, { signal })).data.data;
  }
  return createMeetingType({ teamId, ...draft }, signal);
}

export const useCreateDraft = () => useChange(createDraft, { refresh: typeKeys });
