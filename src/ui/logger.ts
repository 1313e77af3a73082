export const Logger = {
  debug: (...values: unknown[]) => console.debug(...values),
  info: (...values: unknown[]) => console.info(...values),
  warn: (...values: unknown[]) => console.warn(...values),
  error: (...values: unknown[]) => console.error(...values),
};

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
