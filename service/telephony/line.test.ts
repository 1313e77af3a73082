import { once } from 'node:events';
import { createServer } from 'node:http';
import { type AddressInfo, connect } from 'node:net';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket as PageSocket } from 'ws';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { exchangeOf } from './exchange.ts';
import { openLine } from './line.ts';

const { service, ask, add } = serviceInMemory();
const server = createServer();

beforeAll(async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  openLine(service, server);
  await once(server.listen(0, '127.0.0.1'), 'listening');
});
afterAll(() => {
  vi.restoreAllMocks();
  server.close();
});

const portOf = () => (server.address() as AddressInfo).port;

/** Connects and sends a message. Resolves with the code with which the service, or the window itself, closes. */
async function say(message: object, isLeft = false): Promise<number> {
  const socket = new WebSocket(`ws://127.0.0.1:${portOf()}/line`);
  await once(socket, 'open');
  socket.send(JSON.stringify(message));
  if (isLeft) socket.close();
  const [{ code }] = await once(socket, 'close');
  return code;
}

it('outlives whatever strangers send', async () => {
  const unhandled = vi.fn();
  process.on('uncaughtException', unhandled).on('unhandledRejection', unhandled);
  const stranger = connect(portOf(), '127.0.0.1');
  stranger.write(
    `GET /line HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: ${btoa('0123456789abcdef')}\r\n\r\n`,
  );
  await once(stranger, 'data');
  // Bytes with which no frame begins.
  stranger.resume().write(Buffer.from([0xff, 0xff]));
  await once(stranger, 'close');
  await say({ type: 'register' }, true);
  expect(await say({ type: 'register', credentials: 'x'.repeat(2 ** 21) })).toBe(1009);
  expect(await say({ type: 'answer', callSid: 'x' })).toBe(4401);
  expect(await say({ type: 'register', phoneId: 'one', credentials: 'wrong' })).toBe(4401);
  process.off('uncaughtException', unhandled).off('unhandledRejection', unhandled);
  expect(unhandled).not.toHaveBeenCalled();
});

it('takes what a window says in its order, however long each message is', async () => {
  const anna = add('Owner');
  const token = await ask(anna, 'GET', endpoints.v1.accounts.getDeviceJwt(anna.accountId));
  const receive = vi.spyOn(exchangeOf(service), 'receive');
  const socket = new WebSocket(`ws://127.0.0.1:${portOf()}/line`);
  await once(socket, 'open');
  const messages = [
    { type: 'register', phoneId: 'window', credentials: token.data },
    { type: 'sound', callSid: 'call', start: 0, sound: 'A'.repeat(500_000) },
    { type: 'sound', callSid: 'call', start: 375_000, sound: 'AAAA' },
    { type: 'hang-up', callSid: 'call' },
  ];
  for (const message of messages) socket.send(JSON.stringify(message));
  await vi.waitFor(() => expect(receive).toHaveBeenCalledTimes(4));
  expect(receive.mock.calls.map(([, message]) => message)).toEqual(messages);
  receive.mockRestore();
  socket.close();
});

it('holds little of what a member sends, however many lines they have, and takes all of it in the end', async () => {
  const [anna, ben] = [add('Owner'), add('Owner')];
  const open = async (member: typeof anna, phoneId: string) => {
    const { data } = await ask(member, 'GET', endpoints.v1.accounts.getDeviceJwt(member.accountId));
    const socket = new PageSocket(`ws://127.0.0.1:${portOf()}/line`);
    await once(socket, 'open');
    socket.send(JSON.stringify({ type: 'register', phoneId, credentials: data }));
    await once(socket, 'message');
    return socket;
  };
  const lines = await Promise.all(Array.from({ length: 10 }, (_, line) => open(anna, `line-${line}`)));
  const colleague = await open(ben, 'colleague');
  // Nothing is stored, as on a full disk.
  const room = Promise.withResolvers<void>();
  const exchange = exchangeOf(service);
  const receiveNow = exchange.receive.bind(exchange);
  const held = vi.fn(() => room.promise);
  const receive = vi
    .spyOn(exchange, 'receive')
    .mockImplementation((phone, message) =>
      phone.accountId === anna.accountId ? held() : receiveNow(phone, message),
    );
  const sound = JSON.stringify({ type: 'sound', callSid: 'call', start: 0, sound: 'A'.repeat(1_000_000) });
  for (const line of lines) for (let piece = 0; piece < 4; piece += 1) line.send(sound);
  await vi.waitFor(() => expect(held.mock.calls.length).toBeGreaterThanOrEqual(10));
  for (let piece = 0; piece < 10; piece += 1) {
    colleague.send(sound);
    await once(colleague, 'message');
  }
  expect(held.mock.calls.length).toBeLessThan(15);
  room.resolve();
  await vi.waitFor(() => expect(held).toHaveBeenCalledTimes(40), 10_000);
  receive.mockRestore();
  for (const socket of [...lines, colleague]) socket.close();
});

