type Representations = { 'text/plain': string; 'text/html'?: string };

/** The document's own copy command, for pages where the asynchronous clipboard is missing or refuses. */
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

/** Copies without a change to the text, and tells whether it worked. Never rejects. */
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
