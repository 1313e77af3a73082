import type { getDocumentProxy } from 'unpdf';
import { MOST_PAGES, type ReadableEnding } from '../../src/ui/chosen-file.ts';
import { CELL_END, readDocx } from './read-docx.ts';

/** Most characters of a document. */
const LONGEST_TEXT = 100_000;

/** Reason why a file gives no text: it is a picture, holds pictures alone, is too long, or can't be read at all. */
type Unreadable = 'picture' | 'scan' | 'long' | 'unknown';

/** Line of a document, without its bullet and any colon at its end, and whole again where only the paper's width had broken it. */
export interface Line {
  text: string;
  hasColon?: boolean;
  isItem: boolean;
  isHeading: boolean;
  /** Space above the line is larger than usual. */
  isApart?: boolean;
}

/** Most lines of a letter or job description. More are a list of something, and reading them would hold up everybody. */
export const MOST_LINES = 1000;

export const textOf = (lines: Line[]): string =>
  lines.map(({ text, isItem }) => (isItem ? `- ${text}` : text)).join('\n');

export interface RawLine {
  text: string;
  /** Letters are larger than those of most of the text, or bold. */
  isStrong: boolean;
  /** Space above the line is larger than usual. */
  isApart: boolean;
  /** The line above took all of the page's width. */
  goesOn?: boolean;
}

const BULLET =
  /^\s*(?:[•◦▪●·‣▸►▶➤✓✔✅☑☐»→–*-]\ufe0f?|\(?(?:\d{1,2}|[a-z])[.)]|\d{1,2}(?:\.\d{1,2}){1,3}\.?)\s+/u;
/** Number of a chapter, as in "2. Payment", or of an item: "2. 3 years of experience". */
const [CHAPTER, NUMBERED] = [/^\d{1,2}[.)] (?=\p{Lu})/u, /^\d{1,2}[.)] /];
/** Pictures before a heading, which are bullets where several lines have the same. */
const PICTURES = /^(?:\p{Extended_Pictographic}\ufe0f?\s*)+/u;
const LONGEST_HEADING = 60;

/** Whether a numbered line is a heading, and not part of a list: others like it stand further away. */
function isChapter({ text }: RawLine, next: RawLine | undefined, last: RawLine | undefined): boolean {
  const isShort = text.length <= LONGEST_HEADING && !/[.!?,;]$/.test(text);
  return isShort && CHAPTER.test(text) && [last, next].every((other) => !other || !NUMBERED.test(other.text));
}

function isHeading(line: RawLine, next: RawLine | undefined): boolean {
  const { text, isStrong, isApart } = line;
  const couldBe = text.length <= LONGEST_HEADING && /^\p{Lu}/u.test(text) && !/[.!?,;]$/.test(text);
  if (!next || !couldBe || BULLET.test(text)) return false;
  const isMarked = isStrong || text.endsWith(':') || (text.length > 3 && text === text.toUpperCase());
  return isMarked || BULLET.test(next.text) || (isApart && /[.!?]$/.test(next.text));
}

function toLines(raw: RawLine[]): Line[] {
  const whole: RawLine[] = [];
  const pictures = raw.map(({ text }) => PICTURES.exec(text)?.[0].trim());
  for (const [index, decorated] of raw.entries()) {
    const isBullet = pictures[index] && [index - 1, index + 1].some((at) => pictures[at] === pictures[index]);
    const text = decorated.text.replace(PICTURES, isBullet ? '• ' : '') || decorated.text;
    const last = whole.at(-1);
    const isBroken = last && decorated.goesOn && !decorated.isApart && !/[.!?:]$/.test(last.text);
    if (isBroken) last.text += ` ${text}`;
    else whole.push({ ...decorated, text });
  }
  return whole.map((line, index) => {
    const next = whole[index + 1];
    const isNumbered = next !== undefined && isChapter(line, next, whole[index - 1]);
    return {
      text: line.text.replace(BULLET, '').replace(/:$/, ''),
      hasColon: line.text.endsWith(':'),
      isItem: !isNumbered && BULLET.test(line.text),
      isHeading: isNumbered || isHeading(line, next),
      isApart: line.isApart,
    };
  });
}

/** Words of a PDF at one place. */
interface Piece {
  text: string;
  font: string;
  size: number;
  x: number;
  y: number;
  end: number;
}

type Pdf = Awaited<ReturnType<typeof getDocumentProxy>>;

async function piecesOf(document: Pdf, page: number): Promise<Piece[]> {
  const { items } = await (await document.getPage(page)).getTextContent();
  return items.flatMap((item) => {
    if (!('str' in item) || item.str.trim() === '') return [];
    const [, , c, d, x, y] = item.transform as [number, number, number, number, number, number];
    return [{ text: item.str, font: item.fontName, size: Math.hypot(c, d), x, y, end: x + item.width }];
  });
}

/** What most letters have. */
function usual<Key extends 'font' | 'size'>(pieces: Piece[], key: Key): Piece[Key] | undefined {
  const letters = new Map<Piece[Key], number>();
  for (const piece of pieces) letters.set(piece[key], (letters.get(piece[key]) ?? 0) + piece.text.length);
  const [most] = [...letters].toSorted(([, a], [, b]) => b - a);
  return most?.[0];
}

/** Steps to the right, in widths of a letter, at which a list begins whose bullets are no letters. */
const [LEAST_INDENT, MOST_INDENT] = [0.9, 4];

