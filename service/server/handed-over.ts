import { transferableAbortSignal } from 'node:util';
import type { Transferable } from 'node:worker_threads';

/**
 * What one thread hands over to another with what it sends. Files are lost to the sender: to copy a long recording would keep
 * everybody waiting. A signal then also ends work in the other thread.
 */
export function handedOver(sent: unknown): Transferable[] {
  if (typeof sent !== 'object' || sent === null) return [];
  if (sent instanceof AbortSignal) return [transferableAbortSignal(sent) as unknown as Transferable];
  if (!(sent instanceof Uint8Array)) return Object.values(sent).flatMap(handedOver);
  const { buffer, byteLength } = sent;
  // Small ones share their memory with others.
  return buffer instanceof ArrayBuffer && buffer.byteLength === byteLength ? [buffer] : [];
}
