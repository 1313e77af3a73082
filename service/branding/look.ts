import type { DocumentBrandingConfig, DocumentLook, FieldConfig } from '../../src/branding/branding.ts';
import { brandingFonts, isHexColor, toLongCode } from '../../src/branding/branding-tables.ts';

/** Text or picture of a header or footer, as it was stored. */
export type Element = Partial<FieldConfig> | undefined;

/** Content that is shown; empty when the element is switched off. */
export const contentOf = (element: Element) =>
  element?.isEnabled === false ? '' : (element?.value?.trim() ?? '');

/** Data address of a picture. Others are left out, so that nothing is loaded from elsewhere. */
export function pictureOf(element: Element): string {
  const address = contentOf(element);
  return /^data:image\/(?:png|jpeg|svg\+xml);base64,[\w+/=]+$/.test(address) ? address : '';
}

/** Black or white, whichever is easier to read on the colour. */
function readableOn(color: string): string {
  const code = toLongCode(color);
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((at) => Number.parseInt(code.slice(at, at + 2), 16));
  return red * 0.299 + green * 0.587 + blue * 0.114 > 150 ? '#1a1a1a' : '#ffffff';
}

/** Name of an offered font; any other counts as the default. */
const fontOf = (font: string | null | undefined) =>
  brandingFonts.find((name) => name === font) ?? brandingFonts[0]!;

/** Colour of a header's text that stands on its picture, and of the veil between them, on which it can be read. */
export function lookOnPicture(fontColor: string | null | undefined): { color: string; veil: string } {
  const color = isHexColor(fontColor) ? fontColor : '#ffffff';
  return { color, veil: readableOn(color) };
}

/** How much of the picture the veil covers. */
export const VEIL_OPACITY = 0.75;

export type Look = Omit<DocumentLook, 'headingFont'>;

/** Completes the chosen colours and font of a header, a footer or a document. */
export function lookOf(part: {
  color?: string | null;
  fontColor?: string | null;
  font?: string | null;
}): Look {
  const background = isHexColor(part.color) ? part.color : '#ffffff';
  const color = isHexColor(part.fontColor) ? part.fontColor : readableOn(background);
  return { background, color, font: fontOf(part.font) };
}

/** Completes the chosen colours and fonts of a document's own text. */
export function documentLookOf(chosen: Partial<DocumentBrandingConfig['miscellaneous']> = {}): DocumentLook {
  const { documentBgColor, bodyFontColor, bodyFont, headingFont } = chosen;
  return {
    ...lookOf({ color: documentBgColor, fontColor: bodyFontColor, font: bodyFont }),
    headingFont: fontOf(headingFont),
  };
}
