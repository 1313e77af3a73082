import type { Notification } from 'electron';
import { DarwinAppDetector, darwinMicApps } from './darwin-app-detector.ts';
import { getNotificationInfoMac, normalizeApp } from './detected-apps.ts';
import type { NotificationService } from './notifications.ts';

/** Offers to record when another application starts to use the microphone. macOS only. */
export class CallDetectionService {
  readonly #notifications: Pick<NotificationService, 'show'>;
  readonly #shownNotifications = new Map<string, Notification>();

  constructor(notifications: Pick<NotificationService, 'show'>) {
    this.#notifications = notifications;
  }

  start() {
    if (process.platform !== 'darwin') return;
    new DarwinAppDetector(
      (rawPath) => {
        const onClose = () => {
          this.#close(rawPath);
          // The call may go on: the next sighting counts as new.
          darwinMicApps.delete(rawPath);
        };
        this.#shownNotifications.set(rawPath, this.sendNotification(rawPath, onClose));
      },
      (rawPath) => this.#close(rawPath),
    );
  }

  sendNotification(rawPath: string, onClose: () => void): Notification {
    console.log('active-app: ', rawPath);
    const info = getNotificationInfoMac(normalizeApp(rawPath));
    console.log('notification-info:', info);
    return this.#notifications.show({ ...info, onClose });
  }

  #close(rawPath: string) {
    const notification = this.#shownNotifications.get(rawPath);
    this.#shownNotifications.delete(rawPath);
    notification?.close();
  }
}
