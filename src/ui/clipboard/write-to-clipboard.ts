type Representations = { 'text/plain': string; 'text/html'?: string };

/** Copies with the document's own command, where the asynchronous clipboard is missing or refuses. */
function copyWithCommand(content: Representations): boolean {
  const fill = (event: ClipboardEvent) => {
    event.preventDefault();
    event.stopImmediatePropagation();
    for (const [type, text] of Object.entries(content)) event.clipboardData?.setData(type, text);
  };
  document.addEventListener('copy', fill, { capture: true });
  try {
    return document.execCommand('copy');
  } finally {
    document.removeEventListener('copy', fill, { capture: true });
  }
}

/** Copies the texts unchanged. Resolves to whether it worked, and never rejects. */
export async function writeToClipboard(content: Representations): Promise<boolean> {
  if (!navigator.clipboard && !document.execCommand) {
    console.warn('Clipboard not supported');
    return false;
  }
  try {
    const parts = Object.entries(content).map(([type, text]) => [type, new Blob([text], { type })]);
    await navigator.clipboard.write([new ClipboardItem(Object.fromEntries(parts))]);
    return true;
  } catch (error) {
    if (copyWithCommand(content)) return true;
    console.warn('Copy failed', error);
    return false;
  }
}
