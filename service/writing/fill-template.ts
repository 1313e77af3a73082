import { format } from 'date-fns/format';
import { askForHtml, FAITHFUL } from './ask-model.ts';
import { escapeHtml, plainText } from './html.ts';
import type { Models } from './model-server.ts';
import {
  findSentences,
  type MeetingTexts,
  notesOf,
  notesText,
  speechOf,
  transcriptText,
} from './passages.ts';

/** Facts that a document can tell. */
interface DocumentFacts extends MeetingTexts {
  hostName: string;
  startTime: string;
  /** Name of the linked record; a company may follow it in brackets. */
  contactName?: string;
}

const MOST_SENTENCES = 3;

/** Short answers to prompts that ask for nothing else. */
const FACTS: [RegExp, (facts: DocumentFacts) => string | undefined][] = [
  [/^(?:my|your|recruiter) name$/, ({ hostName }) => hostName],
  [/^(?:name company|company(?: name)?)$/, ({ contactName }) => contactName?.match(/\((.+)\)$/)?.[1]],
  [/^(?:candidate |client |contact )?first name$/, ({ contactName }) => contactName?.split(' ')[0]],
  [
    /^(?:candidate |client |contact )?(?:full )?name(?: candidate| client| contact)?$/,
    ({ contactName }) => contactName?.replace(/ \(.*/, ''),
  ],
  [/^(?:meeting |call )?date(?: meeting| call)?$/, ({ startTime }) => format(startTime, 'd MMMM yyyy')],
];

/** The notes tell it in short; where they say nothing, the transcript is quoted. */
function findText(facts: DocumentFacts, wanted: string): string | undefined {
  const notes = notesOf(facts);
  const underTitles = notes.map(({ category, text }) => ({ text: category, sentence: text }));
  const speech = speechOf(facts).map(({ text }) => ({ text, sentence: `“${text}”` }));
  const places = [underTitles, notes.map(({ text }) => ({ text, sentence: text })), speech];
  const found = places.map((sentences) => findSentences(sentences, wanted)).find(({ length }) => length > 0);
  return found
    ?.slice(0, MOST_SENTENCES)
    .map(({ sentence }) => (/[.!?:”]$/.test(sentence) ? sentence : `${sentence}.`))
    .join(' ');
}

function answer(facts: DocumentFacts, prompt: string): string | undefined {
  const asked = prompt
    .toLowerCase()
    .replace(/\b(?:an?|the|of|their)\b|['’]s\b|[^\p{L}]+/gu, ' ')
    .replace(/ +/g, ' ')
    .trim();
  const fact = FACTS.find(([pattern]) => pattern.test(asked))?.[1];
  return fact ? fact(facts) : findText(facts, prompt);
}

/** Whether as many tags of each name are opened as closed, so that a piece of HTML can give way to words. */
function isWellFormed(html: string): boolean {
  const open = new Map<string, number>();
  for (const [, closing, name = ''] of html.matchAll(/<(\/?)(?!(?:br|hr|img)\b)(\w+)/g)) {
    open.set(name, (open.get(name) ?? 0) + (closing ? -1 : 1));
  }
  return [...open.values()].every((count) => count === 0);
}

/** Template with its brackets answered. One without an answer stays, for people to see. */
const fillFromWords = (template: string, facts: DocumentFacts) =>
  // Brackets within a tag belong to an address or the like, not to the text.
  template.replace(/<[^<>]*>|\[((?:<[^<>]*>|[^[\]<])*)\]/g, (place, prompt?: string) => {
    if (!prompt || !isWellFormed(prompt)) return place;
    const text = answer(facts, plainText(prompt));
    return text === undefined ? place : escapeHtml(text);
  });

const TASK = `You write a document after a recruiter's meeting, from <template>. Write what each text in square brackets
asks for in its place, without the brackets. Keep everything else word for word, with its headings and lists. Where the
material doesn't hold what is asked for, leave the brackets as they are. ${FAITHFUL} Answer with the whole document as HTML.`;

/** Writes a document from its template (HTML). Only square brackets are filled; all else stays. */
export async function fillTemplate(models: Models, template: string, facts: DocumentFacts): Promise<string> {
  if (!models.settings.languageModel || !/\[[^[\]]+\]/.test(template)) return fillFromWords(template, facts);
  const known = [
    `Recruiter: ${facts.hostName}`,
    facts.contactName && `Met with: ${facts.contactName}`,
    `Date of the meeting: ${format(facts.startTime, 'd MMMM yyyy')}`,
  ];
  const material = {
    template,
    facts: known.filter(Boolean).join('\n'),
    notes: notesText(facts),
    transcript: transcriptText(facts),
  };
  return askForHtml(models, TASK, material);
}
