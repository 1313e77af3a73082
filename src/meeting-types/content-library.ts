import { queryOptions, useQuery } from '@tanstack/react-query';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { ONE_FRESH_READ, type ReadConfig } from '../core/api/read-config.ts';
import { useChange } from '../core/change.ts';
import type { ChangedMeanwhile } from '../ui/typed-text/changed-meanwhile.ts';
import { joinChanges } from '../ui/typed-text/join-changes.ts';
import type { DocumentTemplate } from './meeting-types.ts';

/** The team's content library, from which meeting types can be made. */
export interface TrainingData {
  $id: string;
  questions: string[];
  documentTemplates: Pick<DocumentTemplate, 'name' | 'value'>[];
}

const paths = endpoints.v1.teams.trainingData;

async function getTrainingDataList(teamId: string) {
  return (await instance.get(paths.getTrainingDataList(teamId))).data.data;
}

async function getTrainingData(teamId: string, trainingDataId: string) {
  const path = paths.getTrainingData(teamId, trainingDataId);
  return (await instance.get(path)).data.data;
}

const trainingDataKey = (teamId: string) => ['training-data', teamId];

const trainingDataListQuery = (teamId: string) =>
  queryOptions({
    queryKey: [...trainingDataKey(teamId), 'list'],
    queryFn: () => getTrainingDataList(teamId),
  });

/** The team's libraries; there is one at most. */
export const useTrainingDataList = (teamId: string, config?: ReadConfig) =>
  useQuery({ ...trainingDataListQuery(teamId), ...config });

/**
 * The library as its editor opens it: the one with the id or, without an id, the team's own (null if it has
 * none).
 */
export const useOpenedTrainingData = (teamId: string, trainingDataId?: string) =>
  useQuery({
    queryKey: [...trainingDataKey(teamId), 'opened', trainingDataId],
    queryFn: async () =>
      trainingDataId
        ? getTrainingData(teamId, trainingDataId)
        : ((await getTrainingDataList(teamId))[0] ?? null),
    ...ONE_FRESH_READ,
  });

interface SaveRequest extends Omit<TrainingData, '$id'> {
  teamId: string;
  /** The library as it was when its editing began; null for the team's first one. */
  opened: TrainingData | null;
}

const contentsOf = ({ questions, documentTemplates }: Omit<TrainingData, '$id'>) => ({
  questions,
  documentTemplates: documentTemplates.map(({ name, value }) => ({ name, value })),
});

/** Stores a new library, or only the changes to a known one, since a colleague may have changed the rest. */
async function saveTrainingData({ teamId, opened, ...edited }: SaveRequest, refusal?: ChangedMeanwhile) {
  const contents = contentsOf(edited);
  if (!opened) return void (await instance.post(paths.createTrainingData(teamId), contents));
  await changeStored(async (unlessOvertaken) => {
    const now = await getTrainingData(teamId, opened.$id);
    const joined = joinChanges(contentsOf(opened), contents, contentsOf(now), refusal);
    await instance.put(paths.updateTrainingData(teamId, opened.$id), joined, unlessOvertaken);
  });
}

export const useSaveTrainingData = (isNew: boolean) =>
  useChange(saveTrainingData, {
    success: `Training data ${isNew ? 'created' : 'updated'} successfully`,
    failure: (reason) =>
      formatErrorMessage(reason, `Failed to ${isNew ? 'create' : 'update'} training data. Please try again.`),
    refresh: ({ teamId }) => [trainingDataKey(teamId)],
  });
