import { marked } from 'marked';
import { sanitizeHtml } from './sanitize-html.ts';

/** Converts Markdown, which may contain HTML, to safe HTML. */
export const markdownToHtml = (markdown: string): string =>
  sanitizeHtml(marked.parse(markdown, { async: false }));
