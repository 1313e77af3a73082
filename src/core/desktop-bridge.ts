export type RecordingStatus = 'idle' | 'in-progress';

/** Downloaded update, as the update client reports it. "releaseData" is the release's date. */
export type UpdateAvailableInfo = {
  releaseData: Date;
  releaseName: string;
  releaseNotes: string;
  updateURL: string;
};

/** Request to record: with the notification's title, or undefined from the tray. */
export type RecordRequest = { title: string } | undefined;

/**
 * Functions of the desktop shell for the page. Callbacks stay registered for the life of the page; screens subscribe
 * through the functions below, which can be undone.
 */
export type DesktopBridge = {
  enableLoopbackAudio: () => Promise<void>;
  disableLoopbackAudio: () => Promise<void>;
  notify: (title: string, body: string) => void;
  onUpdateAvailable: (callback: (info: UpdateAvailableInfo) => void) => void;
  /** Quits the application and installs the downloaded update. */
  restart: () => void;
  onRecordMeeting: (callback: (request: RecordRequest) => void) => void;
  /** Tells whether a screen answers record requests. The shell keeps them until one does. */
  hearsRecordRequests: (hearsRequests: boolean) => void;
  onRecordMeetingStop: (callback: () => void) => void;
  /** Passes on the callback address to which a consent page has led. */
  onConsentAnswer: (callback: (address: string) => void) => void;
  /** Tells the tray whether a recording runs. */
  onRecordingStatus: (status: RecordingStatus) => void;
  clearIgnoredNotifications: () => void;
  /**
   * Clears cookies, caches and every stored value of the page, local storage included. Its databases stay:
   * recordings wait there until they are sent.
   */
  clearSessionCache: () => Promise<void>;
};

declare global {
  var DesktopBridge: DesktopBridge | undefined;
}

/** Connection to the desktop shell; undefined on the web. */
export const desktopBridge = globalThis.DesktopBridge;

/**
 * Turns a registration that lasts as long as the page into subscriptions that a screen can end. `tell` learns whether
 * there are any.
 */
const subscription = <Payload>(
  register?: (callback: (payload: Payload) => void) => void,
  tell?: (isHeard: boolean) => void,
) => {
  const listeners = new Set<(payload: Payload) => void>();
  let registered = false;
  return (listener: (payload: Payload) => void) => {
    if (!register) return () => {};
    if (!registered) {
      registered = true;
      register((payload) => {
        for (const each of [...listeners]) each(payload);
      });
    }
    listeners.add(listener);
    tell?.(true);
    return () => {
      listeners.delete(listener);
      tell?.(listeners.size > 0);
    };
  };
};

// Each returns the function that ends the subscription, so that an effect can return that as it is.
export const subscribeToUpdateAvailable = subscription(desktopBridge?.onUpdateAvailable);
export const subscribeToRecordRequests = subscription(
  desktopBridge?.onRecordMeeting,
  desktopBridge?.hearsRecordRequests,
);
export const subscribeToStopRequests = subscription<void>(desktopBridge?.onRecordMeetingStop);
export const subscribeToConsentAnswers = subscription(desktopBridge?.onConsentAnswer);

/**
 * Whether an update is ready. Kept for the life of the page, since the screen at that moment may have no place to
 * show it.
 */
let isUpdateReady = false;
subscribeToUpdateAvailable(() => {
  isUpdateReady = true;
});
export const hasUpdate = () => isUpdateReady;

/** Name of the window by which the shell tells a consent page from other new windows. */
export const CONSENT_WINDOW = 'consent';

/**
 * Sends the member to an outside system's consent page. The web form leaves for it and comes back through the
 * callback route; the desktop form shows it in a window of its own and stays on its screen, which may hold a meeting.
 */
export function openConsentPage(address: string): void {
  if (desktopBridge) window.open(address, CONSENT_WINDOW);
  else window.location.assign(address);
}
