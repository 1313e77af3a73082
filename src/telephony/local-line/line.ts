import { getStoredEnvironment } from '../../core/environments.ts';
import type { FromPhone, ToPhone } from './messages.ts';

const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 10_000;
/** Code with which the exchange closes the connection when it doesn't know the credentials. */
const REFUSED = 4401;

interface Handlers {
  onMessage: (message: ToPhone) => void;
  onLost: (isRefused: boolean) => void;
}

/** Connection to the exchange of the local service; it reconnects by itself. */
export class LocalLine {
  readonly #phoneId = crypto.randomUUID();
  readonly #handlers: Handlers;
  #socket?: WebSocket;
  #waiting: FromPhone[] = [];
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
      this.#pause = FIRST_PAUSE_MS;
      this.register(this.#credentials);
      for (const message of this.#waiting.splice(0)) this.send(message);
    };
    socket.onmessage = ({ data }) => this.#handlers.onMessage(JSON.parse(data));
    socket.onclose = ({ code }) => {
      if (this.#isClosed) return;
      this.#handlers.onLost(code === REFUSED);
      setTimeout(() => this.#isClosed || this.open(), this.#pause);
      this.#pause = Math.min(2 * this.#pause, LONGEST_PAUSE_MS);
    };
  }

  /** Logs in to the exchange; called again with renewed credentials. */
  register(credentials: string): void {
    this.#credentials = credentials;
    if (this.#socket?.readyState !== WebSocket.OPEN) return;
    this.send({ type: 'register', phoneId: this.#phoneId, credentials });
  }

  send(message: FromPhone): void {
    if (this.#socket?.readyState === WebSocket.OPEN) this.#socket.send(JSON.stringify(message));
    else this.#waiting.push(message);
  }

  close(): void {
    this.#isClosed = true;
    this.#socket?.close();
  }
}
