/*
 * Turns a team's stored branding into HTML. Small helpers build texts and pictures from the inside
 * out, and an empty string stands for "nothing to show" at each level, so a header or footer
 * without content vanishes as a whole. The layout wraps header and footer as separate documents,
 * while the preview puts both around a sample text in one. Templates differ in a class name and
 * share one style sheet.
 */
import type {
  BrandingLayoutHtml,
  DocumentBrandingConfig,
  StoredBranding,
} from '../../src/branding/branding.ts';
import {
  type FooterTemplate,
  type HeaderTemplate,
  toFontFamily,
} from '../../src/branding/branding-tables.ts';
import { escapeHtml } from '../texts/html.ts';
import {
  contentOf,
  documentLookOf,
  type Element,
  type Look,
  lookOf,
  lookOnPicture,
  pictureOf,
  VEIL_OPACITY,
} from './look.ts';

/**
 * Escaping comes first, or the line breaks would be escaped too: "A & B", a new line and "C"
 * become "A &amp; B<br>C".
 */
const textOf = (element: Element) => escapeHtml(contentOf(element)).replaceAll('\n', '<br>');

/** Text in a tag of its own; an empty text gives none. */
const line = (className: string, text: string) => (text ? `<div class="${className}">${text}</div>` : '');

function picture(className: string, element: Element): string {
  // The address goes into the attribute unescaped, which relies on pictureOf admitting no quote or
  // angle bracket.
  const address = pictureOf(element);
  return address && `<img class="${className}" alt="" src="${address}">`;
}

/**
 * Stands inside a double-quoted attribute in headers and footers, so toFontFamily must not return
 * a double quote. Colours and font come from lookOf, which replaces unknown values by defaults.
 */
const toStyle = ({ background, color, font }: Look) =>
  `background:${background};color:${color};font-family:${toFontFamily(font)}`;

/** Styles of the templates: all have the same elements, which each sets in another way. */
const STYLE = `
*{box-sizing:border-box}
body{margin:0}
.part{font-size:14px;line-height:1.5;overflow-wrap:anywhere}
.row{display:flex;flex-wrap:wrap;align-items:center;gap:12px 24px;padding:20px 28px}
.words{flex:1 1 200px}
.strong{font-size:20px;line-height:1.3;font-weight:700}
.logo{display:block;max-width:180px;max-height:72px}
.banner{display:block;width:100%;max-height:220px;object-fit:cover}
.contact{text-align:right}
.centred .row{flex-direction:column;text-align:center}
.centred .words{flex:none}
.centred .contact{display:flex;flex-wrap:wrap;justify-content:center;gap:0 20px;text-align:center}
.over{position:relative;display:grid;align-items:end}
.over:has(.banner){min-height:220px}
.over .banner{position:absolute;inset:0;height:100%;max-height:none}
.over .banner+.row{position:relative;color:var(--on-picture);background:linear-gradient(transparent,var(--veil) 56px);padding-top:56px}
.over .row:first-child{align-items:flex-end;padding-top:72px}
.mirrored .row{flex-direction:row-reverse;border-bottom:4px solid currentColor}
.mirrored .contact{text-align:left;flex-basis:100%}
.small{font-size:12px;opacity:.85}
.accounts{display:flex;flex-wrap:wrap;gap:0 20px}
.centred .accounts{justify-content:center}
@media(max-width:480px){.row{padding:16px}.contact{text-align:left}.centred .contact{text-align:center}}
`;

const HEADER_CLASSES: Record<HeaderTemplate, string> = {
  '1-header': '',
  '2-header': 'centred',
  '3-header': 'over',
  '4-header': 'mirrored',
};

const FOOTER_CLASSES: Record<FooterTemplate, string> = { '1-footer': 'centred', '2-footer': '' };

