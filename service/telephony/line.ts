import type { Server } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import { type FromPhone, FULL, REFUSED, type ToPhone } from '../../src/telephony/local-line/messages.ts';
import { newId } from '../server/ids.ts';
import { inTurn } from '../server/in-turn.ts';
import { letOthersWork } from '../server/let-others-work.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { DESKTOP_ORIGIN } from '../server/settings.ts';
import { exchangeOf } from './exchange.ts';

/** Largest message, as for requests with text. */
const LARGEST_MESSAGE = 1024 * 1024;

/** Time within which a window sends its credentials. */
const SILENCE_MS = 10_000;

/** Time within which a window answers whether it is still there. A computer that falls asleep or loses its network says nothing. */
const ANSWER_MS = 30_000;

/**
 * Most windows that may be about to send their credentials, as all of a large team after a restart. The next one takes the place
 * of who has said nothing for longest.
 */
const MOST_STRANGERS = 300;

/**
 * Most bytes of a member's messages that are being worked on, as their sound while the disk is full: some minutes of a call.
 * Each line brings one message more at most.
 */
const MOST_IN_HAND = 4 * LARGEST_MESSAGE;

/** Longest message for which nobody else has to wait. A second of a call is far shorter. */
const SHORT = 128 * 1024;

/** Most bytes that wait for a window to read them. All that it's told of a call is far less. */
const MOST_UNREAD = LARGEST_MESSAGE;

/** Bytes that are being worked on, by who has sent them, and the lines that wait for that. */
const inHand = new Map<string, { bytes: number; waiting: Set<WebSocket> }>();

/** Works on a message. The line brings no more while its sender has too much in hand. */
async function workOn(data: Buffer, socket: WebSocket, sender: string, most: number, work: () => unknown) {
  const sent = inHand.get(sender) ?? { bytes: 0, waiting: new Set() };
  inHand.set(sender, sent);
  sent.bytes += data.length;
  if (sent.bytes > most) {
    sent.waiting.add(socket);
    socket.pause();
  }
  try {
    await work();
  } finally {
    sent.bytes -= data.length;
    if (sent.bytes <= most) {
      for (const line of sent.waiting) line.resume();
      sent.waiting.clear();
    }
    if (sent.bytes === 0) inHand.delete(sender);
  }
}

async function read(data: Buffer): Promise<FromPhone> {
  if (data.length > SHORT) await inTurn('long messages', () => letOthersWork());
  return JSON.parse(String(data));
}

function connect(service: Service, socket: WebSocket, strangers: Set<WebSocket>): void {
  const [first] = strangers.add(socket);
  if (strangers.size > MOST_STRANGERS) {
    strangers.delete(first!);
    first!.terminate();
  }
  const exchange = exchangeOf(service);
  const send = (message: ToPhone) => {
    if (socket.bufferedAmount > MOST_UNREAD) socket.terminate();
    else socket.send(JSON.stringify(message));
  };
  let phone: ReturnType<typeof exchange.register> | undefined;
  const lineId = newId();
  let accountId: string | undefined;
  const refusal = setTimeout(() => strangers.has(socket) && socket.close(REFUSED), SILENCE_MS);
  let isThere = true;
  let heardAt = Date.now();
  /** Time since which a window that fell asleep was away; absent while a line's end is told at once. */
  let lostAt: number | undefined;
  const noteSign = () => {
    isThere = true;
    heardAt = Date.now();
  };
  socket.on('pong', noteSign);
  const looking = setInterval(() => {
    // What isn't read tells nothing.
    if (!isThere && !socket.isPaused) {
      lostAt = heardAt;
      return socket.terminate();
    }
    isThere = false;
    socket.ping();
  }, ANSWER_MS);
  const take = async (data: Buffer) => {
    try {
      const message = await inTurn(`messages of ${lineId}`, () => read(data));
      if (message.type === 'register') phone = exchange.register(message, send);
      const registered = await phone;
      if (!registered) return socket.close(REFUSED);
      accountId = registered.accountId;
      strangers.delete(socket);
      await exchange.receive(registered, message);
    } catch (error) {
      if (error instanceof Refusal) return socket.close(FULL);
      console.error('A call could not be handled:', error);
    }
  };
  socket.on('message', async (data: Buffer) => {
    // On a slow network, an answer comes only after all sound that was sent before.
    noteSign();
    // A stranger's next message waits until it's known whose it is.
    const most = accountId ? MOST_IN_HAND : 0;
    await workOn(data, socket, accountId ?? lineId, most, () => take(data));
  });
  // Without a handler, a connection's error would end the service.
  socket.on('error', (error) => console.error('A connection for calls broke:', error));
  socket.on('close', async () => {
    strangers.delete(socket);
    clearTimeout(refusal);
    clearInterval(looking);
    await phone?.catch(() => {});
    exchange.leave(send, lostAt);
  });
}

/**
 * Connects the windows' phones with the exchange, through the server that also answers requests. Browsers name the page
 * that connects; those of other sites are turned away.
 */
export function openLine(service: Service, server: Server): void {
  const origins = [...service.settings.interfaceOrigins, DESKTOP_ORIGIN];
  const strangers = new Set<WebSocket>();
  const verifyClient = ({ origin }: { origin?: string }) => !origin || origins.includes(origin);
  new WebSocketServer({ server, path: '/line', verifyClient, maxPayload: LARGEST_MESSAGE }).on(
    'connection',
    (socket) => connect(service, socket, strangers),
  );
}
