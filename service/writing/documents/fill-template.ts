import { askModel, FAITHFUL } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { plainText } from '../../texts/html.ts';
import { shareable } from '../reading/kept-parts.ts';
import { notesText } from '../reading/passages.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { type DocumentFacts, fillFromWords } from './fill-from-words.ts';
import { fillGaps, listGaps, promptsIn, readGaps } from './gaps.ts';

const TASK = `The recruiter sends a document after this meeting. It is written from <template>, which has gaps in square brackets. Write
what belongs in each gap, so that it fits between the words around it. ${FAITHFUL} The notes are the recruiter's own: take facts
from them, no opinions, and nothing that concerns others than the reader. Write each text behind the number of its gap, in one line or
as a list below it, and a hyphen where the material doesn't hold what is asked for. These are the gaps, and last a place for remarks,
which the reader won't see:`;

async function byModel(models: Models, template: string, facts: DocumentFacts): Promise<string> {
  const material = { ...talkMaterial(facts), notes: notesText(facts), template: plainText(template) };
  const text = await askModel(models, `${TASK}\n${listGaps(promptsIn(template))}`, material);
  return fillGaps(template, readGaps(text, template));
}

/** First line of a template that asks people to change something, which no answer from a talk may replace. */
const FOR_PEOPLE = /^<p>\[[^[\]]* delete this line\]<\/p>/;

/** Writes a document from its template (HTML). Only square brackets are filled; all else stays. */
export async function fillTemplate(models: Models, whole: string, known: DocumentFacts): Promise<string> {
  const [forPeople = ''] = FOR_PEOPLE.exec(whole) ?? [];
  const template = whole.slice(forPeople.length);
  if (!/\[[^[\]]+\]/.test(template)) return whole;
  const facts = shareable(known);
  if (!models.settings.languageModel) return forPeople + fillFromWords(template, facts);
  return forPeople + (await byModel(models, template, facts));
}
