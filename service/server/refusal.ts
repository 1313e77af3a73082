type Status = 400 | 401 | 403 | 404 | 409 | 412 | 413 | 422 | 429 | 501 | 503;

/** Refusal of a request, with the code that the interface words for people. */
export class Refusal extends Error {
  readonly status: Status;
  readonly code: string;

  constructor(status: Status, code: string, message = code) {
    super(message);
    this.status = status;
    this.code = code;
  }
}
