import type { NotificationAction } from './notifications.ts';

/** Known macOS applications in matching order, with the title of their notification. */
const MAC_APPS = {
  'zoom.us': 'Zoom Call Detected',
  'Microsoft Teams': 'Teams Call Detected',
  Slack: 'Slack Huddle Detected',
  Webex: 'Webex Call Detected',
  FaceTime: 'FaceTime Call Detected',
  WhatsApp: 'WhatsApp Call Detected',
  'Google Chrome': 'Browser Call Detected',
  Discord: 'Discord Call Detected',
};

const WIN_APPS = ['Zoom.exe', 'Teams.exe', 'Slack.exe', 'Webex.exe', 'WhatsApp.exe'];

const ACTIONS: NotificationAction[] = [
  { type: 'button', id: 'record_meeting', text: 'Start Meeting' },
  { type: 'button', id: 'ignore_notification', text: 'Ignore These' },
];

/** The known application behind a process path, or the path itself. */
export function normalizeApp(rawPath: string, platform = process.platform): string {
  const path = rawPath.toLowerCase();
  const apps = platform === 'darwin' ? Object.keys(MAC_APPS) : WIN_APPS;
  // "zoom" tells as much as "zoom.us" or "Zoom.exe".
  return apps.find((app) => path.includes(app.toLowerCase().split('.')[0]!)) ?? rawPath;
}

/** Signed 32-bit hash. Stored ids are made of it, so it must stay as it is. */
function hashCode(text: string): number {
  let hash = 0;
  for (let index = 0; index < text.length; index++) hash = (Math.imul(hash, 31) + text.charCodeAt(index)) | 0;
  return hash;
}

export function getNotificationInfoMac(name?: string) {
  const id = `externalApp-${hashCode(name || '-')}`;
  if (name && Object.hasOwn(MAC_APPS, name)) {
    const title = MAC_APPS[name as keyof typeof MAC_APPS];
    return { id, title, body: 'Record conversation?', actions: ACTIONS };
  }
  const title = 'Microphone Access Detected';
  return { id, title, body: 'An application is using your microphone.', actions: ACTIONS };
}