/** Lines at one distance from the left that begin further right than the one above. */
function findItems(lines: Piece[], size: number): Set<Piece> {
  const items = new Set<Piece>();
  for (const [index, line] of lines.entries()) {
    const [above, below] = [lines[index - 1], lines[index + 1]];
    const isLevel = (other?: Piece) => other && Math.abs(other.x - line.x) < 1;
    const step = (line.x - (above?.x ?? line.x)) / size;
    const isFirst = step > LEAST_INDENT && step < MOST_INDENT && isLevel(below) && !BULLET.test(above!.text);
    if (isFirst || (isLevel(above) && items.has(above!))) items.add(line);
  }
  return items;
}

/** Where the text ends on the right, for lines by their places on the left: columns have an end each. */
function findEnds(lines: Piece[], size: number): (line: Piece) => number {
  const ends = new Map<number, number>();
  const placeOf = ({ x }: Piece) => Math.floor(x / (MOST_INDENT * size));
  for (const line of lines) ends.set(placeOf(line), Math.max(ends.get(placeOf(line)) ?? 0, line.end));
  return (line) => Math.max(ends.get(placeOf(line)) ?? 0, ends.get(placeOf(line) - 1) ?? 0);
}

/** Widest space within a text, in sizes of its letters. Behind a wider one begins the next cell of a table. */
const WIDEST_BLANK = 1;

/** Puts what stands at one height of a page into one line. */
function linesOfPage(pieces: Piece[], size: number, font: string): RawLine[] {
  const lines: Piece[][] = [];
  for (const piece of pieces) {
    const last = lines.at(-1);
    if (last && Math.abs(last.at(-1)!.y - piece.y) < size / 2) last.push(piece);
    else lines.push([piece]);
  }
  const whole = lines.map((line): Piece => {
    const text = line.reduce((all, piece, index) => {
      const gap = index > 0 ? piece.x - line[index - 1]!.end : 0;
      return all + (gap > size * WIDEST_BLANK ? CELL_END : gap > size / 6 ? ' ' : '') + piece.text;
    }, '');
    const isUsual = line.some((piece) => piece.font === font);
    const [first, last] = [line[0]!, line.at(-1)!];
    return {
      ...first,
      text: text.replace(/\s+/g, ' ').trim(),
      font: isUsual ? font : first.font,
      end: last.end,
    };
  });
  const items = findItems(whole, size);
  const endOf = findEnds(whole, size);
  return whole.map((line, index) => {
    const above = whole[index - 1];
    const step = above ? Math.abs(above.y - line.y) : Number.POSITIVE_INFINITY;
    const isAlike = above?.font === line.font && above.size === line.size;
    const firstWord = (line.text.indexOf(' ') + 1 || line.text.length) * (line.size / 2);
    const isRow = line.text.includes(CELL_END);
    const goesOn = isAlike && !isRow && !above.text.includes(CELL_END) && above.end + firstWord > endOf(line);
    const isItem = items.has(line) && !(goesOn && /^\p{Ll}/u.test(line.text));
    return {
      text: isItem ? `- ${line.text}` : line.text,
      isStrong: line.size > size * 1.1 || line.font !== font,
      isApart: step > Math.max(size, line.size) * 1.8,
      goesOn: goesOn && !isItem && !BULLET.test(line.text),
    };
  });
}

async function readPdf(content: Uint8Array): Promise<RawLine[] | 'long'> {
  // Loaded when it is needed, so that the service starts quickly. It takes the bytes for itself.
  const { getDocumentProxy } = await import('unpdf');
  const document = await getDocumentProxy(content.slice(), { verbosity: 0 });
  try {
    if (document.numPages > MOST_PAGES) return 'long';
    const pages: Piece[][] = [];
    for (let page = 1; page <= document.numPages; page++) pages.push(await piecesOf(document, page));
    const all = pages.flat();
    const [size = 0, font = ''] = [usual(all, 'size'), usual(all, 'font')];
    return pages.flatMap((pieces) => linesOfPage(pieces, size, font));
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

/** Widths, in characters, at which people and programs break the lines of a text. */
const [NARROWEST, WIDEST] = [60, 120];

/**
 * Lines of a paragraph that the width of a text has broken: the first word of each wouldn't have fitted above it. A single one in
 * small letters that would have tells that somebody wrote them line by line.
 */
function brokenIn(lines: string[], width: number): Set<number> {
  const isFull = (index: number) =>
    index > 0 && lines[index - 1]!.length + 1 + lines[index]!.split(' ')[0]!.length > width;
  const all = [...lines.keys()];
  const going = all.filter((index) => index > 0 && /^\p{Ll}/u.test(lines[index]!));
  const isBroken = width >= NARROWEST && width <= WIDEST && going.length > 0 && going.every(isFull);
  return new Set(isBroken ? all.filter(isFull) : []);
}

function readPlainText(content: Uint8Array): RawLine[] | 'long' | undefined {
  if (content.length > 2 * LONGEST_TEXT) return 'long';
  const text = decode(content)?.replace(/\r\n/g, '\n');
  const width = text?.split('\n').reduce((most, line) => Math.max(most, line.trim().length), 0) ?? 0;
  return text?.split(/\n\s*\n/).flatMap((paragraph) => {
    const lines = paragraph.split('\n').flatMap((line) => line.trim() || []);
    const broken = brokenIn(lines, width);
    return lines.map((line, index): RawLine => {
      // Columns stand apart by tabs or many blanks, and "## Your tasks" is a heading in Markdown.
      const words = line.replace(/(?<=\S)(?:\t| {3})\s*(?=\S)/g, CELL_END).replace(/^#{1,6} +|\*\*/g, '');
      return {
        text: words,
        isStrong: line.startsWith('#') && words !== line,
        isApart: index === 0,
        goesOn: broken.has(index),
      };
    });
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
