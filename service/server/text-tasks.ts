import { type Beside, beside, Threads } from './beside.ts';
import { Refusal } from './refusal.ts';

/** Threads for people's texts. A model may take long to answer, for which none of them waits. */
const textThreads = new Threads({ most: 3, seconds: 20, megabytes: 500, waitMs: 2 * 3_600_000 });

interface Given {
  settings: Record<string, unknown>;
  deadline?: number;
  isAwaited?: boolean;
}

/** Of whatever a task is called with, a thread gets what can be sent: of a request's context, the models and their deadline. */
function toSend(given: unknown): unknown {
  if (Object(given) !== given || !('settings' in Object(given))) return given;
  const { settings, deadline, isAwaited } = given as Given;
  const { speechModel, languageModel } = settings;
  return { settings: { speechModel, languageModel }, deadline, isAwaited };
}

/** Functions of a file that read or write people's texts. They run beside the process that answers, as `beside` tells. */
export function tasksOf<Module extends object>(file: URL): Beside<Module> {
  const tasks = beside<Module>(file, textThreads);
  return new Proxy(tasks, {
    get: (_, name) => {
      const task = tasks[name as keyof Module] as (...given: unknown[]) => Promise<unknown>;
      return (...given: unknown[]) => task(...given.map(toSend));
    },
  });
}

/** Has a task give something else for a text that takes it too long: a meeting is completed all the same. */
export const unlessTooLong =
  <Given extends unknown[], Result>(
    task: (...given: Given) => Promise<Result>,
    otherwise: (...given: Given) => NoInfer<Result> | Promise<NoInfer<Result>>,
  ) =>
  async (...given: Given): Promise<Result> => {
    try {
      return await task(...given);
    } catch (error) {
      if (error instanceof Refusal && error.code === 'takes_too_long') return otherwise(...given);
      throw error;
    }
  };
