import { readdirSync, readFileSync } from 'node:fs';
import { splitSentences } from '../../texts/html.ts';

// Talks of kinds that nobody has taught, such as exit talks and rounds among colleagues:
//
//     = exit talk, ward clerk; team Helen Marsh
//     # Reasons :: Why do they leave?
//     Helen Marsh: And was there one thing that made up your mind?
//     Joanna: Hm. *My manager told me to smile.
//
// `=` begins a talk, with the names of the team's members in it. `#` is a note with its prompt. "*" stands before each sentence
// that a note should have.

export interface OtherTalk {
  title: string;
  team: string[];
  notes: { name: string; prompt: string }[];
  lines: { speaker: string; text: string }[];
  /** Sentences that the notes should have. */
  facts: string[];
}

/** Speaker and words of a line. Not every transcript has speakers. */
const LINE = /^(?:([^:.,!?]{1,40}): )?(.*)$/;

function parseOtherTalk(text: string): OtherTalk {
  const [head = '', ...rows] = text.split('\n');
  const [title = '', team = ''] = head.split('; team ');
  const isNote = (row: string) => row.startsWith('# ');
  const lines = rows
    .filter((row) => row.trim() && !isNote(row))
    .map((row) => {
      const [, speaker = '', said = ''] = LINE.exec(row.trim())!;
      return { speaker, text: said };
    });
  return {
    title,
    team: team.split(', '),
    notes: rows.filter(isNote).map((row) => {
      const [name = '', prompt = ''] = row.slice(2).split('::');
      return { name: name.trim(), prompt: prompt.trim() };
    }),
    lines: lines.map((line) => ({ ...line, text: line.text.replaceAll('*', '') })),
    facts: lines.flatMap((line) =>
      line.text
        .split('*')
        .slice(1)
        .flatMap((marked) => splitSentences(marked)[0] ?? []),
    ),
  };
}

/** Line above a transcript that was copied from a meeting: its title and time, as in "Interview: March 5, 2026 at 3:07 PM". */
const COPIED_TITLE = /^.+, \d{4} at \d{1,2}:\d\d.*\n/m;

/** Talks in a file, or the one of which it is a plain transcript. */
export function readOtherFile(file: URL): OtherTalk[] {
  const text = readFileSync(file, 'utf8').replace(COPIED_TITLE, '');
  const talks = text.split(/^= /m).slice(1);
  return (talks.length > 0 ? talks : [`\n${text}`]).map(parseOtherTalk);
}

/** Talks in a folder's files. */
export const readOtherTalks = (folder: URL): OtherTalk[] =>
  readdirSync(folder)
    .toSorted()
    .flatMap((file) => readOtherFile(new URL(file, folder)));
