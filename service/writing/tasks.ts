// What threads ask for is done by the process that answers, which must know it.
import '../models/request-text.ts';
import { tasksOf, unlessTooLong } from '../server/text-tasks.ts';

// The door to all that writes texts, or reads them for that. It runs beside the process that answers, within bounds of time
// and memory, so that no text keeps others waiting, whatever stands in it. What answers may call nothing else of this folder
// but a few quick functions, which `tests/imports.test.ts` lists.

const notes = tasksOf<typeof import('./notes/write-note.ts')>(
  new URL('./notes/write-note.ts', import.meta.url),
);
const speakers = tasksOf<typeof import('./notes/attributions.ts')>(
  new URL('./notes/attributions.ts', import.meta.url),
);
const styles = tasksOf<typeof import('./notes/restyle.ts')>(new URL('./notes/restyle.ts', import.meta.url));
const documents = tasksOf<typeof import('./documents/fill-template.ts')>(
  new URL('./documents/fill-template.ts', import.meta.url),
);
const attached = tasksOf<typeof import('./documents/tell-document.ts')>(
  new URL('./documents/tell-document.ts', import.meta.url),
);
const types = tasksOf<typeof import('./meeting-types/find-type.ts')>(
  new URL('./meeting-types/find-type.ts', import.meta.url),
);
const names = tasksOf<typeof import('./name-meeting.ts')>(new URL('./name-meeting.ts', import.meta.url));
const voices = tasksOf<typeof import('./know-speakers.ts')>(new URL('./know-speakers.ts', import.meta.url));
const promises = tasksOf<typeof import('./reading/find-promises.ts')>(
  new URL('./reading/find-promises.ts', import.meta.url),
);
const summaries = tasksOf<typeof import('./chat/summarise.ts')>(
  new URL('./chat/summarise.ts', import.meta.url),
);
const values = tasksOf<typeof import('./values/propose-values.ts')>(
  new URL('./values/propose-values.ts', import.meta.url),
);

export const typedNote = unlessTooLong(notes.typedNote, ({ manualNote }) => manualNote ?? '');
export const writeNote = unlessTooLong(notes.writeNote, (_, note) => typedNote(note));
export const withSpeakers = unlessTooLong(speakers.withSpeakers, (html) => html);
export const restyle = unlessTooLong(styles.restyle, (_, html) => html);
export const fillTemplate = unlessTooLong(documents.fillTemplate, (_, template) => template);
export const tellDocument = unlessTooLong(attached.tellDocument, () => '');
export const findTypeOf = unlessTooLong(types.findTypeOf, () => undefined);
export const nameMeeting = unlessTooLong(names.nameMeeting, () => undefined);
export const knowSpeakers = unlessTooLong(voices.knowSpeakers, () => []);
export const findPromises = unlessTooLong(promises.findPromises, () => []);
export const writeSummary = unlessTooLong(summaries.writeSummary, () => '');
export const proposeValues = unlessTooLong(values.proposeValues, () => ({ values: {}, isFinal: false }));
export const findSureValues = unlessTooLong(values.findSureValues, () => ({}));

// Whoever asks for one of these waits for it, and reads why there is none.
export const { answerQuestion } = tasksOf<typeof import('./chat/answer-question.ts')>(
  new URL('./chat/answer-question.ts', import.meta.url),
);
export const { suggestQuestions } = tasksOf<typeof import('./chat/suggest-questions.ts')>(
  new URL('./chat/suggest-questions.ts', import.meta.url),
);
export const { rewrite } = tasksOf<typeof import('./notes/rewrite.ts')>(
  new URL('./notes/rewrite.ts', import.meta.url),
);
export const { writeScript } = tasksOf<typeof import('./meeting-types/write-script.ts')>(
  new URL('./meeting-types/write-script.ts', import.meta.url),
);
export const { typeFromJob } = tasksOf<typeof import('./meeting-types/type-from-job.ts')>(
  new URL('./meeting-types/type-from-job.ts', import.meta.url),
);
export const { typeFromLibrary } = tasksOf<typeof import('./meeting-types/type-from-library.ts')>(
  new URL('./meeting-types/type-from-library.ts', import.meta.url),
);
export const { writeTemplate } = tasksOf<typeof import('./documents/write-template.ts')>(
  new URL('./documents/write-template.ts', import.meta.url),
);
export const { templateFromDocument } = tasksOf<typeof import('./documents/template-from-document.ts')>(
  new URL('./documents/template-from-document.ts', import.meta.url),
);
