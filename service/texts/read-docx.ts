import { unzipSync } from 'fflate';
import { Parser } from 'htmlparser2';
import type { RawLine } from './read-document.ts';

/** Largest size to which a document is unpacked. Its markup takes many times the space of its words. */
const MOST_UNPACKED = 20_000_000;

/** What stands between the cells of a row. */
export const CELL_END = ' | ';

/** Limit for elements within each other. No document of people comes near it, and reading takes longer with each. */
const MOST_LEVELS = 1000;

/** Name of the file with the words, to which word processors in a browser add a number. */
const DOCUMENT = /^word\/document\d*\.xml$/;

/** Styles of headings, named in the language of the program that wrote them. */
const HEADING = /^(?:heading|(?:sub)?title|berschrift|titel|titre|t[ií]tulo|titolo|kop)/i;
const LIST = /^list(?:bullet|number)/i;

/** Collects the lines of a document. Paragraphs stand in cells of tables too, and boxes with others within them. */
class Lines {
  readonly lines: RawLine[] = [];
  readonly #paragraphs: { text: string; isStrong: boolean; isItem: boolean; isBold: boolean }[] = [];
  /** Rows that are being read, as the lines of their cells. */
  readonly #rows: RawLine[][][] = [];
  #isApart = true;
  #isText = false;
  #isBold = false;
  /** Number of open elements that repeat a text for older programs. */
  #repeats = 0;
  #levels = 0;

  onopentag(name: string, { 'w:val': value = '' }: Record<string, string>): void {
    if (++this.#levels > MOST_LEVELS) throw new Error('The document has too many levels.');
    const paragraph = this.#paragraphs.at(-1);
    if (name === 'w:p') this.#paragraphs.push({ text: '', isStrong: false, isItem: false, isBold: true });
    else if (name === 'w:tr') this.#rows.push([]);
    else if (name === 'w:tc') this.#rows.at(-1)?.push([]);
    else if (name === 'w:t') this.#isText = true;
    else if (name === 'w:r') this.#isBold = false;
    else if (name === 'w:b') this.#isBold = !/^(?:0|false|off)$/.test(value);
    else if (name === 'mc:Fallback') this.#repeats++;
    else if (name === 'w:tab' || name === 'w:br' || name === 'w:cr') this.#add(' ');
    else if (name === 'w:noBreakHyphen') this.#add('-');
    else if (name === 'w:numPr' && paragraph) paragraph.isItem = true;
    else if (name === 'w:pStyle' && paragraph) {
      paragraph.isStrong = HEADING.test(value);
      paragraph.isItem ||= LIST.test(value);
    }
  }

  ontext(text: string): void {
    if (!this.#isText) return;
    const paragraph = this.#paragraphs.at(-1);
    if (paragraph && text.trim()) paragraph.isBold &&= this.#isBold;
    this.#add(text);
  }

  onclosetag(name: string): void {
    this.#levels--;
    if (name === 'w:p') this.#endParagraph();
    else if (name === 'w:tr') this.#endRow();
    else if (name === 'w:t') this.#isText = false;
    else if (name === 'mc:Fallback') this.#repeats--;
  }

  #add(text: string): void {
    const paragraph = this.#paragraphs.at(-1);
    if (paragraph && this.#repeats === 0) paragraph.text += text;
  }

  #push(...lines: RawLine[]): void {
    (this.#rows.at(-1)?.at(-1) ?? this.lines).push(...lines);
  }

  #endParagraph(): void {
    const { text, isStrong, isItem, isBold } = this.#paragraphs.pop()!;
    const words = text.replace(/\s+/g, ' ').trim();
    if (words) {
      this.#push({
        text: isItem ? `- ${words}` : words,
        isStrong: isStrong || isBold,
        isApart: this.#isApart,
      });
    }
    this.#isApart = !words;
  }

  /** Cells with one line each make a line together. Longer ones only stand side by side, like columns. */
  #endRow(): void {
    const cells = this.#rows.pop()!.filter((cell) => cell.length > 0);
    const isLine = cells.length > 1 && cells.every((cell) => cell.length === 1);
    const text = cells.map(([line]) => line!.text).join(CELL_END);
    if (isLine) this.#push({ text, isStrong: false, isApart: false });
    else for (const cell of cells) this.#push(...cell);
  }
}

/** Reads the lines of a DOCX file. Undefined for other files that are packed in the same way. */
export function readDocx(content: Uint8Array): RawLine[] | 'long' | undefined {
  let size = 0;
  const files = unzipSync(content, {
    // No more than the size that the file tells is unpacked, even where that isn't true.
    filter: ({ name, originalSize }) => {
      if (!DOCUMENT.test(name)) return false;
      size += originalSize;
      return size <= MOST_UNPACKED;
    },
  });
  if (size > MOST_UNPACKED) return 'long';
  const [document] = Object.values(files);
  if (!document) return undefined;
  const found = new Lines();
  new Parser(found, { xmlMode: true }).end(new TextDecoder().decode(document));
  return found.lines;
}