function renderHeader(header: Partial<DocumentBrandingConfig['header']> = {}): string {
  const banner = picture('banner', header.headerImage);
  const words = line('strong', textOf(header.tagline)) + line('', textOf(header.caption));
  const contact = line('', textOf(header.email)) + line('', textOf(header.phoneNumber));
  // The logo comes first in each template; the styles alone centre or mirror the row.
  const row = picture('logo', header.logoImage) + line('words', words) + line('contact', contact);
  if (!banner && !row) return '';
  const className = HEADER_CLASSES[header.templateId ?? '1-header'];
  // Set for each template, though the styles use both values only in "over", where the row follows
  // a banner.
  const { color, veil } = lookOnPicture(header.fontColor);
  // Two hex digits to append to the veil's six: 0.75 × 255 is 191.25, rounded to 191, which is
  // "bf", so #ffffff becomes #ffffffbf. An opacity below about 0.06 would give a single digit and
  // break the colour.
  const opacity = Math.round(VEIL_OPACITY * 255).toString(16);
  const style = `${toStyle(lookOf(header))};--on-picture:${color};--veil:${veil}${opacity}`;
  // The banner must stand directly before the row: the styles find a row on a picture by
  // ".banner+.row", and one without a picture by ":first-child".
  return `<header class="part ${className}" style="${style}">${banner}${line('row', row)}</header>`;
}

function renderFooter(footer: Partial<DocumentBrandingConfig['footer']> = {}): string {
  const words = line('strong', textOf(footer.tagline)) + line('', textOf(footer.address));
  // Account names are plain text, since the frames around them open no other pages.
  const accounts = [
    ['Instagram', textOf(footer.instagram)],
    ['LinkedIn', textOf(footer.linkedIn)],
    ['Twitter', textOf(footer.xTwitter)],
  ] as const;
  // The name appears only with an account, so an empty one leaves no bare "Instagram: ".
  const accountLines = accounts.map(([name, account]) => line('', account && `${name}: ${account}`)).join('');
  const copyright = line('small', textOf(footer.copyright));
  const row = line('words', words) + line('accounts', accountLines) + copyright;
  const className = FOOTER_CLASSES[footer.templateId ?? '1-footer'];
  return (
    row && `<footer class="part ${className}" style="${toStyle(lookOf(footer))}">${line('row', row)}</footer>`
  );
}

/**
 * Takes the content as finished HTML, so texts must be escaped before. The added style follows the
 * shared one and thus wins over rules of equal weight, such as those for body.
 */
const toDocument = (content: string, style = '') =>
  `<!doctype html><html lang="en"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width"><style>${STYLE}${style}</style></head><body>${content}</body></html>`;

/** Header and footer of a team's pages, each as an HTML document of its own, and the look of its documents. */
export function renderLayout(branding: StoredBranding | undefined): BrandingLayoutHtml {
  // A team that never saved a branding and one that switched it off get the same empty object. The
  // preview does not look at this switch.
  if (!branding?.isEnabled) return {};
  const [header, footer] = [renderHeader(branding.header), renderFooter(branding.footer)];
  return {
    header: header && toDocument(header),
    footer: footer && toDocument(footer),
    document: documentLookOf(branding.miscellaneous),
  };
}

/** Sample document with the team's branding. */
export function renderPreview({ header, footer, miscellaneous }: Partial<StoredBranding>): string {
  // The heading font is taken out because toStyle sets the body's font; headings get theirs from a
  // rule of their own.
  const { headingFont, ...look } = documentLookOf(miscellaneous);
  // The body fills at least the window and main takes the spare height, which keeps the footer at
  // the lower edge under a short text.
  const style = `
body{${toStyle(look)};min-height:100vh;display:flex;flex-direction:column}
main{flex:1;padding:28px;font-size:14px;line-height:1.6}
h1,h2{line-height:1.25;font-family:${toFontFamily(headingFont)}}`;
  return toDocument(
    `${renderHeader(header)}<main><h1>Candidate Profile</h1>
<p>Thank you for the time you took this week. Here is the candidate whom we would like you to meet.</p>
<h2>Experience</h2><ul><li>Leads a team of four data engineers</li><li>Moved the nightly reports to live data</li></ul>
<h2>Next Steps</h2><p>A first interview is possible from Tuesday on.</p></main>${renderFooter(footer)}`,
    style,
  );
}
