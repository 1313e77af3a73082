import { Notification } from 'electron';
import type { MainWindow } from './main-window.ts';
import type { ShellStorage } from './shell-storage.ts';

const IGNORED_KEY = 'ignored-notifications';

export type NotificationAction = { type: 'button'; id: string; text: string };

export type NotificationOptions = {
  /** Key in the list of ignored notifications; without one, a notification is never ignored. */
  id?: string;
  title: string;
  body: string;
  icon?: string;
  actions?: NotificationAction[];
  onClose?: () => void;
};

/** Shows the system's notifications; a click on one asks the page to record. */
export class NotificationService {
  readonly #mainWindow: Pick<MainWindow, 'requestRecording'>;
  readonly #store: Pick<ShellStorage, 'get' | 'set'>;
  /** Notifications on the screen. Without a reference they may be collected, and their clicks with them. */
  readonly #shown = new Set<Notification>();

  constructor(mainWindow: Pick<MainWindow, 'requestRecording'>, store: Pick<ShellStorage, 'get' | 'set'>) {
    this.#mainWindow = mainWindow;
    this.#store = store;
  }

  show({ id, title, body, icon = '', actions = [], onClose }: NotificationOptions): Notification {
    const notification = new Notification({ title, body, icon, actions });
    if (id && this.isNotificationIgnored(id)) {
      console.log('Notification ignored:', id, body);
      return notification;
    }
    const record = () => this.#mainWindow.requestRecording({ title });
    notification.on('click', record);
    notification.on('action', ({ actionIndex }) => {
      const action = actions[actionIndex];
      console.log('Notification action triggered:', action);
      if (action?.id === 'record_meeting') record();
      if (action?.id === 'ignore_notification' && id) this.setNotificationIgnored(id);
    });
    notification.on('close', () => {
      this.#shown.delete(notification);
      onClose?.();
    });
    this.#shown.add(notification);
    notification.show();
    return notification;
  }

  setNotificationIgnored(id: string) {
    this.#store.set(IGNORED_KEY, { ...this.#store.get(IGNORED_KEY), [id]: true });
  }

  isNotificationIgnored(id: string): boolean {
    return this.#store.get(IGNORED_KEY)?.[id] === true;
  }

  clearIgnoredNotifications() {
    this.#store.set(IGNORED_KEY, {});
  }
}
