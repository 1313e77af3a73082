import DOMPurify from 'dompurify';

const TAGS = `p br hr h1 h2 h3 h4 h5 h6 ul ol li strong b em i u s del sub sup code pre blockquote a table thead
  tbody tr th td`;
const LAYOUT = ['start', 'align', 'colspan', 'rowspan'];

/**
 * HTML that can be shown whoever wrote it: it runs nothing and loads nothing from elsewhere, neither pictures nor what
 * a style names.
 */
export const sanitizeHtml = (html: string): string =>
  DOMPurify.sanitize(html, {
    ALLOWED_TAGS: TAGS.split(/\s+/),
    ALLOWED_ATTR: ['href', ...LAYOUT],
    ALLOW_ARIA_ATTR: false,
    ALLOW_DATA_ATTR: false,
    ALLOWED_URI_REGEXP: /^(?:https?|mailto):/i,
    ADD_URI_SAFE_ATTR: LAYOUT,
  });
