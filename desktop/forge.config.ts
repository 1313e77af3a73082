import { existsSync } from 'node:fs';
import path from 'node:path';
import { FuseV1Options, FuseVersion } from '@electron/fuses';
import { MakerDeb } from '@electron-forge/maker-deb';
import { MakerDMG } from '@electron-forge/maker-dmg';
import { MakerRpm } from '@electron-forge/maker-rpm';
import { MakerSquirrel } from '@electron-forge/maker-squirrel';
import { MakerZIP } from '@electron-forge/maker-zip';
import { FusesPlugin } from '@electron-forge/plugin-fuses';
import type { ForgeConfig } from '@electron-forge/shared-types';
import { build } from 'vite';
import { StoragePublisher } from './storage-publisher.ts';

if (existsSync('.env')) process.loadEnvFile();
const { APPLE_API_KEY_ID, APPLE_API_ISSUER, NOTERRA_INSTALLER_ICON_URL, VITE_UPDATE_BUCKET_URL } =
  process.env;

/** The folder from which installed applications update themselves. */
const feed = (platform: string, arch: string) => `${VITE_UPDATE_BUCKET_URL}/noterra/${platform}/${arch}`;

/** Picks the built application and its description; everything else is bundled into these. */
const isPackaged = (file: string) =>
  ['', '/package.json', '/dist', '/dist/desktop'].includes(file) || file.startsWith('/dist/desktop/');

const linuxPackage = { options: { bin: 'Noterra', icon: 'public/icons/noterra-logo.png' } };

export default {
  packagerConfig: {
    name: 'Noterra',
    icon: 'public/icons/noterra-logo',
    asar: true,
    prune: false,
    ignore: (file: string) => !isPackaged(file),
    extendInfo: {
      NSMicrophoneUsageDescription: 'Noterra records your meetings with the microphone.',
      NSAudioCaptureUsageDescription: 'Noterra records what the others in a meeting say.',
      // Banners, the default, hide the buttons of a notification.
      NSUserNotificationAlertStyle: 'alert',
    },
    osxSign: {},
    // Without a key the application runs on the machine that built it, but macOS stops others from opening it.
    osxNotarize:
      APPLE_API_KEY_ID && APPLE_API_ISSUER
        ? {
            appleApiKey: path.resolve(`${APPLE_API_KEY_ID}.p8`),
            appleApiKeyId: APPLE_API_KEY_ID,
            appleApiIssuer: APPLE_API_ISSUER,
          }
        : undefined,
  },
  hooks: {
    generateAssets: async () => {
      await build({ mode: 'desktop' });
    },
  },
  plugins: [
    // The signed program may use microphone and screen, so it must run no code but its own.
    new FusesPlugin({
      version: FuseVersion.V1,
      [FuseV1Options.RunAsNode]: false,
      [FuseV1Options.EnableCookieEncryption]: true,
      [FuseV1Options.EnableNodeOptionsEnvironmentVariable]: false,
      [FuseV1Options.EnableNodeCliInspectArguments]: false,
      [FuseV1Options.EnableEmbeddedAsarIntegrityValidation]: true,
      [FuseV1Options.OnlyLoadAppFromAsar]: true,
    }),
  ],
  makers: [
    new MakerSquirrel((arch) => ({
      name: 'Noterra',
      authors: 'Noterra',
      setupIcon: 'public/favicon/icon.ico',
      iconUrl: NOTERRA_INSTALLER_ICON_URL,
      remoteReleases: VITE_UPDATE_BUCKET_URL && feed('win32', arch),
    })),
    new MakerZIP(
      (arch) => ({ macUpdateManifestBaseUrl: VITE_UPDATE_BUCKET_URL && feed('darwin', arch) }),
      ['darwin'],
    ),
    new MakerDeb(linuxPackage),
    new MakerRpm(linuxPackage),
    new MakerDMG({
      icon: 'public/icons/noterra-logo.icns',
      background: 'public/dmg-background-with-text.png',
      format: 'ULFO',
      overwrite: true,
      iconSize: 100,
      additionalDMGOptions: { window: { size: { width: 658, height: 498 } } },
      contents: [
        { x: 200, y: 310, type: 'file', path: './out/Noterra-darwin-arm64/Noterra.app' },
        { x: 460, y: 310, type: 'link', path: '/Applications' },
      ],
    }),
  ],
  publishers: VITE_UPDATE_BUCKET_URL ? [new StoragePublisher({ folderUrl: feed })] : [],
} satisfies ForgeConfig;
