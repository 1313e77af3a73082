import { beside, Threads } from '../server/beside.ts';
import { Refusal } from '../server/refusal.ts';

/** Threads that sort what was said. Each member has one at a time, which has learned it already. */
const talkThreads = new Threads({ most: 2, seconds: 20, megabytes: 500, waitMs: 60_000 });

/** Runs plain rules on a talk beside the process that answers everybody, as an hour of talk takes a while. */
export const besideTalk = <Module extends object>(file: URL) => beside<Module>(file, talkThreads);

/** What the rules give, or something else for a talk that takes them too long: a meeting is completed all the same. */
export async function unlessTooLong<Result>(work: Promise<Result>, otherwise: Result): Promise<Result> {
  try {
    return await work;
  } catch (error) {
    if (error instanceof Refusal) return otherwise;
    throw error;
  }
}
