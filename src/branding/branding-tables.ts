/** Tables that both the interface and the local service use. This file imports nothing. */

export const HEADER_TEMPLATES = ['1-header', '2-header', '3-header', '4-header'] as const;
export const FOOTER_TEMPLATES = ['1-footer', '2-footer'] as const;

export type HeaderTemplate = (typeof HEADER_TEMPLATES)[number];
export type FooterTemplate = (typeof FOOTER_TEMPLATES)[number];

/** Fonts that clients' devices have, each with the generic one that replaces it where it is missing. */
const FONTS = {
  Arial: 'sans-serif',
  Georgia: 'serif',
  Helvetica: 'sans-serif',
  'Times New Roman': 'serif',
  Verdana: 'sans-serif',
  'Trebuchet MS': 'sans-serif',
  Palatino: 'serif',
  'Courier New': 'monospace',
};

/** Names of the offered fonts; the first is the default. */
export const brandingFonts = Object.keys(FONTS);

/** Font as style sheets name it; undefined for one that isn't offered. */
export function toFontFamily(font: string | null | undefined): string | undefined {
  const kind = font && Object.hasOwn(FONTS, font) ? FONTS[font as keyof typeof FONTS] : undefined;
  return kind && `'${font}', ${kind}`;
}

export const isHexColor = (text: string | null | undefined): text is string =>
  /^#(?:[0-9a-f]{3}|[0-9a-f]{6})$/i.test(text ?? '');

/** Writes "#abc" as "#aabbcc"; longer codes stay. */
export const toLongCode = (code: string) => (code.length === 4 ? code.replace(/[^#]/g, '$&$&') : code);
