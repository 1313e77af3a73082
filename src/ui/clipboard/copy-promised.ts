import { writeToClipboard } from './write-to-clipboard.ts';

/**
 * Copies a text that is still being fetched: some browsers allow copying only during the press itself. Resolves to
 * whether it worked, and rejects only if the text does.
 */
export async function copyPromised(text: Promise<string>): Promise<boolean> {
  try {
    const content = text.then((ready) => new Blob([ready], { type: 'text/plain' }));
    await navigator.clipboard.write([new ClipboardItem({ 'text/plain': content })]);
    return true;
  } catch {
    return writeToClipboard({ 'text/plain': await text });
  }
}
