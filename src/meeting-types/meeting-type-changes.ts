import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import type { ChangedMeanwhile } from '../ui/typed-text/changed-meanwhile.ts';
import { getMeetingType, type MeetingType, typeKeys } from './meeting-types.ts';

const paths = endpoints.v2.teams.meetingTypes;
const listPaths = endpoints.v1.teams.meetingTypes;

interface TeamRequest {
  teamId: string;
}

interface TypeRequest extends TeamRequest {
  meetingTypeId: string;
}

interface TypesRequest extends TeamRequest {
  meetingTypeIds: string[];
}

type NewMeetingType = TeamRequest &
  Pick<MeetingType, 'name' | 'scope' | 'status'> &
  Partial<Pick<MeetingType, 'script' | 'noteTemplate' | 'documentTemplates'>>;

/** Creates a type and returns its id. */
export async function createMeetingType({ teamId, ...type }: NewMeetingType, signal?: AbortSignal) {
  const { data } = await instance.post(paths.createMeetingType(teamId), type, {
    signal,
  });
  return data.data;
}

type Changes = Partial<
  Omit<MeetingType, '$id' | '$createdAt' | '$updatedAt' | 'default' | 'createdBy' | 'scorecard'>
>;

type MeetingTypeChange = TypeRequest & Changes;

/** Changes only the given fields; null empties a field. */
async function updateMeetingType({ teamId, meetingTypeId, ...change }: MeetingTypeChange) {
  await instance.patch(paths.updateMeetingType(teamId, meetingTypeId), change);
}

export const useUpdateMeetingType = (success?: (change: MeetingTypeChange) => string) =>
  useChange(updateMeetingType, { success, refresh: typeKeys });

type MeetingTypeEdit = TypeRequest & {
  status: MeetingType['status'];
  /** The changes to make, worked out from the type as it is stored now. */
  change: (now: MeetingType, refusal?: ChangedMeanwhile) => Changes;
};

async function editMeetingType(
  { teamId, meetingTypeId, status, change }: MeetingTypeEdit,
  refusal?: ChangedMeanwhile,
): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    const { data } = await getMeetingType(teamId, meetingTypeId);
    const content = { status, ...change(data.meetingType, refusal) };
    await instance.patch(paths.updateMeetingType(teamId, meetingTypeId), content, unlessOvertaken);
  });
}

export const useEditMeetingType = () => useChange(editMeetingType, { refresh: typeKeys });

async function cloneMeetingType({
  teamId,
  meetingTypeId,
  cloneScope,
}: TypeRequest & { cloneScope: MeetingType['scope'] }) {
  await instance.post(paths.cloneMeetingType(teamId, meetingTypeId), { cloneScope });
}

export const useCloneMeetingType = () =>
  useChange(cloneMeetingType, { success: 'Meeting type cloned successfully', refresh: typeKeys });

async function deleteMeetingType({ teamId, meetingTypeId }: TypeRequest) {
  await instance.delete(paths.deleteMeetingType(teamId, meetingTypeId));
}

export const useDeleteMeetingType = () =>
  useChange(deleteMeetingType, { success: 'Meeting type deleted successfully', refresh: typeKeys });

async function bulkArchiveMeetingTypes({ teamId, meetingTypeIds }: TypesRequest) {
  await instance.post(listPaths.bulkArchiveMeetngTypes(teamId), { meetingTypeIds });
}

export const useBulkArchiveMeetingTypes = () =>
  useChange(bulkArchiveMeetingTypes, { success: 'Meeting types archived successfully', refresh: typeKeys });

async function bulkDeleteMeetingTypes({ teamId, meetingTypeIds }: TypesRequest) {
  await instance.post(listPaths.bulkDeleteMeetngTypes(teamId), { meetingTypeIds });
}

export const useBulkDeleteMeetingTypes = () =>
  useChange(bulkDeleteMeetingTypes, { success: 'Meeting types deleted successfully', refresh: typeKeys });

async function reorderMeetingTypes({ teamId, ...order }: TypesRequest & { scope: MeetingType['scope'] }) {
  await instance.patch(listPaths.reorderMeetngTypes(teamId), order);
}

export const useReorderMeetingTypes = () =>
  useChange(reorderMeetingTypes, { success: 'Meeting types reordered successfully', refresh: typeKeys });

/** Makes a type the team's default; without an id the team has none. */
async function setDefaultMeetingType({ teamId, meetingTypeId }: TeamRequest & { meetingTypeId?: string }) {
  await instance.put(endpoints.v1.teams.functions.setDefaultMeetingType(teamId), { meetingTypeId });
}

export const useSetDefaultMeetingType = () =>
  useChange(setDefaultMeetingType, {
    success: 'Default meeting type updated successfully',
    failure: 'Error updating default meeting type',
    refresh: typeKeys,
  });
