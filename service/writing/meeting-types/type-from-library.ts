import type { TrainingData } from '../../../src/meeting-types/content-library.ts';
import { LONGEST_NOTE_PROMPT, PARAGRAPH } from '../../../src/meeting-types/note-category.ts';
import { LONGEST_PAGE } from '../../../src/meeting-types/type-rules.ts';
import { asLists, noteCategory, type TypeParts } from './type-parts.ts';

const QUESTIONS_PER_PAGE = 6;
const INTRO = '<p>What was answered to each of these questions?</p>';

/** Type that asks the content library's questions, notes the answers and writes its documents. */
export async function typeFromLibrary({
  questions,
  documentTemplates,
}: Pick<TrainingData, 'questions' | 'documentTemplates'>): Promise<TypeParts> {
  const answers = asLists(questions, LONGEST_NOTE_PROMPT - INTRO.length).map((list, index) =>
    noteCategory(index === 0 ? 'Interview Questions' : `Interview Questions ${index + 1}`, INTRO + list),
  );
  return {
    script: { pages: asLists(questions, LONGEST_PAGE, QUESTIONS_PER_PAGE) },
    noteTemplate: {
      categories: [noteCategory('Summary', '<p>Summarize the conversation.</p>', PARAGRAPH), ...answers],
      email: false,
    },
    documentTemplates: documentTemplates.map((template) => ({ ...template, upload: false, email: false })),
  };
}