it('lets no page of another site in', async () => {
  const connectFrom = async (origin: string) => {
    const socket = new PageSocket(`ws://127.0.0.1:${portOf()}/line`, { origin });
    const isOpen = await once(socket, 'open').then(
      () => true,
      () => false,
    );
    socket.close();
    return isOpen;
  };
  expect(await connectFrom('http://localhost:3001')).toBe(true);
  expect(await connectFrom('file://')).toBe(true);
  expect(await connectFrom('https://example.com')).toBe(false);
  expect(await connectFrom('null')).toBe(false);
});

it('lets a window in, however many lines a program keeps open without a word', async () => {
  const open = async () => {
    const socket = new PageSocket(`ws://127.0.0.1:${portOf()}/line`);
    await once(socket, 'open');
    return socket;
  };
  const silent = await Promise.all(Array.from({ length: 300 }, open));
  const states = () => silent.map(({ readyState }) => readyState);
  expect(new Set(states())).toEqual(new Set([PageSocket.OPEN]));
  const next = await open();
  await vi.waitFor(() => expect(states().filter((state) => state === PageSocket.CLOSED)).toHaveLength(1));
  expect(next.readyState).toBe(PageSocket.OPEN);
  for (const socket of [...silent, next]) socket.close();
});

it('lets go of a window that answers no longer, as with a closed laptop, and of no other', async () => {
  const anna = add('Owner');
  const { data: credentials } = await ask(anna, 'GET', endpoints.v1.accounts.getDeviceJwt(anna.accountId));
  vi.useFakeTimers({ toFake: ['setInterval'] });
  const open = async (autoPong: boolean) => {
    const socket = new PageSocket(`ws://127.0.0.1:${portOf()}/line`, { autoPong });
    await once(socket, 'open');
    return socket;
  };
  const [awake, asleep, slow] = [await open(true), await open(false), await open(false)];
  slow.send(JSON.stringify({ type: 'register', phoneId: 'slow', credentials }));
  await once(slow, 'message');
  const leave = vi.spyOn(exchangeOf(service), 'leave');
  const fellAsleepAt = Date.now();
  const asked = [awake, asleep, slow].map((socket) => once(socket, 'ping'));
  vi.advanceTimersByTime(30_000);
  await Promise.all(asked);
  // Its answer waits behind the sound of minutes.
  slow.send(JSON.stringify({ type: 'sound', callSid: 'call', start: 0, sound: 'AAAA' }));
  await once(slow, 'message');
  // Its answer is there before that to a later question.
  awake.ping();
  await once(awake, 'pong');
  vi.advanceTimersByTime(30_000);
  await once(asleep, 'close');
  // Its calls have lasted until then, not until the service noticed.
  await vi.waitFor(() => expect(leave).toHaveBeenCalled());
  expect(leave.mock.lastCall?.[1]).toBeLessThanOrEqual(fellAsleepAt);
  expect([awake.readyState, slow.readyState]).toEqual([PageSocket.OPEN, PageSocket.OPEN]);
  awake.close();
  slow.close();
  vi.useRealTimers();
});
