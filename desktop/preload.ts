import { contextBridge, ipcRenderer } from 'electron';
import type { DesktopBridge } from '../src/core/desktop-bridge.ts';
import type { PageMessages, PageRequest, ShellMessages } from './page-messages.ts';

// The sandbox loads this script alone, without any file beside it: import types only.

const send = <Channel extends keyof PageMessages>(channel: Channel, payload: PageMessages[Channel]) =>
  ipcRenderer.send(channel, payload);

const request = (channel: PageRequest): Promise<void> => ipcRenderer.invoke(channel);

const subscribe =
  <Channel extends keyof ShellMessages>(channel: Channel) =>
  (callback: (payload: ShellMessages[Channel]) => void) => {
    ipcRenderer.on(channel, (_event, payload) => callback(payload));
  };

const bridge: DesktopBridge = {
  enableLoopbackAudio: () => request('enable-loopback-audio'),
  disableLoopbackAudio: () => request('disable-loopback-audio'),
  notify: (title, body) => send('notify', { title, body }),
  onUpdateAvailable: subscribe('update-available'),
  restart: () => send('restart', undefined),
  onRecordMeeting: subscribe('record-meeting'),
  hearsRecordRequests: (hearsRequests) => send('hears-record-requests', hearsRequests),
  onRecordMeetingStop: subscribe('record-meeting-stop'),
  onConsentAnswer: subscribe('consent-answer'),
  onRecordingStatus: (status) => send('recording-status', { status }),
  clearIgnoredNotifications: () => send('clear-ignored-notifications', {}),
  clearSessionCache: () => request('clear-session-cache'),
};

// After a reload the page doesn't listen yet, and what the page before recorded has ended.
send('hears-record-requests', false);
send('recording-status', { status: 'idle' });
contextBridge.exposeInMainWorld('DesktopBridge', bridge);
