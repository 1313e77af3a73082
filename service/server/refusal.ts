import type { ErrorCode } from '../../src/core/api/error-texts.ts';

type Status = 400 | 401 | 403 | 404 | 409 | 412 | 413 | 422 | 429 | 501 | 503;

/** Refusal of a request, with the code that the interface words for people. */
export class Refusal extends Error {
  readonly status: Status;
  readonly code: ErrorCode;

  constructor(status: Status, code: ErrorCode, message: string = code) {
    super(message);
    this.status = status;
    this.code = code;
  }
}
