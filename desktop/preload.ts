import { contextBridge, ipcRenderer } from 'electron';
import type { DesktopBridge } from '../src/core/desktop-bridge.ts';
import type { PageMessages, ShellMessages } from './page-messages.ts';

// The sandbox loads this script alone, without any file beside it: import types only.

const send = <Channel extends keyof PageMessages>(channel: Channel, payload: PageMessages[Channel]) =>
  ipcRenderer.send(channel, payload);

const subscribe =
  <Channel extends keyof ShellMessages>(channel: Channel) =>
  (callback: (payload: ShellMessages[Channel]) => void) => {
    ipcRenderer.on(channel, (_event, payload) => callback(payload));
  };

const bridge: DesktopBridge = {
  enableLoopbackAudio: () => ipcRenderer.invoke('enable-loopback-audio'),
  disableLoopbackAudio: () => ipcRenderer.invoke('disable-loopback-audio'),
  notify: (title, body) => send('notify', { title, body }),
  onUpdateAvailable: subscribe('update-available'),
  restart: () => send('restart', undefined),
  onRecordMeeting: subscribe('record-meeting'),
  onRecordMeetingStop: subscribe('record-meeting-stop'),
  onRecordingStatus: (status) => send('recording-status', { status }),
  clearIgnoredNotifications: () => send('clear-ignored-notifications', {}),
  clearSessionCache: () => ipcRenderer.invoke('clear-session-cache'),
};

contextBridge.exposeInMainWorld('DesktopBridge', bridge);
