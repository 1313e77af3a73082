export const MB = 1024 * 1024;
export const MAX_FILE_SIZE_MB = 25;
export const TOO_LARGE = `File exceeds ${MAX_FILE_SIZE_MB} MB limit.`;

export const isTooLarge = ({ size }: { size: number }) => size > MAX_FILE_SIZE_MB * MB;

/** Most pages of a document that the service reads. Longer ones are no letters and no job descriptions. */
export const MOST_PAGES = 20;

/** Whether a chosen file can still be read. It may have been changed or deleted since, or have lain on a stick that is gone. */
export const isStillThere = (file: Blob): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    );

/** Documents that the service can read: the endings of their names, by the types under which browsers know them. */
export const READABLE_TYPES = {
  'application/pdf': '.pdf',
  'application/vnd.openxmlformats-officedocument.wordprocessingml.document': '.docx',
  'text/plain': '.txt',
} as const;

export type ReadableEnding = (typeof READABLE_TYPES)[keyof typeof READABLE_TYPES];

const endings = Object.values(READABLE_TYPES);

/** The readable types as people name them: "PDF, DOCX or TXT". */
export const READABLE_NAMES = new Intl.ListFormat('en-GB', { type: 'disjunction' }).format(
  endings.map((ending) => ending.slice(1).toUpperCase()),
);
/** Note beside a place for such a file. */
export const READABLE_NOTE = `${READABLE_NAMES} files only (max. ${MAX_FILE_SIZE_MB} MB)`;

/** Endings for file pickers. Pictures are offered too: a service that can't read them tells what to choose instead. */
export const OFFERED_FILES = [...endings, '.png', '.jpg', '.jpeg'].join();

/** Shortens a long file name in the middle; the extension stays. */
export function truncateFileName(fileName: string, startChars: number, endChars: number): string {
  if (fileName.length <= startChars + endChars) return fileName;
  const point = fileName.lastIndexOf('.');
  const [base, extension] = point > 0 ? [fileName.slice(0, point), fileName.slice(point)] : [fileName, ''];
  return `${base.slice(0, startChars)}...${base.slice(base.length - endChars)}${extension}`;
}
