import pdfmake from 'pdfmake';
import type { Content, TDocumentDefinitions } from 'pdfmake/interfaces.js';
import type { StoredBranding } from '../../src/branding/branding.ts';
import { footerOf, headerOf, PAGE_WIDTH } from '../branding/letterhead.ts';
import { documentLookOf } from '../branding/look.ts';
import { fitFonts } from './fit-fonts.ts';
import { fonts } from './fonts.ts';
import { toContent } from './pdf-content.ts';

const fontFiles = new Set(Object.values(fonts).flatMap((faces) => Object.values(faces)));
pdfmake.setFonts(fonts);
// Texts must not load anything from elsewhere.
pdfmake.setUrlAccessPolicy(() => false);
pdfmake.setLocalAccessPolicy((file) => fontFiles.has(file));

const MARGIN = 56;
const HIGHEST_FOOTER = 280;

/** Looks without branding. */
const PLAIN = {
  defaultStyle: { fontSize: 11, lineHeight: 1.2 },
  styles: { link: { color: '#6a1b9a' } },
  pageMargins: MARGIN,
} satisfies Partial<TDocumentDefinitions>;

/** Height of a content that fills the width of the paper. */
async function measure(content: Content, definition: Partial<TDocumentDefinitions>): Promise<number> {
  const page = { pageSize: { width: PAGE_WIDTH, height: 'auto' }, pageMargins: 0 } as const;
  return (await pdfmake.createPdf({ ...definition, ...page, content }).getStream()).page.height;
}

/** Looks that a team has chosen. The footer stands on each page. */
async function looksOf({ footer, miscellaneous }: StoredBranding): Promise<Partial<TDocumentDefinitions>> {
  const { background, headingFont, ...text } = documentLookOf(miscellaneous);
  const defaultStyle = { ...PLAIN.defaultStyle, ...text };
  const foot = fitFonts(footerOf(footer), { defaultStyle });
  const footHeight = foot.length > 0 ? Math.min(await measure(foot, { defaultStyle }), HIGHEST_FOOTER) : 0;
  return {
    defaultStyle,
    styles: { heading: { font: headingFont }, link: { decoration: 'underline' } },
    background: (_, { width: w, height: h }) => ({
      canvas: [{ type: 'rect', x: 0, y: 0, w, h, color: background }],
    }),
    footer: { stack: foot, margin: [0, MARGIN / 2, 0, 0] },
    pageMargins: [MARGIN, MARGIN, MARGIN, footHeight > 0 ? footHeight + MARGIN / 2 : MARGIN],
  };
}

async function setPdf(title: string, html: string, branding?: StoredBranding) {
  const content = toContent(html);
  let looks: Partial<TDocumentDefinitions> = PLAIN;
  if (branding) {
    looks = await looksOf(branding);
    content.unshift({ stack: headerOf(branding.header), margin: [-MARGIN, -MARGIN, -MARGIN, 20] });
  }
  return new Uint8Array(
    await pdfmake.createPdf({ info: { title }, content: fitFonts(content, looks), ...looks }).getBuffer(),
  );
}

/** PDF of an HTML text, with words that can be searched and copied, in the looks that the team has chosen. */
export async function makePdf(title: string, html: string, branding?: StoredBranding) {
  if (!branding?.isEnabled) return setPdf(title, html);
  // A picture that can't be drawn costs no document.
  const none = { isEnabled: false, value: null };
  const header = { ...branding.header!, logoImage: none, headerImage: none };
  return setPdf(title, html, branding).catch(() => setPdf(title, html, { ...branding, header }));
}
