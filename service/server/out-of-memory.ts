/** Whether something failed only because the computer had no memory for it at that moment. */
export const isOutOfMemory = (error: unknown): boolean =>
  error instanceof Error && /memory|allocat/i.test(error.message);
