/** Line of a PDF, with its place from the left. */
interface PdfLine {
  text: string;
  x?: number;
  isBold?: boolean;
}

/** PDF with some lines of text, or with an empty page like that of a scan. */
export function makePdf(...lines: PdfLine[]): string {
  const content = lines
    .map(({ text, x = 72, isBold }, index) => {
      return `BT /F${isBold ? 2 : 1} 12 Tf ${x} ${700 - index * 15} Td (${text}) Tj ET`;
    })
    .join('\n');
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 612 792]/Contents 4 0 R/Resources<</Font<</F1 5 0 R/F2 6 0 R>>>>>>',
    `<</Length ${content.length}>>stream\n${content}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica-Bold>>',
  ];
  const body = objects.map((object, index) => `${index + 1} 0 obj${object}endobj\n`).join('');
  return `%PDF-1.4\n${body}trailer<</Root 1 0 R>>`;
}
