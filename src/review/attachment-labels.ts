const LABELS = new Map([
  ['application/pdf', 'PDF'],
  ['text/plain', 'TXT'],
  ['application/msword', 'DOC'],
  ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'DOCX'],
  ['application/vnd.ms-excel', 'XLS'],
  ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'XLSX'],
]);

/** A short name for a MIME type. */
export function getDocumentExtension(filetype: string | undefined): string {
  return LABELS.get(filetype ?? '') ?? (filetype?.split('/').at(-1)?.toUpperCase() || 'FILE');
}

/** The file's name without its ending, which the label beside it tells. */
export const withoutExtension = (filename: string) => filename.replace(/\.[^./]+$/, '');

const format = new Intl.DateTimeFormat('en-US', { month: 'short', day: '2-digit', year: 'numeric' });

/** "Mar 05, 2025" */
export const formatDate = (dateTime: string) => format.format(new Date(dateTime));
