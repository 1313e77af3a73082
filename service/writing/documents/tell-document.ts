import { BULLETS } from '../../../src/meeting-types/note-category.ts';
import { askForHtmlIfAny, FAITHFUL, unlessRefused } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { asList, escapeHtml } from '../../texts/html.ts';
import { styleWords } from '../notes/restyle.ts';
import { keptHere } from '../reading/kept-parts.ts';
import { type AttachedDocument, attachedText, sentencesIn } from '../reading/passages.ts';

const MOST_LINES = 8;

/** The first sentence under each heading, or of a document without headings the first of all; never the whole text. */
function quoteDocument(document: AttachedDocument): string {
  const all = sentencesIn(document);
  // What stands first without a heading is often the title, and tells little by itself.
  const leading = all.filter(
    ({ heading }, index) => heading !== all[index - 1]?.heading || (index === 1 && heading === ''),
  );
  const isDivided = new Set(all.map(({ heading }) => heading)).size > 2;
  const chosen = isDivided ? leading : all;
  const most = Math.min(MOST_LINES, Math.ceil((all.length * 2) / 3));
  return asList(chosen.slice(0, most).map(({ text }) => escapeHtml(text)));
}

const TASK = `Tell a recruiter in short what the document says that is attached to a meeting, such as a resume, a cover letter or a
job description. ${styleWords(BULLETS)} Write no more than ${MOST_LINES}, and no title above them. ${FAITHFUL}`;

/** Tells what a document says, as the part of a note that stays in Noterra. */
export async function tellDocument(models: Models, document: AttachedDocument): Promise<string> {
  const ask = () => askForHtmlIfAny(models, TASK, { document: attachedText({ attached: [document] }) });
  const html = models.settings.languageModel && (await unlessRefused(ask(), () => undefined));
  return keptHere(`“${document.name}”`, html || quoteDocument(document));
}
