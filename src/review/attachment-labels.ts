const LABELS = new Map([
  ['application/pdf', 'PDF'],
  ['text/plain', 'TXT'],
  ['application/msword', 'DOC'],
  ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'DOCX'],
  ['application/vnd.ms-excel', 'XLS'],
  ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'XLSX'],
]);

/** A file type's label, derived from its MIME type. */
export function getDocumentExtension(filetype: string | undefined): string {
  return LABELS.get(filetype ?? '') ?? (filetype?.split('/').at(-1)?.toUpperCase() || 'FILE');
}

/** The file's name without its ending, since the label beside it tells the type. */
export const withoutExtension = (filename: string) => filename.replace(/\.[^./]+$/, '');
