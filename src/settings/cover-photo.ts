import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { teamBannerKey } from '../core/membership.ts';
import { getCroppedImg, type PictureArea } from '../ui/picture-cropper.tsx';

interface CoverPhoto {
  teamId: string;
  /** Owner of the picture: the member or the whole team. */
  scope: 'account' | 'team';
  banner: Blob;
}

async function uploadTeamBanner({ teamId, scope, banner }: CoverPhoto): Promise<void> {
  const form = new FormData();
  form.set('banner', banner, crypto.randomUUID());
  form.set('scope', scope);
  await instance.put(endpoints.v1.teams.uploadTeamBanner(teamId), form);
}

type Crop = Omit<CoverPhoto, 'banner'> & { picture: HTMLImageElement; area: PictureArea };

/** Stores the chosen part of a picture as the meeting bot's picture. */
export const useSetCoverPhoto = () =>
  useChange(
    async ({ picture, area, ...owner }: Crop) =>
      uploadTeamBanner({ ...owner, banner: await getCroppedImg(picture, area) }),
    {
      success: 'Cover photo updated successfully',
      failure: 'Error updating cover photo',
      refresh: ({ teamId }) => [teamBannerKey(teamId)],
    },
  );
