/** Edits that a field has not handed over yet, since it waits for a pause in the typing. */
const pending = new Set<() => void>();

/** Keeps an edit to be handed over, until the returned function is called. */
export function addPendingEdit(handOver: () => void): () => void {
  pending.add(handOver);
  return () => pending.delete(handOver);
}

export function handOverPendingEdits(): void {
  for (const handOver of pending) handOver();
}
