import { type ChildNode, type Element, isTag, isText } from 'domhandler';
import { marked } from 'marked';
import { escapeHtml, isBlock, parseHtml, rowsOf } from '../texts/html.ts';

/** Marks of words, with their names in the editor. */
const MARKS = new Map([
  ...['strong', 'em', 'u', 's', 'code'].map((name) => [name, name] as const),
  ['b', 'strong'],
  ['i', 'em'],
  ['del', 's'],
  ['strike', 's'],
]);

const HEADING = /^h[1-6]$/;
const UNREADABLE = /^(?:script|style|template|svg|math|iframe|object|head|title|textarea|select|think)$/;

const escapeValue = (text: string) => escapeHtml(text).replaceAll('"', '&quot;');

function toLine(nodes: ChildNode[]): string {
  return nodes
    .map((node) => {
      if (isText(node)) return escapeHtml(node.data.replace(/[^\S\u00a0]+/g, ' '));
      if (!isTag(node) || UNREADABLE.test(node.name)) return '';
      if (node.name === 'br') return '<br>';
      const words = toLine(node.children);
      const { href = '' } = node.attribs;
      if (node.name === 'a' && /^(?:https?|mailto):/i.test(href)) {
        return `<a href="${escapeValue(href)}">${words}</a>`;
      }
      const mark = MARKS.get(node.name);
      return mark && words ? `<${mark}>${words}</${mark}>` : words;
    })
    .join('');
}

const holdsBlocks = (node: ChildNode): boolean =>
  isTag(node) && (isBlock(node) || node.children.some(holdsBlocks));

function toBlock(node: Element): string {
  const { name, children, attribs } = node;
  const wrap = (content: string) => (content ? `<${name}>${content}</${name}>` : '');
  if (name === 'hr') return '<hr>';
  if (name === 'p' || HEADING.test(name)) return wrap(toLine(children).trim());
  if (name === 'blockquote') return wrap(toBlocks(children));
  if (name === 'ul' || name === 'ol') {
    const items = children.filter(isTag).map((item) => `<li>${toBlocks(item.children) || '<p></p>'}</li>`);
    const first = Number(attribs.start ?? 1);
    // "1. Januar 2027" is no list.
    if (name === 'ol' && items.length === 1) return items[0]!.slice(4, -5).replace(/^<p>/, `<p>${first}. `);
    const start = name === 'ol' && first > 1 ? ` start="${first}"` : '';
    return items.length > 0 ? `<${name}${start}>${items.join('')}</${name}>` : '';
  }
  if (name === 'table') {
    const rows = rowsOf(node).map((row) => {
      const cells = row.children.filter(isTag).map((cell) => {
        const tag = cell.name === 'th' ? 'th' : 'td';
        return `<${tag}>${toBlocks(cell.children) || '<p></p>'}</${tag}>`;
      });
      return `<tr>${cells.join('')}</tr>`;
    });
    return rows.length > 0 ? `<table><tbody>${rows.join('')}</tbody></table>` : '';
  }
  return toBlocks(children);
}

/** Nodes as blocks. Loose words between blocks become paragraphs. */
function toBlocks(nodes: ChildNode[]): string {
  let html = '';
  let line: ChildNode[] = [];
  const endLine = () => {
    const words = toLine(line).trim();
    if (words) html += `<p>${words}</p>`;
    line = [];
  };
  for (const node of nodes) {
    if (!holdsBlocks(node)) line.push(node);
    else if (isTag(node) && !UNREADABLE.test(node.name)) {
      endLine();
      html += toBlock(node);
    }
  }
  endLine();
  return html;
}

/** Markdown in which only numbers that count on from 1 begin the items of a list: "12. Januar" above "15. Januar" are dates. */
function withoutFalseLists(markdown: string): string {
  const counted = new Set([0]);
  return markdown.replace(/^ {0,3}\d+(?=[.)]\s)/gm, (number) => {
    if (!counted.has(Number(number) - 1)) return `${number}\\`;
    counted.add(Number(number));
    return number;
  });
}

/** Model's text, in Markdown or HTML, as the editor would write it. Nothing in it can run or fetch anything. */
export function cleanText(text: string): string {
  // Indented HTML would pass for code.
  const isHtml = /^\s*<[a-z!][\s\S]*>\s*$/i.test(text);
  // Markdown knows no bullets but its own.
  const markdown = withoutFalseLists(text.replace(/^(\s*)•\s+/gm, '$1- '));
  return toBlocks(parseHtml(isHtml ? text : marked.parse(markdown, { async: false, breaks: true })));
}
