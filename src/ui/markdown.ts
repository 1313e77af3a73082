import { marked } from 'marked';
import { sanitizeHtml } from './sanitize-html.ts';

/** Converts Markdown, which may contain HTML, to safe HTML. */
export function markdownToHtml(markdown: string): string {
  try {
    return sanitizeHtml(marked.parse(markdown, { async: false }));
  } catch (error) {
    // Thousands of lists within each other, as in "1. 1. 1. …".
    if (!(error instanceof RangeError)) throw error;
    const text = document.createElement('p');
    text.textContent = markdown;
    return text.outerHTML;
  }
}
