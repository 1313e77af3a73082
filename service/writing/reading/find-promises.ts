import { aText, listOf } from '../../models/answer-form.ts';
import { askForParts, FAITHFUL, unlessRefused } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { saysNo, textOf } from '../../models/take-answer.ts';
import { splitSentences } from '../../texts/html.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import { notesOf, notesText, speechOf, type TeamTexts } from './passages.ts';
import { talkMaterial } from './talk-material.ts';

const MOST_PROMISES = 12;

/** Tasks that people take on for after a meeting. */
const DEEDS = [
  'send|call|ring|share|forward|get back|come back to|check|ask|arrange|schedule|set up|confirm|prepare',
  'introduce|book|e-?mail|mail|write|let you know|follow up|provide|update|look into|speak to|talk to',
  'invite|return|deliver|review|sign|submit|draft|pass|put you in touch|find out|be in touch',
  'keep you posted|report back|organi[sz]e|text|message|connect you|chase|reach out',
  'do (?:it|that|this|so)',
  'find you|get (?:you|it|them)|give \\S+ a (?:bell|call|ring|shout)|have (?:[^ .]+ ){1,6}for you|put (?:you|him|her|them) forward',
].join('|');
const WILL = `(?:['’]ll| will| shall|(?:['’]m| am|['’]re| are) (?:going to|gonna))(?: (?:also|then|just|definitely))?`;

/** Words with which people take on a task. */
const PROMISE = new RegExp(
  `\\b(?:(?:i|we)${WILL} (?:${DEEDS})|you${WILL} (?:have|get|receive|hear)(?! to\\b))\\b`,
  'i',
);

const INTENT = new RegExp(`\\b(?:i|we)${WILL}\\b`, 'i');

/** Whether somebody tells what they will do. Where people speak of the next steps, that is a promise. */
export const isIntent = (sentence: string): boolean => INTENT.test(sentence) && !sentence.endsWith('?');

/** Whether somebody takes on a task in a sentence. */
export const isPromise = (sentence: string): boolean => PROMISE.test(sentence) && !sentence.endsWith('?');

/**
 * Sentences of the talk, or else of the notes, in which somebody takes on a task. The team's own come first, since what a
 * guest sends is only to be waited for.
 */
function findSentences(meeting: TeamTexts): string[] {
  // Notes that quote the talk say nothing new.
  const written = notesOf(meeting).filter(({ text }) => !text.includes('“'));
  const lines = [...speechOf(meeting), ...written.map(({ text }) => ({ speaker: '', text }))];
  const isOfTeam = (speaker: string) => meeting.teamNames.includes(speaker);
  const isTeamKnown = lines.some(({ speaker }) => isOfTeam(speaker));
  const [own, awaited]: [string[], string[]] = [[], []];
  for (const { speaker, text } of lines) {
    // Whoever has a name and isn't of the team is a guest, and beside a member's name everybody else is.
    const isAwaited = !isOfTeam(speaker) && (isNamed(speaker) || (isTeamKnown && speaker !== ''));
    const source = isAwaited
      ? `To expect from ${isNamed(speaker) ? speaker : 'your guest'}: `
      : speaker && `${speaker}: `;
    for (const sentence of splitSentences(text).map((part) => part.trim()))
      if (isPromise(sentence)) (isAwaited ? awaited : own).push(source + sentence);
  }
  return [...new Set([...own, ...awaited])].slice(0, MOST_PROMISES);
}

const TASK = `Remind the recruiter of what was promised in this meeting: everything that somebody said they would do after it, such
as to send a document, to call, or to ask somebody. What the recruiter's side does comes first. Leave out what was only wished for,
and what was done in the meeting itself. ${FAITHFUL}`;
const FORM = {
  was_anything_promised: { type: 'boolean' as const },
  promises: listOf(aText(), 'a sentence for each that says who does it and, where that was said, by when'),
};

async function byModel(models: Models, meeting: TeamTexts): Promise<string[]> {
  const material = { ...talkMaterial(meeting), notes: notesText(meeting) };
  const { was_anything_promised: isAny, promises } = await askForParts(models, TASK, material, FORM);
  if (saysNo(isAny)) return [];
  return [promises]
    .flat()
    .flatMap((promise) => textOf(promise) ?? [])
    .slice(0, MOST_PROMISES);
}

/** Things that somebody promised in a meeting to do afterwards, each as one line of text. */
export async function findPromises(models: Models, meeting: TeamTexts): Promise<string[]> {
  if (!models.settings.languageModel) return findSentences(meeting);
  if (notesOf(meeting).length + speechOf(meeting).length === 0) return [];
  return unlessRefused(byModel(models, meeting), () => findSentences(meeting));
}
