import { isDiskFull } from '../server/disk-full.ts';
import { ModelFailure, type Models } from './model-server.ts';

/**
 * Number of a meeting's texts that are written at once. A model writes one after the other, so that a question in the chat
 * comes in between.
 */
export const textsAtOnce = ({ settings }: Models): number => (settings.languageModel ? 1 : 3);

/** Whether whatever else is tried now would fail, too. */
const concernsAll = (error: unknown): boolean =>
  isDiskFull(error) || (error instanceof ModelFailure && error.isOfServer);

/**
 * Does the same with each of several things. One that fails keeps no other from being done, unless nothing can be done now;
 * its failure is told in the end.
 */
export async function eachForItself<Item>(
  items: readonly Item[],
  work: (item: Item) => unknown,
  atOnce = 1,
): Promise<void> {
  const failures: unknown[] = [];
  const rest = items.values();
  const workOn = async () => {
    for (const item of rest) {
      if (failures.some(concernsAll)) return;
      try {
        await work(item);
      } catch (error) {
        failures.push(error);
      }
    }
  };
  await Promise.all(Array.from({ length: atOnce }, workOn));
  if (failures.length > 0) throw failures.find(concernsAll) ?? failures[0];
}
