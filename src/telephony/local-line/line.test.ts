// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { isWorkOngoing } from '../../core/ongoing-work.ts';
import { useLateSound } from '../late-sound.ts';
import { LocalLine } from './line.ts';
import type { ToPhone } from './messages.ts';

/** Connection that is there when the test says so. */
class Socket {
  static readonly OPEN = 1;
  readyState = 0;
  sent: string[] = [];
  onopen = () => {};
  onmessage = (_: { data: string }) => {};
  send = (message: string) => this.sent.push(JSON.parse(message).type);
  close = vi.fn();
}

/** Whether the browser asks before it closes the page. */
const asksFirst = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));

it('keeps the page after a call until the service has its last sound, and says so when that is late', () => {
  vi.useFakeTimers();
  const socket = new Socket();
  vi.stubGlobal(
    'WebSocket',
    Object.assign(function connect() {
      return socket;
    }, Socket),
  );
  const line = new LocalLine('credentials', { onMessage: vi.fn(), onLost: vi.fn() });
  line.open();
  line.send({ type: 'sound', callSid: 'call', start: 0, sound: 'AAAA' });
  line.close();
  expect([isWorkOngoing(), asksFirst(), useLateSound.getState()]).toEqual([true, true, false]);
  vi.advanceTimersByTime(10_000);
  expect(useLateSound.getState()).toBe(true);

  socket.readyState = Socket.OPEN;
  socket.onopen();
  expect(socket.sent).toEqual(['register', 'sound']);
  // The service can be reached, but may have no room yet.
  expect([asksFirst(), useLateSound.getState()]).toEqual([true, true]);
  const kept: ToPhone = { type: 'kept', callSid: 'call', start: 0 };
  socket.onmessage({ data: JSON.stringify(kept) });
  expect([isWorkOngoing(), asksFirst(), useLateSound.getState()]).toEqual([false, false, false]);
  expect(socket.close).toHaveBeenCalled();
});
