import { writeToClipboard } from './write-to-clipboard.ts';

/**
 * Copies a text that is still on its way, for browsers that copy only at the press itself. Tells whether it worked;
 * fails only as the text does.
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
