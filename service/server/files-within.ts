/**
 * Files in what one thread sends to another. They are handed over, so that the sender loses them: to copy a long recording
 * would keep everybody waiting.
 */
export function filesWithin(sent: unknown): ArrayBuffer[] {
  if (typeof sent !== 'object' || sent === null) return [];
  if (!(sent instanceof Uint8Array)) return Object.values(sent).flatMap(filesWithin);
  const { buffer, byteLength } = sent;
  // Small ones share their memory with others.
  return buffer instanceof ArrayBuffer && buffer.byteLength === byteLength ? [buffer] : [];
}
