import { imageSize } from 'image-size';
import type { Content, Margins, Style, TableCell } from 'pdfmake/interfaces.js';
import type { StoredBranding } from '../../src/branding/branding.ts';
import { contentOf, type Element, lookOf, lookOnPicture, pictureOf, VEIL_OPACITY } from './look.ts';

/** Width of the paper in points, of which a pixel has 0.75. */
export const PAGE_WIDTH = 595.28;
const BANNER_HEIGHT = 165;
const INSET: Margins = [21, 15, 21, 15];

/** Short texts stay on their line, which otherwise breaks where it just fits into its column. */
const toLines = (texts: string[], style: Style = {}): Content[] =>
  texts.filter(Boolean).map((text) => ({ text, noWrap: text.length < 40, ...style }));

const textsOf = (elements: Element[], style?: Style) => toLines(elements.map(contentOf), style);

const wordsOf = (strong: Element, plain: Element): Content[] => [
  ...textsOf([strong], { fontSize: 15, bold: true }),
  ...textsOf([plain]),
];

/** Drawing without a size in percent, which would be taken for one in points. Its view box has the proportions. */
const withOwnSize = (drawing: string) =>
  drawing.replace(/<svg\b[^>]*\sviewBox=[^>]*>/, (tag) =>
    tag.replace(/\s(?:width|height)=(["'])[\d.]+%\1/g, ''),
  );

/** Picture with a size that follows from its own one. Unreadable pictures are left out. */
function pictureIn(element: Element, toSize: (own: { width: number; height: number }) => object): Content[] {
  const address = pictureOf(element);
  if (!address) return [];
  const content = Buffer.from(address.slice(address.indexOf(',') + 1), 'base64');
  const isDrawing = address.startsWith('data:image/svg');
  try {
    const source = isDrawing ? { svg: withOwnSize(content.toString()) } : { image: address };
    return [{ ...source, ...toSize(imageSize(content)) } as Content];
  } catch {
    return [];
  }
}

const logoOf = (element: Element) => pictureIn(element, () => ({ maxWidth: 135, maxHeight: 54 }));

const WHOLE_BANNER = { cover: { width: PAGE_WIDTH, height: BANNER_HEIGHT } };

/** Picture as wide as the paper. One that would be too high loses its upper and lower edge. */
const bannerOf = (element: Element) =>
  pictureIn(element, ({ width, height }) =>
    (height / width) * PAGE_WIDTH > BANNER_HEIGHT ? WHOLE_BANNER : { width: PAGE_WIDTH },
  );

/** Contents side by side, on one height. Empty ones take no place. */
function row(cells: { content: Content[]; width: '*' | 'auto'; style?: Style }[]): Content[] {
  const full = cells.filter(({ content }) => content.length > 0);
  if (full.length === 0) return [];
  const body: TableCell[] = full.map(({ content, style }) => ({
    stack: content,
    verticalAlignment: 'middle',
    // Only the band itself is filled.
    fillOpacity: 0,
    ...style,
  }));
  return [{ table: { widths: full.map(({ width }) => width), body: [body] }, layout: 'noBorders' }];
}

/** Coloured part of the page, from one edge of the paper to the other. */
function band(part: Parameters<typeof lookOf>[0], banner: Content[], content: Content[]): Content[] {
  const { background, color, font } = lookOf(part);
  if (banner.length + content.length === 0) return [];
  const cell = { stack: [...banner, { stack: content, margin: INSET }], fillColor: background, color, font };
  return [{ table: { widths: [PAGE_WIDTH], body: [[cell]] }, layout: EDGELESS }];
}

const EDGELESS = {
  defaultBorder: false,
  // Lines take their place also where none is drawn.
  hLineWidth: () => 0,
  vLineWidth: () => 0,
  paddingLeft: () => 0,
  paddingRight: () => 0,
  paddingTop: () => 0,
  paddingBottom: () => 0,
};

/** Header of a PDF's first page, with the arrangement of the page's header. */
export function headerOf(header: Partial<StoredBranding['header']> = {}): Content[] {
  const { templateId, logoImage, headerImage, tagline, caption, email, phoneNumber } = header;
  const banner = bannerOf(headerImage);
  const words = wordsOf(tagline, caption);
  const contact = textsOf([email, phoneNumber]);
  const sideBySide = row([
    { content: logoOf(logoImage), width: 'auto' },
    { content: words, width: '*' },
    { content: contact, width: 'auto', style: { alignment: 'right' } },
  ]);
  switch (templateId ?? '1-header') {
    case '1-header':
      return band(header, banner, sideBySide);
    case '2-header': {
      const centred = [...logoOf(logoImage), ...words, ...contact];
      return band(header, banner, [{ stack: centred, alignment: 'center' }]);
    }
    case '4-header': {
      const mirrored = row([
        { content: words, width: '*' },
        { content: logoOf(logoImage), width: 'auto' },
      ]);
      const { color } = lookOf(header);
      const line: Content = { canvas: [{ type: 'rect', x: 0, y: 0, w: PAGE_WIDTH, h: 3, color }] };
      const parts = band(header, banner, [...mirrored, ...contact]);
      return parts.length > 0 ? [...parts, line] : [];
    }
    case '3-header': {
      const picture = pictureIn(headerImage, () => WHOLE_BANNER);
      const text = { stack: sideBySide, margin: INSET };
      if (picture.length === 0) return band(header, [], [{ ...text, margin: [0, 39, 0, 0] }]);
      const { color, veil } = lookOnPicture(header.fontColor);
      const veiled = {
        table: { widths: [PAGE_WIDTH], body: [[{ ...text, fillColor: veil, fillOpacity: VEIL_OPACITY }]] },
      };
      const cell: TableCell = {
        stack: [{ ...veiled, layout: EDGELESS }],
        verticalAlignment: 'bottom',
        color,
        font: lookOf(header).font,
      };
      return [
        { stack: picture, absolutePosition: { x: 0, y: 0 } },
        { table: { widths: [PAGE_WIDTH], heights: BANNER_HEIGHT, body: [[cell]] }, layout: EDGELESS },
      ];
    }
  }
}

export function footerOf(footer: Partial<StoredBranding['footer']> = {}): Content[] {
  const { templateId, tagline, address, copyright, instagram, linkedIn, xTwitter } = footer;
  const words = wordsOf(tagline, address);
  const accounts = toLines(
    Object.entries({ Instagram: instagram, LinkedIn: linkedIn, Twitter: xTwitter }).map(
      ([name, account]) => contentOf(account) && `${name}: ${contentOf(account)}`,
    ),
  );
  const small = textsOf([copyright], { fontSize: 9 });
  switch (templateId ?? '1-footer') {
    case '1-footer':
      return band(footer, [], [{ stack: [...words, ...accounts, ...small], alignment: 'center' }]);
    case '2-footer': {
      const sideBySide = row([
        { content: words, width: '*' },
        { content: accounts, width: 'auto' },
        { content: small, width: 'auto' },
      ]);
      return band(footer, [], sideBySide);
    }
  }
}
