import { UpdateSourceType, updateElectronApp } from 'update-electron-app';
import type { UpdateAvailableInfo } from '../src/core/desktop-bridge.ts';

/** The static storage that holds the releases; only HTTPS is accepted. */
const S3_UPDATE_BUCKET_URL = import.meta.env.VITE_UPDATE_BUCKET_URL;

/** Keeps the installed application current; a build without a usable feed address stays as it is. */
export function startUpdates(onDownloaded: (info: UpdateAvailableInfo) => void) {
  if (!S3_UPDATE_BUCKET_URL) {
    console.log('No updates: this build has no feed address');
    return;
  }
  try {
    updateElectronApp({
      updateSource: {
        type: UpdateSourceType.StaticStorage,
        baseUrl: `${S3_UPDATE_BUCKET_URL}/noterra/${process.platform}/${process.arch}`,
      },
      onNotifyUser: ({ releaseDate, releaseName, releaseNotes, updateURL }) =>
        onDownloaded({ releaseData: releaseDate, releaseName, releaseNotes, updateURL }),
    });
  } catch (error) {
    console.error('No updates:', error);
  }
}
