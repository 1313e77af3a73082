import { Logger } from './logger.ts';

/** Waits for a step and only logs its failure, so that the next steps run anyway. */
export async function safeRun<T>(step: Promise<T>): Promise<T | undefined> {
  try {
    return await step;
  } catch (error) {
    Logger.error(error);
  }
}

/** Repeats a request, at most `limit` times, until its result satisfies the condition. Never fails. */
export async function retryIfAsync<T>({
  request,
  condition,
  limit,
}: {
  request: () => Promise<T>;
  condition: (result: T) => boolean;
  limit: number;
}): Promise<T | undefined> {
  for (let attempt = 1; attempt <= limit; attempt++) {
    try {
      const result = await request();
      if (condition(result)) return result;
    } catch (error) {
      Logger.error(error);
    }
  }
}

/** Calls an operation that may be absent; if it throws, only the console reports it. */
export function safeCall(operation: (() => void) | undefined, errorText: string): void {
  try {
    operation?.();
  } catch {
    console.error(errorText);
  }
}

const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 60_000;

/** Repeats an attempt with growing pauses until it succeeds or isn't wanted any more. */
export async function persist<Result>(
  attempt: () => Promise<Result>,
  isWanted: () => boolean,
): Promise<Result | undefined> {
  for (let pause = FIRST_PAUSE_MS; isWanted(); pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
    try {
      return await attempt();
    } catch (error) {
      Logger.error('Not ready yet:', error);
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
}
