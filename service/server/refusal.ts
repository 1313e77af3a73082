import type { ErrorCode } from '../../src/core/api/error-texts.ts';

type Status = 400 | 401 | 403 | 404 | 409 | 412 | 413 | 422 | 429 | 501 | 503;

/** Refusal as one thread tells it to another, which would otherwise get a plain error. */
export interface SentRefusal {
  kind: string;
  status: Status;
  code: ErrorCode;
  message: string;
}

/** Refusal of a request, with the code that the interface words for people. */
export class Refusal extends Error {
  readonly status: Status;
  readonly code: ErrorCode;

  /** Kinds of refusals that are known by their class, also when they come from another thread. */
  static readonly kinds: (typeof Refusal)[] = [Refusal];

  constructor(status: Status, code: ErrorCode, message: string = code) {
    super(message);
    this.status = status;
    this.code = code;
  }

  toSent(): SentRefusal {
    const { status, code, message } = this;
    return { kind: this.constructor.name, status, code, message };
  }

  static from({ kind, status, code, message }: SentRefusal): Refusal {
    const Kind = Refusal.kinds.find(({ name }) => name === kind) ?? Refusal;
    return new Kind(status, code, message);
  }
}
