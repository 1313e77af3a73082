import { splitSentences } from './html.ts';
import { speechOf, type TeamTexts } from './passages.ts';
import type { Subject } from './subjects.ts';

/** Sentence that somebody said, with the question that it answers. */
export interface Statement {
  place: number;
  /** Name of the speaker; empty where speakers are not told apart. */
  speaker: string;
  isTeam: boolean;
  text: string;
  question: string;
}

/** Limit for one sentence, in characters. Longer ones lack their punctuation, and are no quotes. */
const LONGEST_SENTENCE = 600;
/** Sentences of an answer that still belong to its question. */
const LONGEST_ANSWER = 4;

const ASKS = /\?$|\b(?:tell me|walk me|describe)\b/i;
const AGREES =
  /^(?:exactly|fine|good|great|no|okay|perfect|right|sure|thanks?|that (?:is|makes|sounds|will)|understood|yes)\b/i;

/** Statements of a talk. Where speakers are not told apart, a question is followed by its answer. */
export function statementsOf(meeting: TeamTexts): Statement[] {
  const statements: Statement[] = [];
  let question = '';
  let answers = 0;
  for (const { speaker, text: line } of speechOf(meeting)) {
    const isTeam = meeting.teamNames.includes(speaker);
    if (isTeam && answers > 0) question = '';
    const sentences = splitSentences(line);
    // Without names, a short line that holds a question is the asker's, so nothing in it is an answer.
    const isAsker = !speaker && sentences.length < 4 && sentences.some((text) => ASKS.test(text));
    for (const sentence of sentences) {
      const text = sentence.trim();
      if (!text || text.length > LONGEST_SENTENCE) continue;
      const isQuestion = ASKS.test(text) && (isTeam || !speaker);
      if (isQuestion) {
        question = text;
        answers = 0;
      } else if (!isTeam) answers++;
      const isAnswer = !isTeam && !isAsker && !isQuestion && answers <= LONGEST_ANSWER;
      statements.push({
        place: statements.length,
        speaker,
        isTeam,
        text,
        question: isAnswer ? question : '',
      });
    }
  }
  return statements;
}

/** Statements about a subject. A "yes" alone says nothing without its question. */
export const findStatements = (statements: Statement[], { asked, said, isMutual }: Subject): Statement[] =>
  statements.filter(({ isTeam, text, question }) => {
    if (isTeam && !isMutual) return false;
    if (said.test(text)) return isMutual || !text.endsWith('?');
    const saysNothing = text.endsWith('?') || (AGREES.test(text) && text.split(' ').length < 5);
    return !saysNothing && question !== '' && asked?.test(question) === true;
  });

export interface Quote {
  speaker: string;
  text: string;
}

/** Quotes from a talk. Sentences that somebody said one after the other are one quote. */
export function toQuotes(statements: Statement[]): Quote[] {
  const quotes: (Quote & { end: number })[] = [];
  for (const { place, speaker, text } of statements) {
    const last = quotes.at(-1);
    if (last && last.end === place - 1 && last.speaker === speaker) {
      last.text += ` ${text}`;
      last.end = place;
    } else quotes.push({ speaker, text, end: place });
  }
  return quotes;
}
