/** Part of a script or a document. */
export interface Section {
  heading: string;
  lines: string[];
}

/** Sections as people write them: each heading behind a "#", and under it its lines. */
export const sections = (text: string): Section[] =>
  text.split('# ').flatMap((section) => {
    const [heading = '', ...lines] = section.split('\n').map((line) => line.trim());
    return heading ? [{ heading, lines: lines.filter(Boolean) }] : [];
  });
