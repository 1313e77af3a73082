import { format } from 'date-fns/format';
import { askForHtml, FAITHFUL } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { gapOfUnsure, shareable } from '../reading/kept-parts.ts';
import { notesText, transcriptText } from '../reading/passages.ts';
import { besideTalk, unlessTooLong } from '../talk-threads.ts';
import { withoutConfidences } from '../unwritten/unwritten.ts';
import type { DocumentFacts } from './fill-from-words.ts';

const { fillFromWords } = besideTalk<typeof import('./fill-from-words.ts')>(
  new URL('./fill-from-words.ts', import.meta.url),
);

const TASK = `You write a document after a recruiter's meeting, from <template>. Write what each text in square brackets
asks for in its place, without the brackets. Keep everything else word for word, with its headings and lists. Where the
material doesn't hold what is asked for, leave the brackets as they are. The notes are the recruiter's own: take facts from
them, no opinions, and nothing that concerns others than the reader. ${FAITHFUL} Answer with the whole document as HTML.`;

/** Writes a document from its template (HTML). Only square brackets are filled; all else stays. */
export async function fillTemplate(models: Models, template: string, known: DocumentFacts): Promise<string> {
  const own = shareable(known);
  const facts = { ...own, speechData: own.speechData && withoutConfidences(own.speechData) };
  if (!/\[[^[\]]+\]/.test(template)) return template;
  const gap = gapOfUnsure(facts.unsure);
  if (!models.settings.languageModel)
    return gap + (await unlessTooLong(fillFromWords(template, facts), template));
  const lines = [
    `Recruiter: ${facts.hostName}`,
    facts.contactName && `Met with: ${facts.contactName}`,
    `Date of the meeting: ${format(facts.startTime, 'd MMMM yyyy')}`,
  ];
  const material = {
    template,
    facts: lines.filter(Boolean).join('\n'),
    notes: notesText(facts),
    transcript: transcriptText(facts),
  };
  return gap + (await askForHtml(models, TASK, material));
}
