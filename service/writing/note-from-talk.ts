import { PARAGRAPH } from '../../src/meeting-types/note-category.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { asList, escapeHtml, plainText } from './html.ts';
import { FROM_SAMPLE, isAbout, NOTHING_FOUND, type TeamTexts, topicsOf } from './passages.ts';
import { findStatements, type Quote, type Statement, statementsOf, toQuotes } from './quotes.ts';
import { SUBJECTS, type Subject } from './subjects.ts';

const MOST_QUOTES = 4;
const MOST_ENTRIES = 50;
/** Sentences on each subject in a summary. */
const IN_SHORT = 2;

const OVERVIEW = /\b(?:general|overview|summary)\b/i;

type Category = Pick<MeetingNote, 'name' | 'prompt' | 'detailLevel'>;

interface Found extends Quote {
  /** Subject, where a note has several. */
  label?: string;
}

/** Quotes on several subjects. A sentence stands under the first of them only. */
function findBySubject(statements: Statement[], subjects: Subject[], most: number): Found[] {
  const used = new Set<Statement>();
  return subjects.flatMap((subject) => {
    const found = findStatements(statements, subject).filter((statement) => !used.has(statement));
    for (const statement of found) used.add(statement);
    const label = subjects.length > 1 ? subject.label : undefined;
    return toQuotes(found.slice(0, most)).map((quote) => ({ ...quote, label }));
  });
}

/** Quotes that share words with a category's title, or else with an entry of its prompt. */
function findByWords(statements: Statement[], title: string, prompt: string): Found[] {
  const guests = statements.filter(({ isTeam, text }) => !isTeam && !text.endsWith('?'));
  const topics = guests.map(({ text, question }) => topicsOf(`${question} ${text}`));
  const findAll = (lines: string[]) => {
    const wanted = lines.slice(0, MOST_ENTRIES).map(topicsOf);
    return toQuotes(guests.filter((_, index) => wanted.some((entry) => isAbout(topics[index]!, entry))));
  };
  const byTitle = findAll([title]);
  const entries = prompt.split('\n').filter((line) => line.startsWith('•'));
  return byTitle.length > 0 ? byTitle : findAll(entries.length > 0 ? entries : [prompt]);
}

function findQuotes(statements: Statement[], { name, prompt }: Category): Found[] {
  if (OVERVIEW.test(name)) return findBySubject(statements, SUBJECTS, IN_SHORT);
  const task = plainText(prompt);
  const named = SUBJECTS.filter((subject) => subject.named.test(name));
  const subjects = named.length > 0 ? named : SUBJECTS.filter(({ asked }) => asked?.test(task));
  const found = findBySubject(statements, subjects, Number.POSITIVE_INFINITY);
  return (found.length > 0 ? found : findByWords(statements, name, task)).slice(0, MOST_QUOTES);
}

/**
 * Note made of what was said on a category's subject, marked as quotes. Says so where nothing was found; empty without a
 * transcript.
 */
export function noteFromTalk(note: Category, meeting: TeamTexts): string {
  const statements = statementsOf(meeting);
  if (statements.length === 0) return '';
  const quotes = findQuotes(statements, note);
  if (quotes.length === 0) return NOTHING_FOUND;
  const speakers = new Set(quotes.map(({ speaker }) => speaker));
  const [only] = speakers.size === 1 && !meeting.isSample ? speakers : [];
  const lines = quotes.map(({ label, speaker, text }) => {
    const source = only === undefined ? speaker : '';
    const lead = label && source ? `${label} (${source})` : label || source;
    return escapeHtml(`${lead && `${lead}: `}“${text}”`);
  });
  const title = only ? `<p>In the words of ${escapeHtml(only)}:</p>` : '<p>From the transcript:</p>';
  const content =
    note.detailLevel === PARAGRAPH ? lines.map((line) => `<p>${line}</p>`).join('') : asList(lines);
  return (meeting.isSample ? FROM_SAMPLE : title) + content;
}
