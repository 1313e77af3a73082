// The scheduler of the service's background jobs; `main.ts` starts them.

/**
 * Does some work each second from now on. A failure, as on a full disk, ends neither this nor the service: the next second
 * tries again. Gives a function that ends it.
 */
export function everySecond(work: () => unknown): () => void {
  let told: string | undefined;
  const timer = setInterval(async () => {
    try {
      await work();
      told = undefined;
    } catch (error) {
      // The same each second would bury whatever else is told.
      if (String(error) !== told) console.error(error);
      told = String(error);
    }
  }, 1000);
  return () => clearInterval(timer);
}
