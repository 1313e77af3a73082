import { escapeHtml, plainText, sentencesOf } from './html.ts';
import { toBullets, toParagraphs } from './restyle.ts';

/** Changes whole words in the text between the tags, whatever their case. */
function replaceText(html: string, wanted: string, replacement: string): string {
  const words = escapeHtml(wanted).replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  const start = /^[\p{L}\p{N}]/u.test(wanted) ? '(?<![\\p{L}\\p{N}])' : '';
  const end = /[\p{L}\p{N}]$/u.test(wanted) ? '(?![\\p{L}\\p{N}])' : '';
  const pattern = new RegExp(start + words + end, 'giu');
  return html
    .split(/(<[^<>]*>)/)
    .map((part) => (part.startsWith('<') ? part : part.replace(pattern, () => escapeHtml(replacement))))
    .join('');
}

const shorten = (html: string) =>
  html.replace(/<p>((?:(?!<p>).)*)<\/p>/gs, (_, text: string) => `<p>${sentencesOf(text)[0] ?? ''}</p>`);

const unquote = (text: string) =>
  text
    .trim()
    .replace(/^["'“‘]|["'”’]$|[.!]$/g, '')
    .replace(/["'”’]$/, '');

const INSTRUCTIONS: [RegExp, (html: string, ...found: string[]) => string][] = [
  [
    /\b(?:replace|change|correct|rename|swap|fix)\s+(.+?)\s+(?:with|to|into|by|for)\s+(.+)$/i,
    (html, wanted = '', replacement = '') => replaceText(html, unquote(wanted), unquote(replacement)),
  ],
  [/\b(?:remove|delete|drop)\s+(.+)$/i, (html, wanted = '') => replaceText(html, unquote(wanted), '')],
  [/\b(?:bullets?|bulleted|list)\b/i, toBullets],
  [/\b(?:paragraphs?|prose|full sentences)\b/i, toParagraphs],
  [/\b(?:short\w*|concise|brief\w*|summar\w+)\b/i, shorten],
];

/**
 * Follows a member's instruction for a text: replacing and removing words, lists, paragraphs and shortening.
 * Undefined for any other, and for one that leaves the text as it was.
 */
export async function rewrite(html: string, prompt: string): Promise<string | undefined> {
  for (const [pattern, change] of INSTRUCTIONS) {
    const found = pattern.exec(prompt.trim());
    if (!found) continue;
    const changed = change(html, ...found.slice(1));
    return plainText(changed) === plainText(html) ? undefined : changed;
  }
  return undefined;
}
