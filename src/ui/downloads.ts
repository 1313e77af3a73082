/** Lifetime of an object URL, long enough for any browser to start the download. */
const OBJECT_ADDRESS_MS = 60_000;

/** Opens the address in a new window, or with a name saves the file under it. */
export function downloadFile(address: string, name?: string): void {
  const link = document.createElement('a');
  link.href = address;
  link.target = '_blank';
  link.rel = 'noreferrer';
  // Names that the service has made up begin with an invisible mark, for which files would get a "_".
  if (name) link.download = name.replaceAll('\u200b', '');
  link.click();
}

export function downloadBlob(content: Blob, name?: string): void {
  const address = URL.createObjectURL(content);
  downloadFile(address, name);
  setTimeout(() => URL.revokeObjectURL(address), OBJECT_ADDRESS_MS);
}
