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

/** Free font such as "Fira Sans". */
function free(name: string) {
  const family = name.replaceAll(' ', '');
  const folder = name.toLowerCase().replaceAll(' ', '-');
  return facesOf((face) => `@expo-google-fonts/${folder}/${FACES[face]}/${family}_${FACES[face]}.ttf`);
}

const ROBOTO = { normal: 'Regular', bold: 'Medium', italics: 'Italic', bolditalics: 'MediumItalic' };
const DEJAVU = { normal: '', bold: '-Bold', italics: '-Oblique', bolditalics: '-BoldOblique' };

/**
 * Fonts of PDFs, which carry them along: Roboto and, under the names that teams choose, free ones that look alike. All
 * have Latin, Greek and Cyrillic letters.
 */
export const fonts = {
  Roboto: facesOf((face) => `pdfmake/fonts/Roboto/Roboto-${ROBOTO[face]}.ttf`),
  Arial: free('Arimo'),
  Georgia: free('Source Serif 4'),
  Helvetica: free('Arimo'),
  'Times New Roman': free('Tinos'),
  Verdana: facesOf((face) => `dejavu-fonts-ttf/ttf/DejaVuSans${DEJAVU[face]}.ttf`),
  'Trebuchet MS': free('Fira Sans'),
  Palatino: free('EB Garamond'),
  'Courier New': free('Cousine'),
};
