import { getStoredEnvironment } from '../../core/environments.ts';
import { beginWorkHere } from '../../core/ongoing-work.ts';
import { whileNeeded } from '../../ui/typed-text/page-guard.ts';
import { useLateSound } from '../late-sound.ts';
import { type FromPhone, REFUSED, type ToDevice, type ToPhone } from './messages.ts';

const FIRST_PAUSE_MS = 500;
/** The exchange waits a minute for a window that is in a call. */
const LONGEST_PAUSE_MS = 3000;
/** Time after which people are told that nothing is being kept. A piece is recorded each second. */
const LATE_MS = 5000;

type Piece = Extract<FromPhone, { type: 'sound' }>;

interface Handlers {
  onMessage: (message: ToDevice) => void;
  onLost: (isRefused: boolean) => void;
}

/** Connection to the exchange of the local service; it reconnects by itself. */
export class LocalLine {
  readonly #phoneId = crypto.randomUUID();
  readonly #handlers: Handlers;
  #socket?: WebSocket;
  #waiting: FromPhone[] = [];
  /** Pieces of recordings that the service could still lose. They are sent again over each new connection. */
  #unkept: Piece[] = [];
  /** Time at which the service kept the last piece, or got the first that it still has to keep. */
  #keptAt = 0;
  #lateness?: ReturnType<typeof setTimeout>;
  /** Told whether the page alone has such pieces, also after the call. */
  readonly #keepPage = whileNeeded(beginWorkHere);
  #pause = FIRST_PAUSE_MS;
  #isClosed = false;
  #credentials: string;

  constructor(credentials: string, handlers: Handlers) {
    this.#credentials = credentials;
    this.#handlers = handlers;
  }

  open(): void {
    if (this.#socket && this.#socket.readyState <= WebSocket.OPEN) return;
    const socket = new WebSocket(`${getStoredEnvironment().baseUrl.replace(/^http/, 'ws')}/line`);
    this.#socket = socket;
    socket.onopen = () => {
      this.register(this.#credentials);
      // Pieces stay until they are kept, and people go on being told of late ones.
      for (const message of [...this.#waiting.splice(0), ...this.#unkept])
        socket.send(JSON.stringify(message));
    };
    socket.onmessage = ({ data }) => this.#receive(JSON.parse(data));
    socket.onclose = ({ code }) => {
      if (this.#isClosed && code === REFUSED) this.#setUnkept([]);
      if (this.#isOver) return;
      if (!this.#isClosed) this.#handlers.onLost(code === REFUSED);
      setTimeout(() => this.#isOver || this.open(), this.#pause);
      this.#pause = Math.min(2 * this.#pause, LONGEST_PAUSE_MS);
    };
  }

  /** Logs in to the exchange; called again with renewed credentials. */
  register(credentials: string): void {
    this.#credentials = credentials;
    if (this.#socket?.readyState !== WebSocket.OPEN) return;
    this.send({ type: 'register', phoneId: this.#phoneId, credentials });
  }

  #receive(message: ToPhone): void {
    // A service that has no place for the line says nothing.
    this.#pause = FIRST_PAUSE_MS;
    if (message.type === 'kept') {
      const { callSid, start } = message;
      this.#keptAt = Date.now();
      this.#setUnkept(this.#unkept.filter((piece) => piece.callSid !== callSid || piece.start !== start));
      if (this.#isOver) this.#socket?.close();
    } else if (!this.#isClosed) this.#handlers.onMessage(message);
  }

  #setUnkept(pieces: Piece[]): void {
    if (this.#unkept.length === 0) this.#keptAt = Date.now();
    this.#unkept = pieces;
    clearTimeout(this.#lateness);
    const untilLate = this.#keptAt + LATE_MS - Date.now();
    const isLate = pieces.length > 0 && untilLate <= 0;
    useLateSound.setState(isLate, true);
    // No further piece comes after the call.
    if (pieces.length > 0 && !isLate) {
      this.#lateness = setTimeout(() => useLateSound.setState(true, true), untilLate);
    }
    this.#keepPage(pieces.length > 0);
  }

  /** Whether nobody needs the connection any more. */
  get #isOver(): boolean {
    return this.#isClosed && this.#unkept.length === 0;
  }

  send(message: FromPhone): void {
    if (message.type === 'sound') this.#setUnkept([...this.#unkept, message]);
    if (this.#socket?.readyState === WebSocket.OPEN) this.#socket.send(JSON.stringify(message));
    else if (message.type !== 'sound') this.#waiting.push(message);
  }

  /** Closes the connection once all recordings are kept. */
  close(): void {
    this.#isClosed = true;
    if (this.#isOver) this.#socket?.close();
  }
}
