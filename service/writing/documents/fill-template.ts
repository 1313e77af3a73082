import { type AnswerForm, aRecord, aText, namesFor, orNothing } from '../../models/answer-form.ts';
import { askForParts, FAITHFUL } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { saysNo, textOf } from '../../models/take-answer.ts';
import { readableText } from '../../texts/html.ts';
import { correctTalk } from '../reading/correct-talk.ts';
import { shareable } from '../reading/kept-parts.ts';
import { notesText } from '../reading/passages.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { type DocumentFacts, fillFromWords } from './fill-from-words.ts';
import { fillGaps, promptsIn } from './gaps.ts';

const TASK = `The recruiter sends a document after this meeting. It is written from <template>, which has gaps in square brackets. Write
what belongs in each gap, so that it fits between the words around it, as text or as a list in Markdown. ${FAITHFUL} The notes are the
recruiter's own: take facts from them, no opinions, and nothing that was told in confidence or concerns others than the reader.`;

/** What belongs in a gap, and whether anything tells that. */
const IN_GAP = aRecord({ is_known: { type: 'boolean' }, text: orNothing(aText()) });

/** Text for a gap, if it is known. Servers that give no form may give it alone. */
function textFor(answer: unknown): string | undefined {
  if (Object(answer) !== answer || Array.isArray(answer)) return textOf(answer);
  const { is_known: isKnown, text } = answer as Record<string, unknown>;
  return saysNo(isKnown) ? undefined : textOf(text);
}

async function byModel(models: Models, template: string, facts: DocumentFacts): Promise<string> {
  const material = { ...talkMaterial(facts), notes: notesText(facts), template: readableText(template) };
  const prompts = promptsIn(template);
  const names = namesFor(prompts);
  const form: AnswerForm = Object.fromEntries(
    names.map((name, place) => [name, { ...IN_GAP, description: `[${prompts[place]}]` }]),
  );
  // Models that tell of their texts do it here, and not in what somebody is sent.
  form.remarks_on_these_texts = orNothing(aText('not for the reader'));
  const language = 'Write in the language of <template>, whichever people speak in the meeting.';
  const found = await askForParts(models, TASK, material, form, { language });
  const texts = names.flatMap((name, place): [string, string][] => {
    const text = textFor(found[name]);
    return text ? [[prompts[place]!, text]] : [];
  });
  return fillGaps(template, new Map(texts));
}

/** First line of a template that asks people to change something, which no answer from a talk may replace. */
const FOR_PEOPLE = /^<p>\[[^[\]]* delete this line\]<\/p>/;

/** Writes a document from its template (HTML). Only square brackets are filled; all else stays. */
export async function fillTemplate(models: Models, whole: string, known: DocumentFacts): Promise<string> {
  const [forPeople = ''] = FOR_PEOPLE.exec(whole) ?? [];
  const template = whole.slice(forPeople.length);
  if (!/\[[^[\]]+\]/.test(template)) return whole;
  const facts = shareable(known);
  if (!models.settings.languageModel) return forPeople + fillFromWords(template, correctTalk(facts));
  return forPeople + (await byModel(models, template, facts));
}
