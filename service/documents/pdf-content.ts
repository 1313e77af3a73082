import { type ChildNode, type Element, isTag, isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import type { Content, Style as Look, StyleReference, TableCell } from 'pdfmake/interfaces.js';
import { isBlock, parseHtml, rowsOf } from '../texts/html.ts';

/** Looks, of which `heading` and `link` have names, since teams can set them. */
type Style = Look & { style?: StyleReference };

/** Styles of words within a line. */
const MARKS: Record<string, Style> = {
  strong: { bold: true },
  b: { bold: true },
  em: { italics: true },
  i: { italics: true },
  u: { decoration: 'underline' },
  s: { decoration: 'lineThrough' },
  code: { background: '#f1f1f1', color: 'black' },
};

const BLOCK_STYLES: Record<string, Style> = {
  h1: { style: 'heading', fontSize: 20, bold: true, margin: [0, 10, 0, 6] },
  h2: { style: 'heading', fontSize: 17, bold: true, margin: [0, 10, 0, 6] },
  h3: { style: 'heading', fontSize: 14, bold: true, margin: [0, 8, 0, 4] },
  blockquote: { italics: true, margin: [14, 0, 0, 8] },
};

const PARAGRAPH: Style = { margin: [0, 0, 0, 8] };

const HIDDEN = /^(?:script|style|template|title)$/;

/** Letters in a line of the full width; longer words are broken anywhere. */
const LETTERS_IN_LINE = 100;

/** Letters of scripts whose lines may end behind almost any of them. */
const BREAKABLE = /[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Hang}]/u;

/** Share of the full width that an indent takes. */
const INDENT = 0.03;

/** Least share of the full width for a column. What would be narrower stands one below the other. */
const LEAST_WIDTH = 1 / 12;

/** Letters after which a paragraph goes on in another one, since the time to set it grows with its square. */
const LONG_PARAGRAPH = 5_000;

interface Word extends Style {
  text: string;
  link?: string;
}

/** Paragraph of these words. One that no reader would get through is cut behind a sentence. */
function toParagraphs(words: Word[], style: Style): Content[] {
  const paragraphs: Word[][] = [];
  let letters = Number.POSITIVE_INFINITY;
  for (const word of words) {
    const isAfterSentence = /[.!?।]\s+$|。$/.test(paragraphs.at(-1)?.at(-1)?.text ?? '');
    if (letters > (isAfterSentence ? 1 : 2) * LONG_PARAGRAPH) {
      paragraphs.push([]);
      letters = 0;
    }
    paragraphs.at(-1)!.push(word);
    letters += word.text.length;
  }
  return paragraphs.map((text) => ({ text, ...style }));
}

/**
 * Blocks of the PDF, within a share of the full width. Loose words between them become paragraphs, which stand closer
 * in lists and tables.
 */
function toBlocks(nodes: ChildNode[], width: number, style: Style = {}): Content[] {
  const blocks: Content[] = [];
  let line: Word[] = [];
  const endLine = () => {
    if (line.some(({ text }) => text.trim())) blocks.push(...toParagraphs(line, style));
    line = [];
  };
  const read = (node: ChildNode, marks: Omit<Word, 'text'>) => {
    if (isText(node)) {
      const words = node.data.replace(/[^\S\u00a0]+/g, ' ').match(/[^ /。-]{1,1000}[ /。-]?|[ /。-]/gu) ?? [];
      for (const text of words) {
        const isLong = text.split(BREAKABLE).some(({ length }) => length > LETTERS_IN_LINE * width);
        line.push({ text, ...marks, ...(isLong && { wordBreak: 'break-all' }) });
      }
    } else if (!isTag(node) || HIDDEN.test(node.name)) {
      return;
    } else if (node.name === 'br') {
      line.push({ text: '\n' });
    } else if (isBlock(node)) {
      endLine();
      blocks.push(toBlock(node, width, { ...style, ...marks }));
    } else {
      const { href = '' } = node.attribs;
      const link = /^(?:https?|mailto):/i.test(href) && { link: href, style: 'link' };
      for (const child of node.children) read(child, { ...marks, ...MARKS[node.name], ...link });
    }
  };
  for (const node of nodes) read(node, {});
  endLine();
  return blocks;
}

function toTable(tag: Element, width: number, style: Style): Content {
  const rows = rowsOf(tag).map((row) => row.children.filter(isTag));
  const columns = rows.reduce((most, cells) => Math.max(most, cells.length), 0);
  // Mails are often laid out with tables around others, which nobody sees.
  const isLayout = DomUtils.existsOne(({ name }) => name === 'table', tag.children);
  if (columns === 0 || width / columns < LEAST_WIDTH || (isLayout && columns === 1)) {
    return { stack: toBlocks(rows.length > 0 ? rows.flat() : tag.children, width, style) };
  }
  const toCell = (cell?: Element): TableCell => ({
    stack: toBlocks(cell?.children ?? [], width / columns),
    bold: cell?.name === 'th',
  });
  const body = rows.map((cells) => Array.from({ length: columns }, (_, index) => toCell(cells[index])));
  const color = () => '#bdbdbd';
  return {
    // Unlike "*", this keeps a table with long words on the page.
    table: { widths: Array(columns).fill(`${100 / columns}%`), body },
    layout: isLayout ? 'noBorders' : { hLineColor: color, vLineColor: color },
    ...PARAGRAPH,
  };
}

function toBlock(tag: Element, width: number, style: Style): Content {
  const { name, children, attribs } = tag;
  const look = BLOCK_STYLES[name] ?? style;
  if (name === 'table') return toTable(tag, width, style);
  if (name === 'p' && !DomUtils.textContent(tag)) return { text: ' ' };
  if (!/^(?:[uo]l|blockquote)$/.test(name)) return { stack: toBlocks(children, width), ...look };
  const inner = width - INDENT;
  if (inner < LEAST_WIDTH) return { stack: toBlocks(children, width), ...style };
  if (name === 'blockquote') return { stack: toBlocks(children, inner), ...look };
  const items = children.filter(isTag).map((item) => toBlocks(item.children, inner));
  return name === 'ul' ? { ul: items, ...look } : { ol: items, start: Number(attribs.start) || 1, ...look };
}

/** Content of a PDF for an HTML text. */
export const toContent = (html: string): Content[] => toBlocks(parseHtml(html), 1, PARAGRAPH);
