import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { useChange } from '../../core/change.ts';
import { getCroppedImg, type PictureArea } from '../../ui/picture-cropper.tsx';
import { profilePictureKey } from '../profile-picture.ts';

// Separate from `profile-picture.ts`, which every page loads: the cropper is heavy.

interface NewPicture {
  accountId: string;
  picture: HTMLImageElement;
  /** The part of the picture that is kept. */
  area: PictureArea;
}

async function uploadProfilePicture({ accountId, picture, area }: NewPicture): Promise<void> {
  const form = new FormData();
  form.set('profilePicture', await getCroppedImg(picture, area));
  await instance.post(endpoints.v1.accounts.uploadProfilePicture(accountId), form);
}

async function deleteProfilePicture({ accountId }: { accountId: string }): Promise<void> {
  await instance.delete(endpoints.v1.accounts.deleteProfilePicture(accountId));
}

const refresh = () => [profilePictureKey];

export const useUploadProfilePicture = () =>
  useChange(uploadProfilePicture, { success: 'Profile picture updated successfully', refresh });

export const useDeleteProfilePicture = () =>
  useChange(deleteProfilePicture, { success: 'Profile picture deleted successfully', refresh });
