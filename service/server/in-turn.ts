// A lock (mutex) for each subject.

/** Work that must not run at the same time, by what it is about. */
const turns = new Map<string, Promise<void>>();

/** Runs a task after all earlier ones with the same subject. */
export function inTurn<Result>(subject: string, task: () => Promise<Result> | Result): Promise<Result> {
  const done = (turns.get(subject) ?? Promise.resolve()).then(task);
  const settled = done
    .then(
      () => {},
      () => {},
    )
    .then(() => {
      if (turns.get(subject) === settled) turns.delete(subject);
    });
  turns.set(subject, settled);
  return done;
}
