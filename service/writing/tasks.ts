import type { Models } from '../models/model-server.ts';
// What threads ask for is done by the process that answers, which must know it.
import '../models/request-text.ts';
import { type Beside, beside, Threads } from '../server/beside.ts';
import { Refusal } from '../server/refusal.ts';

// The door to all that reads or writes people's texts. It runs beside the process that answers, within bounds of time and
// memory, so that no text keeps others waiting, whatever stands in it. Nothing else of this folder may be called from
// outside; `tests/imports.test.ts` checks that.

/** Threads for texts. A model may take long to answer, for which none of them waits. */
const textThreads = new Threads({ most: 3, seconds: 20, megabytes: 500, waitMs: 2 * 3_600_000 });

const isModels = (given: unknown): given is Models => Object(given) === given && 'settings' in Object(given);

/** Of whatever a task is called with, a thread gets what can be sent: of a request's context, the models. */
function toSend(given: unknown): unknown {
  if (!isModels(given)) return given;
  const { settings, deadline } = given;
  const { speechModel, languageModel } = settings;
  return { settings: { speechModel, languageModel }, deadline } satisfies Models;
}

function tasksOf<Module extends object>(file: string): Beside<Module> {
  const tasks = beside<Module>(new URL(file, import.meta.url), textThreads);
  return new Proxy(tasks, {
    get: (_, name) => {
      const task = tasks[name as keyof Module] as (...given: unknown[]) => Promise<unknown>;
      return (...given: unknown[]) => task(...given.map(toSend));
    },
  });
}

/** Has a task give something else for a text that takes it too long: a meeting is completed all the same. */
const or =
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

const notes = tasksOf<typeof import('./notes/write-note.ts')>('./notes/write-note.ts');
const styles = tasksOf<typeof import('./notes/restyle.ts')>('./notes/restyle.ts');
const documents = tasksOf<typeof import('./documents/fill-template.ts')>('./documents/fill-template.ts');
const attached = tasksOf<typeof import('./documents/tell-document.ts')>('./documents/tell-document.ts');
const types = tasksOf<typeof import('./meeting-types/find-type.ts')>('./meeting-types/find-type.ts');
const names = tasksOf<typeof import('./name-meeting.ts')>('./name-meeting.ts');
const speakers = tasksOf<typeof import('./know-speakers.ts')>('./know-speakers.ts');
const promises = tasksOf<typeof import('./reading/find-promises.ts')>('./reading/find-promises.ts');
const summaries = tasksOf<typeof import('./chat/summarise.ts')>('./chat/summarise.ts');
const values = tasksOf<typeof import('./values/propose-values.ts')>('./values/propose-values.ts');

export const typedNote = or(notes.typedNote, ({ manualNote }) => manualNote ?? '');
export const writeNote = or(notes.writeNote, (_, note) => typedNote(note));
export const restyle = or(styles.restyle, (_, html) => html);
export const fillTemplate = or(documents.fillTemplate, (_, template) => template);
export const tellDocument = or(attached.tellDocument, () => '');
export const findTypeOf = or(types.findTypeOf, () => undefined);
export const nameMeeting = or(names.nameMeeting, () => undefined);
export const knowSpeakers = or(speakers.knowSpeakers, () => []);
export const findPromises = or(promises.findPromises, () => []);
export const writeSummary = or(summaries.writeSummary, () => '');
export const proposeValues = or(values.proposeValues, () => ({ values: {}, isFinal: false }));
export const findSureValues = or(values.findSureValues, () => ({}));

// Whoever asks for one of these waits for it, and reads why there is none.
export const { answerQuestion } =
  tasksOf<typeof import('./chat/answer-question.ts')>('./chat/answer-question.ts');
export const { suggestQuestions } = tasksOf<typeof import('./chat/suggest-questions.ts')>(
  './chat/suggest-questions.ts',
);
export const { rewrite } = tasksOf<typeof import('./notes/rewrite.ts')>('./notes/rewrite.ts');
export const { writeScript } = tasksOf<typeof import('./meeting-types/write-script.ts')>(
  './meeting-types/write-script.ts',
);
export const { typeFromJob } = tasksOf<typeof import('./meeting-types/type-from-job.ts')>(
  './meeting-types/type-from-job.ts',
);
export const { typeFromLibrary } = tasksOf<typeof import('./meeting-types/type-from-library.ts')>(
  './meeting-types/type-from-library.ts',
);
export const { writeTemplate } = tasksOf<typeof import('./documents/write-template.ts')>(
  './documents/write-template.ts',
);
export const { templateFromDocument } = tasksOf<typeof import('./documents/template-from-document.ts')>(
  './documents/template-from-document.ts',
);
