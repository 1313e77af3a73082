import { askForLines, FAITHFUL } from './ask-model.ts';
import { asList, escapeHtml } from './html.ts';
import { ModelFailure, type Models } from './model-server.ts';
import { type AttachedDocument, documentsText, keptHere, sentencesIn } from './passages.ts';

const MOST_LINES = 8;

/** The first sentence under each heading, or of a document without headings the first of all; never all of them. */
function pickSentences(document: AttachedDocument): string[] {
  const all = sentencesIn(document);
  const leading = all.filter(({ heading }, index) => heading !== all[index - 1]?.heading);
  const picked = leading.length > 2 ? leading : all;
  return picked.slice(0, Math.min(MOST_LINES, Math.ceil((all.length * 2) / 3))).map(({ text }) => text);
}

const TASK = `You tell a recruiter in short what a document says that is attached to a meeting, such as a resume, a cover letter
or a job description: what matters most when they read it again after weeks. Write three to eight short lines, one fact or
subject in each, without a title. ${FAITHFUL}`;

async function findLines(models: Models, document: AttachedDocument): Promise<string[]> {
  if (!models.settings.languageModel) return pickSentences(document);
  try {
    const lines = await askForLines(models, TASK, { document: documentsText({ attached: [document] }) });
    return lines.length > 0 ? lines.slice(0, MOST_LINES) : pickSentences(document);
  } catch (error) {
    // A model that is away is asked again later.
    if (!(error instanceof ModelFailure) || error.isPassing) throw error;
    return pickSentences(document);
  }
}

/** Tells in a part of a note what a document says. That part stays in Noterra. */
export async function tellDocument(models: Models, document: AttachedDocument): Promise<string> {
  const lines = await findLines(models, document);
  return keptHere(`“${document.name}”`, asList(lines.map(escapeHtml)));
}
