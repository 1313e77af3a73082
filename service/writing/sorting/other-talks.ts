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

function readTalk(text: string): OtherTalk {
  const [head = '', ...rows] = text.trim().split('\n');
  const [title = '', team = ''] = head.split('; team ');
  const isNote = (row: string) => row.startsWith('# ');
  const lines = rows
    .filter((row) => !isNote(row))
    .map((row) => {
      const [speaker = '', ...said] = row.split(': ');
      return { speaker, text: said.join(': ') };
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

/** Talks in a folder's files. */
export const readOtherTalks = (folder: URL): OtherTalk[] =>
  readdirSync(folder)
    .toSorted()
    .flatMap((file) => readFileSync(new URL(file, folder), 'utf8').split(/^= /m).slice(1).map(readTalk));
