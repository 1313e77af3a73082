import { readdirSync, readFileSync } from 'node:fs';
import { splitSentences } from '../../texts/html.ts';
import { parseValues, type Values } from '../amounts/roles.ts';
import { partSpoken, type Spoken } from '../reading/remarks.ts';

// Talks with the values that people would write down after them:
//
//     = candidate, night porter, Leeds, GB
//     R: So what are you on at the moment?
//     G: Twelve sixty an hour, and I'd want thirteen fifty.
//     And when can you start? Not before August.
//     > now 12.60 hourly; wanted 13.50 GBP hourly; start not before August
//
// `=` begins a talk: its side, whatever helps to find it, and the country of the guest's phone number. Each row is a line of
// the transcript, with `R:` for the recruiter and `G:` for the guest where all of it is theirs. `>` ends the talk with its
// values (see `../amounts/roles.ts`).

export interface ValueTalk {
  title: string;
  isClient: boolean;
  /** Country of the guest's phone number, as two letters. */
  country: string;
  lines: { by: string; text: string }[];
  values: Values;
}

function parseValueTalk(text: string): ValueTalk {
  const [title = '', ...rows] = text.split('\n').filter((row) => row.trim());
  const values: Values = Object.assign({}, ...rows.filter((row) => row.startsWith('>')).map(parseValues));
  const lines = rows
    .filter((row) => !row.startsWith('>'))
    .map((row) => {
      const [, by = '', said = ''] = /^(?:([RG]): )?(.*)$/.exec(row)!;
      return { by, text: said };
    });
  const country = title.split(', ').at(-1)!;
  return { title, isClient: title.startsWith('client'), country, lines, values };
}

/** Talks in a folder's files. */
export const readValueTalks = (folder: URL): ValueTalk[] =>
  readdirSync(folder)
    .toSorted()
    .flatMap((file) =>
      readFileSync(new URL(file, folder), 'utf8').split(/^= /m).slice(1).map(parseValueTalk),
    );

/** By what speakers are told apart: by nothing, by their voices alone, or by their names. */
export type Teller = 'nothing' | 'voices' | 'names';

const SPEAKERS: Record<Teller, Record<string, string>> = {
  nothing: {},
  voices: { R: 'Speaker 1', G: 'Speaker 2' },
  names: { R: 'Rita Recruiter', G: 'Gail Guest' },
};

/** Name of the recruiter in these talks. */
export const RECRUITER = SPEAKERS.names.R!;

/** Lines of a talk with their speakers, as far as these are told apart. */
export const speechOfTalk = ({ lines }: ValueTalk, teller: Teller) =>
  lines.map(({ by, text }) => ({ speaker: SPEAKERS[teller][by] ?? '', text }));

export const sentencesOfTalk = (talk: ValueTalk, teller: Teller): Spoken[] =>
  speechOfTalk(talk, teller).flatMap(({ speaker, text }, line) =>
    splitSentences(text)
      .flatMap(partSpoken)
      .map((sentence) => ({ line, speaker, isTeam: speaker === RECRUITER, text: sentence.trim() })),
  );
