import { createRequire } from 'node:module';

const { resolve } = createRequire(import.meta.url);

const FACES = {
  normal: '400Regular',
  bold: '700Bold',
  italics: '400Regular_Italic',
  bolditalics: '700Bold_Italic',
};

const facesOf = (toFile: (face: keyof typeof FACES) => string) =>
  Object.fromEntries(Object.keys(FACES).map((face) => [face, resolve(toFile(face as keyof typeof FACES))]));

const UPRIGHT = { ...FACES, italics: FACES.normal, bolditalics: FACES.bold };
const SINGLE = { ...UPRIGHT, bold: FACES.normal, bolditalics: FACES.normal };

/** Free font such as "Fira Sans". */
function free(name: string, faces = FACES) {
  const family = name.replaceAll(' ', '');
  const folder = name.toLowerCase().replaceAll(' ', '-');
  return facesOf((face) => `@expo-google-fonts/${folder}/${faces[face]}/${family}_${faces[face]}.ttf`);
}

const ROBOTO = { normal: 'Regular', bold: 'Medium', italics: 'Italic', bolditalics: 'MediumItalic' };
const DEJAVU = { normal: '', bold: '-Bold', italics: '-Oblique', bolditalics: '-BoldOblique' };

/**
 * Fonts of PDFs, which carry the letters that they use along: Roboto and, under the names that teams choose, free ones
 * that look alike. All of these have Latin, Greek and Cyrillic letters; the last four have those of other scripts.
 */
export const fonts: Record<string, Record<string, string>> = {
  Roboto: facesOf((face) => `pdfmake/fonts/Roboto/Roboto-${ROBOTO[face]}.ttf`),
  Arial: free('Arimo'),
  Georgia: free('Source Serif 4'),
  Helvetica: free('Arimo'),
  'Times New Roman': free('Tinos'),
  Verdana: facesOf((face) => `dejavu-fonts-ttf/ttf/DejaVuSans${DEJAVU[face]}.ttf`),
  'Trebuchet MS': free('Fira Sans'),
  Palatino: free('EB Garamond'),
  'Courier New': free('Cousine'),
  Hind: free('Hind', UPRIGHT),
  'Nanum Gothic': free('Nanum Gothic', UPRIGHT),
  'Chocolate Classical Sans': free('Chocolate Classical Sans', SINGLE),
  'Sawarabi Gothic': free('Sawarabi Gothic', SINGLE),
};
