/** Refusal to save, since a colleague has changed the record. Its own text tells people what they can do. */
export class ChangedMeanwhile extends Error {
  /** Key of what the colleague has stored. A second try that knows it may replace it. */
  readonly stored?: string;

  constructor(code: string, stored?: string) {
    super(code);
    this.stored = stored;
  }
}
