import { createRequire } from 'node:module';
import { type ChildNode, type Element, isTag, isText } from 'domhandler';
import { DomUtils, parseDocument } from 'htmlparser2';
import pdfmake from 'pdfmake';
import type { Content, Style, TableCell } from 'pdfmake/interfaces.js';

/** Font with Latin, Greek and Cyrillic letters. */
const font = (style: string) =>
  createRequire(import.meta.url).resolve(`pdfmake/fonts/Roboto/Roboto-${style}.ttf`);
const Roboto = {
  normal: font('Regular'),
  bold: font('Medium'),
  italics: font('Italic'),
  bolditalics: font('MediumItalic'),
};

pdfmake.setFonts({ Roboto });
// Texts must not load anything from elsewhere.
pdfmake.setUrlAccessPolicy(() => false);
pdfmake.setLocalAccessPolicy((file) => Object.values(Roboto).includes(file));

const INLINE_STYLES: Record<string, Style> = {
  strong: { bold: true },
  b: { bold: true },
  em: { italics: true },
  i: { italics: true },
  u: { decoration: 'underline' },
  s: { decoration: 'lineThrough' },
  code: { background: '#f1f1f1' },
  a: {},
  span: {},
  br: {},
};

const BLOCK_STYLES: Record<string, Style> = {
  h1: { fontSize: 20, bold: true, margin: [0, 10, 0, 6] },
  h2: { fontSize: 17, bold: true, margin: [0, 10, 0, 6] },
  h3: { fontSize: 14, bold: true, margin: [0, 8, 0, 4] },
  blockquote: { italics: true, margin: [14, 0, 0, 8] },
};

const PARAGRAPH: Style = { margin: [0, 0, 0, 8] };

const HIDDEN = ['script', 'style', 'template'];

const isInline = (node: ChildNode) => isText(node) || (isTag(node) && node.name in INLINE_STYLES);

function toText(node: ChildNode, style: Style & { link?: string } = {}): Content[] {
  if (isText(node)) return [{ text: node.data.replace(/[^\S\u00a0]+/g, ' '), ...style }];
  if (!isTag(node)) return [];
  if (node.name === 'br') return ['\n'];
  const { href = '' } = node.attribs;
  const link = /^(?:https?|mailto):/i.test(href) && { link: href, color: '#6a1b9a' };
  return node.children.flatMap((child) => toText(child, { ...style, ...INLINE_STYLES[node.name], ...link }));
}

/** Blocks of the PDF. Loose text between them becomes paragraphs, which stand closer in lists and tables. */
function toBlocks(nodes: ChildNode[], style: Style = {}): Content[] {
  const blocks: Content[] = [];
  let line: ChildNode[] = [];
  const endLine = () => {
    if (line.some((node) => DomUtils.textContent(node).trim()))
      blocks.push({ text: line.flatMap((node) => toText(node)), ...style });
    line = [];
  };
  for (const node of nodes) {
    if (isInline(node)) line.push(node);
    else if (isTag(node) && !HIDDEN.includes(node.name)) {
      endLine();
      blocks.push(toBlock(node, style));
    }
  }
  endLine();
  return blocks;
}

const named = (tag: Element, ...names: string[]) =>
  DomUtils.getElementsByTagName((name) => names.includes(name), tag.children);

function toTable(tag: Element): Content {
  const rows = named(tag, 'tr').map((row) => named(row, 'td', 'th'));
  const width = Math.max(1, ...rows.map((cells) => cells.length));
  const toCell = (cell?: Element): TableCell => ({
    stack: toBlocks(cell?.children ?? []),
    bold: cell?.name === 'th',
  });
  const body = rows.map((cells) => Array.from({ length: width }, (_, index) => toCell(cells[index])));
  const color = () => '#bdbdbd';
  return {
    table: { widths: Array(width).fill('*'), body },
    layout: { hLineColor: color, vLineColor: color },
    ...PARAGRAPH,
  };
}

function toBlock(tag: Element, style: Style): Content {
  const items = () => tag.children.filter(isTag).map(({ children }) => toBlocks(children));
  if (tag.name === 'ul') return { ul: items(), ...style };
  if (tag.name === 'ol') return { ol: items(), start: Number(tag.attribs.start ?? 1), ...style };
  if (tag.name === 'table') return toTable(tag);
  if (tag.name === 'p' && !DomUtils.textContent(tag)) return { text: ' ' };
  return { stack: toBlocks(tag.children), ...(BLOCK_STYLES[tag.name] ?? style) };
}

/** PDF of an HTML text, with words that can be searched and copied. */
export async function makePdf(title: string, html: string): Promise<Buffer> {
  const content = toBlocks(parseDocument(html).children, PARAGRAPH);
  return pdfmake
    .createPdf({ info: { title }, content, defaultStyle: { fontSize: 11, lineHeight: 1.2 }, pageMargins: 56 })
    .getBuffer();
}
