import DOMPurify from 'dompurify';
import { useCallback, useState } from 'react';
import { writeToClipboard } from './write-to-clipboard.ts';

export function isHtml(text: string): boolean {
  return /<[^>]*>/.test(text);
}

/** What plain fields receive for the tags that the sanitiser keeps, applied in this order. */
const PLAIN_TEXT_RULES: [RegExp, string][] = [
  [/<br\s*\/?>/g, '<br/>'],
  [/<\/p><p>/g, '</p>\n<p>'],
  [/<\/([uo]l)><strong>/g, '</$1>\n\n<strong>'],
  [/<\/strong><p>/g, '</strong>\n<p>'],
  [/<\/p><strong>/g, '</p>\n\n<strong>'],
  [/<\/([uo]l)><p><strong>/g, '</$1><p>\n\n<strong>'],
  [/<li>/g, '\n• '],
  [/<br\/>/g, '\n'],
  [/<\/?(?:b|p|strong|li|a)>|<[uo]l>/g, ''],
  // What follows a list starts on a line of its own.
  [/(?:<\/[uo]l>)+(?!<\/[uo]l>|\n|$)/g, '\n'],
  // What is left are headings, tables and the like: cells are set apart, other blocks stand on their own line.
  [/<(h[1-6])><\/\1>/g, ''],
  [/<\/t[dh]>\s*<t[dh]>/g, '\t'],
  [/\n?(?:<\/?(?:h[1-6]|hr|dl|dt|dd|table|caption|t[a-z]+|div|section|blockquote|pre)>\s*)+/g, '\n'],
  [/<[^>]*>/g, ''],
];

/** Puts the items of numbered lists on lines that begin with their numbers. */
function writeNumbers(html: string): string {
  const template = document.createElement('template');
  template.innerHTML = html;
  for (const list of template.content.querySelectorAll('ol')) {
    const items = list.querySelectorAll(':scope > li');
    items.forEach((item, index) => {
      item.replaceWith(`\n${list.start + index}. `, ...item.childNodes);
    });
  }
  return template.innerHTML;
}

function decodeReferences(text: string): string {
  const field = document.createElement('textarea');
  field.innerHTML = text;
  return field.value.replaceAll('\u00a0', ' ');
}

/** The plain-text twin of rich text, for fields that take no formatting. */
export function sanitizeRichText(html: string): string {
  const spelledOut = html.replace(
    /<a\b[^>]*?\bhref="([^"]*)"[^>]*>([^<]*)<\/a>/gi,
    (_, address: string, text: string) => `${text}: ${address}`.trim(),
  );
  const clean = DOMPurify.sanitize(writeNumbers(spelledOut), { ALLOWED_ATTR: [], ALLOW_DATA_ATTR: false });
  return decodeReferences(
    PLAIN_TEXT_RULES.reduce((text, [pattern, replacement]) => text.replace(pattern, replacement), clean),
  );
}

/** The rich twin of plain text: signs stay signs, and lines stay lines. */
export function toHtml(text: string): string {
  const element = document.createElement('div');
  element.textContent = text;
  return element.innerHTML.replaceAll('\n', '<br>');
}

/**
 * Copies to the clipboard. `copy` takes one text and adds a plain twin when it holds markup; `copyText`
 * takes both forms as they are. Both tell whether it worked and never reject.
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
