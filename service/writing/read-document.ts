import type { StructuredTextItem } from 'unpdf';
import { MOST_PAGES, type ReadableEnding } from '../../src/ui/chosen-file.ts';
import { readDocx } from './read-docx.ts';

/** Most characters of a document. */
const LONGEST_TEXT = 100_000;

/** Reason why a file gives no text: it is a picture, holds pictures alone, is too long, or can't be read at all. */
type Unreadable = 'picture' | 'scan' | 'long' | 'unknown';

/** Line of a document, without its bullet, and whole again where only the paper's width had broken it. */
export interface Line {
  text: string;
  isItem: boolean;
  isHeading: boolean;
}

export const textOf = (lines: Line[]): string =>
  lines.map(({ text, isItem }) => (isItem ? `- ${text}` : text)).join('\n');

export interface RawLine {
  text: string;
  /** Letters are larger than those of most of the text. */
  isLarge: boolean;
  /** Space above the line is larger than usual. */
  isApart: boolean;
  /** The line is a paragraph, which the width of the page has not broken. */
  isWhole?: boolean;
}

const BULLET = /^\s*(?:[•◦▪●–*-]|\d{1,2}[.)])\s+/;
const LABEL = /^\p{L}[^:]{1,30}:\s+\S/u;
const [LONGEST_HEADING, SHORTEST_BROKEN] = [60, 40];

function isHeading(line: RawLine, next: RawLine | undefined): boolean {
  const { text, isLarge, isApart } = line;
  const couldBe = text.length <= LONGEST_HEADING && /^\p{Lu}/u.test(text) && !/[.!?,;]$/.test(text);
  if (!next || !couldBe || BULLET.test(text) || LABEL.test(text)) return false;
  const isMarked = isLarge || text.endsWith(':') || (text.length > 3 && text === text.toUpperCase());
  return isMarked || BULLET.test(next.text) || (isApart && /[.!?]$/.test(next.text));
}

function toLines(raw: RawLine[]): Line[] {
  const whole: RawLine[] = [];
  for (const line of raw) {
    const last = whole.at(-1);
    const isBroken =
      last &&
      !line.isWhole &&
      !line.isApart &&
      last.text.length > SHORTEST_BROKEN &&
      !/[.!?:]$/.test(last.text) &&
      /^\p{Ll}/u.test(line.text);
    if (isBroken) last.text += ` ${line.text}`;
    else whole.push({ ...line });
  }
  return whole.map((line, index) => ({
    text: line.text.replace(BULLET, '').replace(/:$/, ''),
    isItem: BULLET.test(line.text),
    isHeading: isHeading(line, whole[index + 1]),
  }));
}

/** Size of most letters. */
function usualSize(items: StructuredTextItem[]): number {
  const letters = new Map<number, number>();
  for (const { fontSize, str } of items) letters.set(fontSize, (letters.get(fontSize) ?? 0) + str.length);
  const [most] = [...letters].toSorted(([, a], [, b]) => b - a);
  return most?.[0] ?? 0;
}

/** Puts what stands at one height of a page into one line. */
function linesOfPage(items: StructuredTextItem[], usual: number): RawLine[] {
  const lines: RawLine[] = [];
  let last: StructuredTextItem | undefined;
  for (const item of items.filter(({ str }) => str.trim() !== '')) {
    const step = last ? Math.abs(last.y - item.y) : Number.POSITIVE_INFINITY;
    if (last && step < usual / 2) {
      const isApart = item.x - last.x - last.width > usual / 6;
      lines.at(-1)!.text += (isApart ? ' ' : '') + item.str;
    } else {
      lines.push({ text: item.str, isLarge: item.fontSize > usual * 1.1, isApart: step > usual * 1.8 });
    }
    last = item;
  }
  return lines.map((line) => ({ ...line, text: line.text.replace(/\s+/g, ' ').trim() }));
}

async function readPdf(content: Uint8Array): Promise<RawLine[] | 'long'> {
  // Loaded when it is needed, so that the service starts quickly. It takes the bytes for itself.
  const { extractTextItems, getDocumentProxy } = await import('unpdf');
  const document = await getDocumentProxy(content.slice(), { verbosity: 0 });
  try {
    if (document.numPages > MOST_PAGES) return 'long';
    const { items } = await extractTextItems(document);
    const usual = usualSize(items.flat());
    return items.flatMap((page) => linesOfPage(page, usual));
  } finally {
    await document.loadingTask.destroy();
  }
}

const startsWith = (content: Uint8Array, ...bytes: number[]) =>
  bytes.every((byte, index) => content[index] === byte);

/** Text of a file, also of older systems that wrote no UTF-8. Undefined for bytes that stand in no text. */
function decode(content: Uint8Array): string | undefined {
  if (startsWith(content, 0xff, 0xfe)) return new TextDecoder('utf-16le').decode(content);
  if (content.includes(0)) return undefined;
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(content);
  } catch {
    return new TextDecoder('windows-1252').decode(content);
  }
}

function readPlainText(content: Uint8Array): RawLine[] | 'long' | undefined {
  if (content.length > 2 * LONGEST_TEXT) return 'long';
  let isApart = true;
  return decode(content)
    ?.split(/\r?\n/)
    .flatMap((line) => {
      const text = line.trim();
      const found = text ? [{ text, isLarge: false, isApart }] : [];
      isApart = text === '';
      return found;
    });
}

const READERS = {
  '.pdf': readPdf,
  '.docx': readDocx,
  '.txt': readPlainText,
} satisfies Record<ReadableEnding, unknown>;

/** Reads the lines of a PDF, DOCX or text file. Its content tells which it is, since names may be wrong. */
export async function readDocument(
  content: Uint8Array,
): Promise<{ lines: Line[] } | { problem: Unreadable }> {
  const isPicture = startsWith(content, 0x89, 0x50, 0x4e, 0x47) || startsWith(content, 0xff, 0xd8, 0xff);
  if (isPicture) return { problem: 'picture' };
  const isPdf = new TextDecoder('latin1').decode(content.subarray(0, 1024)).includes('%PDF-');
  const ending = isPdf ? '.pdf' : startsWith(content, 0x50, 0x4b, 3, 4) ? '.docx' : '.txt';
  const raw = await Promise.resolve(content)
    .then(READERS[ending])
    .catch(() => undefined);
  if (raw === undefined) return { problem: 'unknown' };
  if (raw === 'long' || raw.reduce((sum, { text }) => sum + text.length, 0) > LONGEST_TEXT) {
    return { problem: 'long' };
  }
  if (raw.length === 0) return { problem: isPdf ? 'scan' : 'unknown' };
  return { lines: toLines(raw) };
}
