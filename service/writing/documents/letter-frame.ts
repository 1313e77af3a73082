import { splitSentences } from '../../texts/html.ts';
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

const SUBJECT = /^(?:subject|betreff|re|regarding):\s+(?:(?:re|fwd?|aw|wg):\s*)*/i;
/** What begins an older message below the one that counts. */
const OLDER = /^(?:[-_]{3,}|>|on .{6,120} wrote$|(?:from|von|sent|gesendet): )/i;

const GREETING =
  /^(dear|hello there|hello|hey there|hey|hi there|hiya|hi|greetings|hallo|howdy|kia ora|respected|namaste|g['’]day|good (?:morning|afternoon|evening|day)|(?:morning|afternoon|evening)(?= [^ ]+[,!]))(?: |(?=[,!]))/i;
const TITLE = /^(?:mr|mrs|ms|miss|mx|dr|prof|professor|sir|dame|lord|lady|rev|herr|frau)\.?$/i;
/** Words between names, or within them. */
const WITHIN_NAMES = /^(?:and|&|or|von|van|de|del|della|der|den|di|la|le|bin|al)$/;
const ANYBODY =
  /^(?:all|applicants?|both|candidates?|colleagues?|customers?|everybody|everyone|folks|friends?|hiring|madam|managers?|or|recruiters?|sirs?|(?:madam|sir)\/(?:madam|sir)|team|there|you)$/i;

type Greeting = Pick<Letter, 'greeting' | 'addressee' | 'sign'> & { rest: string };

/** Reads the greeting with which a text begins, and the names in it. */
function readGreeting(text: string): Greeting | undefined {
  if (/^to whom it may concern\b/i.test(text)) return { greeting: text, addressee: '', sign: '', rest: '' };
  const [start, greeting = ''] = GREETING.exec(text) ?? [];
  if (start === undefined) return undefined;
  const names: string[] = [];
  let [sign, rest] = ['', text.slice(start.length)];
  while (rest && !sign) {
    const [whole, word = '', end = ''] = /^(\[[^\]]*\]|[^\s,!:;–]*)([,!:;–]|\.(?=\s|$)| -(?= ))?\s*/.exec(
      rest,
    )!;
    const isTitle = TITLE.test(word);
    const isName = /^[\p{Lu}[]/u.test(word) || isTitle || WITHIN_NAMES.test(word) || ANYBODY.test(word);
    // Names in small letters are known by the comma behind them.
    if (!isName && (names.length > 0 || !end)) break;
    if (word) names.push(word);
    if (!isTitle || end !== '.') sign = end;
    rest = rest.slice(whole.length);
  }
  const isToAnybody = names.every((name) => ANYBODY.test(name));
  return isToAnybody
    ? { greeting: [greeting, ...names].join(' '), addressee: '', sign, rest }
    : { greeting, addressee: names.join(' '), sign, rest };
}

const GOODBYE =
  /^(?:(?:(?:with|and|best|kind(?:est)?|many|warm(?:est)?|very|my|friendly|all|the) )*(?:regards|wishes|thanks|thank you|best)|(?:yours )?(?:respectfully|sincerely|cordially|warmly|faithfully|truly)(?: yours)?|yours|cheers|love|ta|take care|(?:see|speak|talk)(?: to)?(?: you)? soon)(?: (?:again|a lot|so much|very much|in advance|for (?:all )?your \w+))*(?!['’\w]| [a-z])/i;
/** Names, as they stand in a signature: "Liv x", "Olivia and the whole team". */
const NAMES =
  /^(?:\p{Lu}[^\s.!?]*\.?|x+|and|&|at|the|whole)(?: (?:\p{Lu}[^\s.!?]*\.?|x+|and|&|at|of|the|whole|team))*$/u;
const LONGEST_NAMES = 60;

const isNames = (text: string) => text.length <= LONGEST_NAMES && NAMES.test(text);

/** Reads the words above a signature, with the names that stand in the same line. */
function readGoodbye(text: string): { goodbye: string; names: string } | undefined {
  const [goodbye] = GOODBYE.exec(text) ?? [];
  if (!goodbye) return undefined;
  const [signs = ''] = /^[^\p{L}]*/u.exec(text.slice(goodbye.length)) ?? [];
  const names = text.slice(goodbye.length + signs.length);
  return names === '' || isNames(names) ? { goodbye: goodbye + signs.trimEnd(), names } : undefined;
}

/** Finds a letter in the lines of a document. Undefined where nobody greets anybody. */
export function findLetter(lines: Line[]): Letter | undefined {
  const greetings = lines.map(({ text }) => readGreeting(text));
  const start = greetings.findIndex(Boolean);
  const greeting = greetings[start];
  if (!greeting) return undefined;
  const { rest } = greeting;
  const subject = lines.slice(0, start).find(({ text }) => SUBJECT.test(text));
  const head = { ...greeting, goesOn: rest !== '', subject: subject?.text.replace(SUBJECT, '') };
  const older = lines.findIndex(({ text }, index) => index > start && OLDER.test(text));
  const below = lines.slice(start + 1, older < 0 ? undefined : older);
  const all = rest ? [{ text: rest, isItem: false, isHeading: false }, ...below] : below;

  // A goodbye in one line with other words is a sentence of its own there.
  const body = all.flatMap((line) => {
    const sentences = line.isItem ? [line.text] : splitSentences(line.text);
    const end = sentences.findIndex((text, index) => index > 0 && (readGoodbye(text) || isNames(text)));
    if (end < 0) return [line];
    return [sentences.slice(0, end), sentences.slice(end)].map((part) => ({ ...line, text: part.join(' ') }));
  });
  // "Thanks for your patience." may stand above "Best regards,".
  const end = body.findIndex(
    ({ text, isItem }, index) =>
      (index > 0 || body.length > 1) &&
      !isItem &&
      readGoodbye(text) &&
      !readGoodbye(body[index + 1]?.text ?? ''),
  );
  if (end >= 0) {
    const { goodbye, names } = readGoodbye(body[end]!.text)!;
    const sender = names || (body[end + 1]?.text ?? '');
    return { ...head, body: body.slice(0, end), goodbye, sender };
  }
  // Without a goodbye, a name below the last sentence ends it, above whatever else a signature holds.
  const last = Math.max(
    0,
    body.findLastIndex(({ text }) => /[.!?]$/.test(text)),
  );
  const name = body.findIndex(({ text, isItem }, index) => index > last && !isItem && isNames(text));
  if (name < 0) return { ...head, body };
  return { ...head, body: body.slice(0, name), sender: body[name]!.text };
}
