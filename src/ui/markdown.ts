import { marked } from 'marked';
import { sanitizeHtml } from './sanitize-html.ts';

/** Turns Markdown, which may hold HTML, into HTML. Its links open in a window of their own. */
export function markdownToHtml(markdown: string): string {
  const template = document.createElement('template');
  template.innerHTML = sanitizeHtml(marked.parse(markdown, { async: false }));
  for (const link of template.content.querySelectorAll('a')) {
    link.target = '_blank';
    link.rel = 'noopener noreferrer';
  }
  return template.innerHTML;
}
