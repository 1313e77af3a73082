import type { Line } from '../../texts/read-document.ts';

/** Letter without its head, its signature and whatever follows that. */
export interface Letter {
  subject?: string;
  /** Words of greeting: "Dear" beside a name, or all of "Dear Sir or Madam". */
  greeting: string;
  /** Whom it names, with any titles. */
  addressee: string;
  /** Sign behind the greeting. */
  sign: string;
  /** Whether the letter goes on in the line of the greeting. */
  goesOn: boolean;
  body: Line[];
  /** Words above the signature. */
  goodbye?: string;
  /** Who signed it, if anybody. */
  sender?: string;
}

const SUBJECT = /^(?:subject|re|regarding):\s+(?:(?:re|fwd?):\s*)*/i;
/** What begins an older message below the one that counts. */
const OLDER = /^(?:[-_]{3,}|>|on .{6,120} wrote$|from: )/i;

const GREETING =
  /^(?:to whom it may concern|dear|good (?:morning|afternoon|evening|day)|greetings|hello|hey|hi|hiya)\b/i;
/** Names behind a greeting. One in small letters is known by the comma behind it. */
const ADDRESSEE =
  /^((?: (?:\[[^\]]*\]|\p{Lu}[^\s,!:;]*|all|and|&|both|everyone|or|there|van|von|de)(?![^\s,!:;]))+|(?: [^\s,!:;]+){1,3}(?=[,!]))?([,!:;]+| [–-](?= ))?\s*/u;
const ANYBODY =
  /^(?: (?:all|applicants?|both|candidates?|colleagues?|everybody|everyone|hiring|madam|managers?|or|sirs?|team|there))*$/i;

/** Words above a signature, with any names that stand in the same line. */
const GOODBYE =
  /^((?:(?:all|and|best|good|kind(?:est)?|many|my|the|very|warm(?:est)?|with|yours) )*(?:best(?: of luck)?|bye(?: for now)?|cheers|love|regards|sincerely|faithfully|take care|thanks|thank you|truly|warmly|wishes|yours|(?:see|speak|talk) (?:to )?(?:you )?soon)(?: (?:again|in advance|so much|truly|very much|yours))?)([,.!]| [–-])?(?: (.{1,60}))?$/i;
/** Names, as they stand in a signature: "Liv x", "Olivia and the whole team". */
const NAMES = /^(?:(?:\p{Lu}[^\s!?]*|x+|and|&|at|of|the|team|whole)(?: |$)){1,8}$/u;

/** Finds a letter in the lines of a document. Undefined where nobody greets anybody. */
export function findLetter(lines: Line[]): Letter | undefined {
  const start = lines.findIndex(({ text }) => GREETING.test(text));
  if (start < 0) return undefined;
  const { text, ...line } = lines[start]!;
  const [word] = GREETING.exec(text)!;
  const [whole, names = '', sign = ''] = ADDRESSEE.exec(text.slice(word.length))!;
  const rest = text.slice(word.length + whole.length);
  const isToAnybody = ANYBODY.test(names);
  const older = lines.findIndex((one, index) => index > start && OLDER.test(one.text));
  const below = lines.slice(start + 1, older < 0 ? undefined : older);
  const head = {
    subject: lines.find((one, index) => index < start && SUBJECT.test(one.text))?.text.replace(SUBJECT, ''),
    greeting: isToAnybody ? word + names : word,
    addressee: isToAnybody ? '' : names.trim(),
    sign: sign.trim(),
    goesOn: rest !== '',
  };
  const body = rest ? [{ ...line, text: rest }, ...below] : below;
  const end = body.findIndex((one, index) => {
    const [, , , signed] = GOODBYE.exec(one.text) ?? [undefined, '', '', 'none'];
    return index > 0 && (signed === undefined || NAMES.test(signed));
  });
  if (end >= 0) {
    const [, goodbye = '', after = '', signed = body[end + 1]?.text] = GOODBYE.exec(body[end]!.text)!;
    return { ...head, body: body.slice(0, end), goodbye: goodbye + after, sender: signed };
  }
  // Without a goodbye, a name below the last sentence ends it, above whatever else a signature holds.
  const last = body.findLastIndex((one) => /[.!?]$/.test(one.text));
  const name = body.findIndex((one, index) => index > last && NAMES.test(one.text));
  return name < 0 ? { ...head, body } : { ...head, body: body.slice(0, name), sender: body[name]!.text };
}
