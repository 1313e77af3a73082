/** Takes texts apart as the editor writes them: well-formed HTML, one element for each paragraph or list. */

export interface Block {
  tag: string;
  inner: string;
  html: string;
}

/** It ends where the next one begins, also one that is not closed: a search beyond could take minutes. */
export const TAG = /<[^<>]*>/g;

/** The elements on the outermost level; loose text counts as a paragraph. */
export function blocksOf(html: string): Block[] {
  const blocks: Block[] = [];
  let rest = html.trim();
  while (rest) {
    const tag = /^<([a-z]\w*)[^<>]*>/i.exec(rest)?.[1];
    const length = tag ? lengthOfElement(rest, tag) : rest.search(/<(?:p|[uo]l|h\d|table)\b|$/);
    const element = rest.slice(0, length || rest.length);
    const inner = tag ? element.replace(/^<[^<>]*>|<\/[^<>]*>$/g, '') : element;
    blocks.push({ tag: tag ?? 'p', inner: inner.trim(), html: element });
    rest = rest.slice(element.length).trim();
  }
  return blocks;
}

function lengthOfElement(html: string, tag: string): number {
  let depth = 0;
  for (const match of html.matchAll(new RegExp(`<(/?)${tag}\\b[^<>]*>`, 'gi'))) {
    depth += match[1] ? -1 : 1;
    if (depth === 0) return match.index + match[0].length;
  }
  return html.length;
}

/** Adds the tags that a text leaves open to those that were open before it, by their names. */
function addOpenTags(html: string, open = new Map<string, number>()): Map<string, number> {
  for (const [, closing, name = ''] of html.matchAll(/<(\/?)(?!(?:br|hr|img)\b)(\w+)/g)) {
    const count = (open.get(name) ?? 0) + (closing ? -1 : 1);
    if (count === 0) open.delete(name);
    else open.set(name, count);
  }
  return open;
}

/** Whether as many tags of each name are opened as closed. */
export const isWellFormed = (html: string) => addOpenTags(html).size === 0;

/** Sentences that can stand alone; one that ends within bold text, say, stays with the next. */
export function sentencesOf(html: string): string[] {
  const sentences: string[] = [];
  const open = new Map<string, number>();
  for (const part of html.split(/(?:<br\s*\/?>)+|(?<=[.!?])\s+(?=[A-Z"<])/)) {
    if (open.size > 0) sentences.push(`${sentences.pop()} ${part}`);
    else if (part.trim()) sentences.push(part.trim());
    addOpenTags(part, open);
  }
  return sentences;
}

export const escapeHtml = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** Texts as a list; markup in them counts. */
export const asList = (texts: string[]) =>
  `<ul>${texts.map((text) => `<li><p>${text}</p></li>`).join('')}</ul>`;

/** The words without markup, as a mail shows them. */
export function plainText(html: string): string {
  return (
    html
      .replace(/<li[^<>]*>(?:<p>)?/g, '\n• ')
      .replace(/<br\s*\/?>|<\/(?:p|h\d|li|tr)>/g, '\n')
      .replace(/<\/t[dh]>/g, ' ')
      // What is left marks words, and has no blanks of its own.
      .replace(TAG, '')
      .replace(/&lt;/g, '<')
      .replace(/&gt;/g, '>')
      .replace(/&nbsp;/g, ' ')
      .replace(/&amp;/g, '&')
      .replace(/[^\S\n]+/g, ' ')
      .replace(/ ?\n\s*/g, '\n')
      .trim()
  );
}
