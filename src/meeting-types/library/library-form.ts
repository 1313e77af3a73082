import { array, type InferType, object, string } from 'yup';
import '../../ui/form/unique-rule.ts';
import { newEntryId } from '../../ui/form/use-entries.ts';
import type { TrainingData } from '../content-library.ts';
import { templateFields, UNIQUE_TEMPLATES } from '../template-fields.ts';
import { MOST_QUESTIONS, MOST_TEMPLATES } from '../type-rules.ts';

export const librarySchema = object({
  questions: array(
    object({ id: string().required(), value: string().trim().required('Question is required') }),
  )
    .required()
    .max(MOST_QUESTIONS, `Maximum of ${MOST_QUESTIONS} questions allowed`),
  documentTemplates: array(object(templateFields))
    .required()
    .max(MOST_TEMPLATES, `Maximum of ${MOST_TEMPLATES} follow-up material templates allowed`)
    .unique(UNIQUE_TEMPLATES, ({ name }) => name),
});

export type LibraryValues = InferType<typeof librarySchema>;
export type LibraryTemplate = LibraryValues['documentTemplates'][number];

export const toLibraryValues = (library: TrainingData | null): LibraryValues => ({
  questions: (library?.questions ?? []).map((value) => ({ id: newEntryId(), value })),
  documentTemplates: (library?.documentTemplates ?? []).map(({ name, value }) => ({
    id: newEntryId(),
    name,
    value,
  })),
});
