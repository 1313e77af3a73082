interface Waiting {
  /** Whose work it is; undefined for the service's own. */
  accountId: string | undefined;
}

/** Work that waits until something is free. Members take turns, whoever has asked for more. */
export class Turns<Work extends Waiting> {
  /** Who has work under way, once for each. */
  readonly atWork: (string | undefined)[] = [];
  readonly #waiting: Work[] = [];
  /** Who had a turn, whoever had the last one at the end. */
  readonly #served = new Set<string | undefined>();

  wait(work: Work): void {
    // Whoever has work under way comes after those who have none.
    if (this.atWork.includes(work.accountId)) this.#served.add(work.accountId);
    this.#waiting.push(work);
  }

  /**
   * The first work that may begin of whoever has the least under way, and among these of whoever had a turn longest ago.
   * `mayBegin` gets how much its member has under way.
   */
  find(mayBegin: (work: Work, underWay: number) => boolean): Work | undefined {
    const countOf = ({ accountId }: Work) => this.atWork.filter((one) => one === accountId).length;
    const served = [...this.#served];
    return this.#waiting
      .filter((work) => mayBegin(work, countOf(work)))
      .sort(
        (a, b) => countOf(a) - countOf(b) || served.indexOf(a.accountId) - served.indexOf(b.accountId),
      )[0];
  }

  begin(work: Work): void {
    const { accountId } = work;
    this.leave(work);
    this.#served.delete(accountId);
    // Who waits for nothing needs no place in the order.
    if (this.#waiting.some((one) => one.accountId === accountId)) this.#served.add(accountId);
    this.atWork.push(accountId);
  }

  end(accountId: string | undefined): void {
    this.atWork.splice(this.atWork.indexOf(accountId), 1);
  }

  /** Ends the waiting. Tells whether it waited still. */
  leave(work: Work): boolean {
    const place = this.#waiting.indexOf(work);
    if (place >= 0) this.#waiting.splice(place, 1);
    return place >= 0;
  }
}
