/** Numbers between 0 and 1 that are the same each time. */
export function makeRandom(seed = 1): () => number {
  let last = seed;
  return () => {
    last = (last * 16807) % 2147483647;
    return last / 2147483647;
  };
}
