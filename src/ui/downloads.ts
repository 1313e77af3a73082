/** As long as any browser may take to begin reading an address that was made for a file in memory. */
const OBJECT_ADDRESS_MS = 60_000;

/** Follows a link to the address in a new window; with a name, the browser saves the file under it. */
export function downloadFile(address: string, name?: string): void {
  const link = document.createElement('a');
  link.href = address;
  link.target = '_blank';
  link.rel = 'noreferrer';
  if (name) link.download = name;
  link.click();
}

export function downloadBlob(content: Blob, name?: string): void {
  const address = URL.createObjectURL(content);
  downloadFile(address, name);
  setTimeout(() => URL.revokeObjectURL(address), OBJECT_ADDRESS_MS);
}
