/** What stands in a prompt for words that were understood, for those that name its purpose, and for topics. */
export const [UNDERSTOOD, PURPOSE, TOPIC] = ['·', '§', '¶'] as const;

/** People and companies for whom texts are, or with whom somebody talks. */
export const PEOPLE =
  '(?:agency|applicants?|bank|boss|candidates?|clients?|clinic|colleagues?|compan(?:y|ies)|customers?|employees?|employers?|firm|(?:hiring )?(?:managers?|team)|hospital|hotel|people|person|recruiters?|referees?|restaurant|school|shop|somebody|someone|staff|start-?up|temps?|trainees?|her|him|them|us)';

/** Words of those who may want to do without what follows in the same sentence. */
export const DENIES = /\b(?:already|except|minus|never|no|nobody|not|nothing|without)\b|n['’]t\b/i;

/** Words of those who tell more of somebody: "a client whose driver quit", "a candidate we mixed up". */
export const IS_CLAUSE =
  /\b(?:had|has|is|that|was|were|which|who(?:se)?)\b|(?<!\b(?:can|could|may|should|what)|^) (?:he|I|she|they|we) /i;

/** Phrases that tell when something is to happen, and so rarely what it is: "rejection after an interview". */
export const WHEN =
  /\b(?:after|before|during|following|since|until) [^,;:.!?()\n·§¶]+?(?=[,;:.!?()\n·§¶]|$| (?:about|and|ask\w*|cover\w*|incl\w*|to|with)\b)/gi;

/** Prompt from which several readers take what they understand. What is left in the end, nobody has understood. */
export class Prompt {
  readonly text: string;
  /** The same text, with marks in the place of all that was taken out. */
  rest: string;

  constructor(text: string) {
    this.text = text.replace(/[·§¶]/g, ' ');
    this.rest = this.text;
  }

  /** Takes words out, and gives them back. */
  take(words: RegExp): RegExpExecArray | undefined {
    const found = words.exec(this.rest) ?? undefined;
    if (found) this.put(UNDERSTOOD, found.index, found[0].length);
    return found;
  }

  /** Takes out when things happen, which asks for nothing once it is known what the text is for. */
  takeTimes(): void {
    this.rest = this.rest.replace(WHEN, (words) =>
      DENIES.test(words) ? words : UNDERSTOOD.repeat(words.length),
    );
  }

  /** Puts marks in the place of some characters, and gives back what stood there at first. */
  put(mark: string, start: number, length: number): string {
    this.rest = this.rest.slice(0, start) + mark.repeat(length) + this.rest.slice(start + length);
    return this.text.slice(start, start + length);
  }
}
