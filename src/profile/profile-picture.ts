import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { cropPicture, type PictureArea } from '../ui/picture-cropper.tsx';

/** A local address of the member's picture; the empty text when there is none. */
export async function getProfilePicture(accountId: string): Promise<string> {
  const path = endpoints.v1.accounts.getProfilePicture(accountId);
  const { data } = await instance.get<Blob>(path, { responseType: 'blob' });
  return data.size > 0 ? URL.createObjectURL(data) : '';
}

export const profilePictureQuery = (accountId?: string) =>
  queryOptions({
    queryKey: ['profile-picture', accountId],
    queryFn: accountId ? () => getProfilePicture(accountId) : skipToken,
  });

export const useProfilePicture = (accountId?: string) => useQuery(profilePictureQuery(accountId));

interface NewPicture {
  accountId: string;
  picture: HTMLImageElement;
  /** The part that is kept. */
  area: PictureArea;
}

export async function uploadProfilePicture({ accountId, picture, area }: NewPicture): Promise<void> {
  const form = new FormData();
  form.set('profilePicture', await cropPicture(picture, area));
  await instance.post(endpoints.v1.accounts.uploadProfilePicture(accountId), form);
}

export async function deleteProfilePicture({ accountId }: { accountId: string }): Promise<void> {
  await instance.delete(endpoints.v1.accounts.deleteProfilePicture(accountId));
}

const refresh = () => [['profile-picture']];

export const useUploadProfilePicture = () =>
  useChange(uploadProfilePicture, { success: 'Profile picture updated successfully', refresh });

export const useDeleteProfilePicture = () =>
  useChange(deleteProfilePicture, { success: 'Profile picture deleted successfully', refresh });
