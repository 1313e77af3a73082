import { EventEmitter } from 'node:events';
import { beforeEach, expect, test, vi } from 'vitest';
import { CallDetectionService } from './call-detection.ts';
import { darwinMicApps } from './darwin-app-detector.ts';
import { getNotificationInfoMac, normalizeApp } from './detected-apps.ts';
import type { NotificationOptions } from './notifications.ts';

const ZOOM = '/Applications/zoom.us.app/Contents/MacOS/zoom.us';
const SLACK = '/Applications/Slack.app/Contents/Frameworks/Slack Helper.app/Contents/MacOS/Slack Helper';

const system = vi.hoisted(() => ({ log: undefined as unknown as EventEmitter, paths: [] as string[] }));
vi.mock('node:child_process', () => ({
  spawn: () => ({ stdout: system.log, stderr: new EventEmitter(), on() {}, kill() {} }),
  execFile: (_program: string, [, index]: string[], answer: (error: unknown, output: string) => void) =>
    answer(null, `${system.paths[Number(index)]}\n`),
}));

const shown: { title: string; onClose?: () => void; close: () => void }[] = [];
const titles = () => shown.map(({ title }) => title);

function useMicrophone(processPath: string) {
  const line = `coreaudiod: service=kTCCServiceMicrophone, target_token={pid:${system.paths.push(processPath) - 1}}\n`;
  // The log arrives in pieces that don't end where lines do.
  system.log.emit('data', `Filtering the log data\n${line.slice(0, 40)}`);
  system.log.emit('data', line.slice(40));
}

vi.useFakeTimers();
vi.spyOn(console, 'log').mockImplementation(() => {});
vi.spyOn(process, 'platform', 'get').mockReturnValue('darwin');
system.log = Object.assign(new EventEmitter(), { setEncoding: () => system.log });
const detection = new CallDetectionService({
  show: ({ title, onClose }: NotificationOptions) => {
    const notification = { title, onClose, close: vi.fn() };
    shown.push(notification);
    return notification as never;
  },
});
detection.start();

beforeEach(() => {
  shown.length = 0;
  darwinMicApps.clear();
});

test('tells of the last application that began to listen, once it has for two seconds', () => {
  useMicrophone(SLACK);
  vi.advanceTimersByTime(1500);
  useMicrophone(ZOOM);
  useMicrophone('/Applications/Noterra.app/Contents/MacOS/Noterra');
  vi.advanceTimersByTime(1999);
  expect(titles()).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(titles()).toEqual(['Zoom Call Detected']);
  expect(() => detection.start()).toThrow('DarwinAppDetector already initialized');
});

test('takes the notification back when the call is over, and repeats one that was closed during it', () => {
  useMicrophone(ZOOM);
  vi.advanceTimersByTime(2000);
  shown[0]!.onClose!();
  useMicrophone(ZOOM);
  vi.advanceTimersByTime(2000);
  expect(titles()).toEqual(['Zoom Call Detected', 'Zoom Call Detected']);

  vi.advanceTimersByTime(57_000);
  useMicrophone(ZOOM);
  vi.advanceTimersByTime(60_000);
  expect(shown[1]!.close).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5_000);
  expect(shown[1]!.close).toHaveBeenCalledOnce();
});

test('names the application behind a process', () => {
  expect(normalizeApp(ZOOM, 'darwin')).toBe('zoom.us');
  expect(normalizeApp(SLACK, 'darwin')).toBe('Slack');
  expect(normalizeApp('C:\\Program Files\\Zoom\\bin\\zoom.exe', 'win32')).toBe('Zoom.exe');
  expect(normalizeApp('/usr/bin/other', 'darwin')).toBe('/usr/bin/other');
  expect(getNotificationInfoMac('zoom.us').id).toBe('externalApp--110058855');
  expect(getNotificationInfoMac('Slack').id).toBe('externalApp-79966064');
  expect(getNotificationInfoMac('/usr/bin/other').title).toBe('Microphone Access Detected');
});
