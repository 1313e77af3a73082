import { marked } from 'marked';
import { sanitizeHtml } from './sanitize-html.ts';

/** Turns Markdown, which may hold HTML, into HTML that can be shown whoever wrote it. */
export const markdownToHtml = (markdown: string): string =>
  sanitizeHtml(marked.parse(markdown, { async: false }));
