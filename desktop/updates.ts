import { UpdateSourceType, updateElectronApp } from 'update-electron-app';
import type { UpdateAvailableInfo } from '../src/core/desktop-bridge.ts';
import { settings } from '../src/core/settings.ts';

const S3_UPDATE_BUCKET_URL = settings.updateBucketUrl;

/** Keeps the installed application current. Without an HTTPS address to ask, it stays as it is. */
export function startUpdates(onDownloaded: (info: UpdateAvailableInfo) => void) {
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
