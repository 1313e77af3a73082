import { ipcMain } from 'electron';
import type { RecordingStatus, RecordRequest, UpdateAvailableInfo } from '../src/core/desktop-bridge.ts';
import { isInterface } from './interface-address.ts';

/** Messages of the page to the shell, by channel. */
export type PageMessages = {
  notify: { title: string; body: string };
  restart: undefined;
  'recording-status': { status: RecordingStatus };
  'clear-ignored-notifications': Record<string, never>;
  'hears-record-requests': boolean;
};

/** Requests of the page that the shell answers. */
export type PageRequest = 'enable-loopback-audio' | 'disable-loopback-audio' | 'clear-session-cache';

/** Messages of the shell to the page, by channel. */
export type ShellMessages = {
  'update-available': UpdateAvailableInfo;
  'record-meeting': RecordRequest;
  'record-meeting-stop': undefined;
  'consent-answer': string;
};

/** Listens to the interface's own page; what any other page sends is ignored. */
export function onPageMessage<Channel extends keyof PageMessages>(
  channel: Channel,
  handle: (payload: PageMessages[Channel]) => void,
) {
  ipcMain.on(channel, (event, payload) => {
    if (isInterface(event.senderFrame?.url)) handle(payload);
  });
}

/** Answers the interface's own page once `handle` has finished; any other page is refused. */
export function onPageRequest(channel: PageRequest, handle: () => void | Promise<void>) {
  ipcMain.handle(channel, async (event) => {
    if (!isInterface(event.senderFrame?.url)) throw new Error(`"${channel}" is not for this page`);
    await handle();
  });
}
