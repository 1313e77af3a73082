import DOMPurify from 'dompurify';
import { useCallback, useState } from 'react';
import { writeToClipboard } from './write-to-clipboard.ts';

export function isHtml(text: string): boolean {
  return /<[^>]*>/.test(text);
}

/** Elements that hold only items, rows or cells. Blanks between these are the source's layout. */
const HOLDERS = /^(?:[UO]L|TABLE|THEAD|TBODY|TFOOT|TR)$/;
/** Elements that begin and end a line. */
const BLOCKS = /^(?:H[1-6]|HR|DL|DT|DD|DIV|SECTION|BLOCKQUOTE|PRE|CAPTION|TABLE|THEAD|TBODY|TFOOT|TR)$/;
/** Edge of a block; edges that meet make one line break. */
const EDGE = '\f';

const isList = (name?: string) => name === 'UL' || name === 'OL';

/** Line breaks between two neighbours. Bold text after a paragraph or a list is a heading, with an empty line. */
function gapBefore({ nodeName, firstChild, previousSibling }: Node): string {
  const before = previousSibling?.nodeName;
  const isBold = nodeName === 'STRONG' || (isList(before) && firstChild?.nodeName === 'STRONG');
  if (isBold && (isList(before) || before === 'P')) return '\n\n';
  if (isList(before)) return isList(nodeName) ? '' : '\n';
  return nodeName === 'P' && (before === 'P' || before === 'STRONG') ? '\n' : '';
}

function toPlainText(node: Node, marker = '•'): string {
  if (!(node instanceof Element)) return node.textContent ?? '';
  const { nodeName } = node;
  let number = node instanceof HTMLOListElement ? node.start : undefined;
  let text = '';
  for (const child of node.childNodes) {
    if (HOLDERS.test(nodeName) && !(child instanceof Element) && !child.textContent?.trim()) continue;
    const isNumbered = number !== undefined && child.nodeName === 'LI';
    text += gapBefore(child) + toPlainText(child, isNumbered ? `${number!++}.` : undefined);
  }
  if (nodeName === 'BR') return '\n';
  if (nodeName === 'LI') return `\n${marker} ${text}`;
  if (nodeName === 'TD' || nodeName === 'TH') return node.previousElementSibling ? `\t${text}` : text;
  const address = node.childElementCount === 0 && node.getAttribute('href');
  if (address) return `${text}: ${address}`;
  return BLOCKS.test(nodeName) && (text || nodeName === 'HR') ? EDGE + text + EDGE : text;
}

/** Converts rich text to plain text, for fields that take no formatting. */
export function sanitizeRichText(html: string): string {
  const body = DOMPurify.sanitize(html, { ALLOWED_ATTR: ['href', 'start'], RETURN_DOM: true });
  return toPlainText(body!)
    .replace(/\n?\f[\f\n ]*/g, '\n')
    .replaceAll('\u00a0', ' ');
}

/** Converts plain text to HTML that shows the same signs and lines. */
export function toHtml(text: string): string {
  const element = document.createElement('div');
  element.textContent = text;
  return element.innerHTML.replaceAll('\n', '<br>');
}

/**
 * The last copied text, and two functions that copy. `copy` takes one text and adds a plain form if it is HTML;
 * `copyText` takes both forms. Both return whether it worked, and never reject.
 */
export function useCopyToClipboard() {
  const [copiedText, setCopiedText] = useState<string | null>(null);

  const copy = useCallback(async (text: string) => {
    const content = isHtml(text)
      ? { 'text/html': text, 'text/plain': sanitizeRichText(text) }
      : { 'text/plain': text };
    const copied = await writeToClipboard(content);
    setCopiedText(copied ? text : null);
    return copied;
  }, []);

  const copyText = useCallback(
    ({ html, plainText }: { html: string; plainText: string }) =>
      writeToClipboard({ 'text/html': html, 'text/plain': plainText }),
    [],
  );

  return [copiedText, copy, copyText] as const;
}
