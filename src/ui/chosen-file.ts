export const MB = 1024 * 1024;
export const MAX_FILE_SIZE_MB = 25;
export const TOO_LARGE = `File exceeds ${MAX_FILE_SIZE_MB} MB limit.`;

export const isTooLarge = ({ size }: File) => size > MAX_FILE_SIZE_MB * MB;

/** File types that the service can read, for file pickers. */
export const READABLE_FILES = '.pdf,.docx,.txt,.png,.jpg,.jpeg';
/** Note beside a place for such a file. */
export const READABLE_NOTE = `PDF, DOCX or TXT files only (max. ${MAX_FILE_SIZE_MB} MB)`;

/** Shortens a long file name in the middle; the extension stays. */
export function truncateFileName(fileName: string, startChars: number, endChars: number): string {
  if (fileName.length <= startChars + endChars) return fileName;
  const point = fileName.lastIndexOf('.');
  const [base, extension] = point > 0 ? [fileName.slice(0, point), fileName.slice(point)] : [fileName, ''];
  return `${base.slice(0, startChars)}...${base.slice(base.length - endChars)}${extension}`;
}
