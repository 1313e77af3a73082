import DOMPurify from 'dompurify';

const TAGS = `p div br hr h1 h2 h3 h4 h5 h6 ul ol li strong b em i u s del sub sup code pre blockquote a table thead
  tbody tr th td`;
const LAYOUT = ['start', 'align', 'colspan', 'rowspan'];

/**
 * Makes HTML from any source safe to show. The result runs no scripts and loads nothing from elsewhere; its links open
 * only web pages and mails, in a new window.
 */
export function sanitizeHtml(html: string): string {
  const template = document.createElement('template');
  template.innerHTML = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: TAGS.split(/\s+/),
    ALLOWED_ATTR: ['href', ...LAYOUT],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    ALLOWED_URI_REGEXP: /^(?:https?|mailto):/i,
    ADD_URI_SAFE_ATTR: LAYOUT,
  });
  for (const link of template.content.querySelectorAll('a')) {
    link.target = '_blank';
    link.rel = 'noopener noreferrer';
  }
  return template.innerHTML;
}
