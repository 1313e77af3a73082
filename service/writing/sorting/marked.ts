import { readdirSync, readFileSync } from 'node:fs';
import { parseValues, type Values } from '../amounts/roles.ts';
import { SIDES, type Side, SUBJECTS } from './subjects.ts';

// Talks and categories from which the networks of this folder learn, and others that tell how well they do. The files
// say what each sentence is about and whether it is worth a note:
//
//     = candidate crane driver
//     # Work so far :: Jobs, machines, licences :: Career, Current job, Qualifications
//     # Money ::  :: Salary
//     q - Current job | So what are you driving at the moment?
//     3 1 Current job | I've been with Barlow Lifting for six years, on a sixty tonne mobile.
//     0 - Small talk | Oh nice, my cousin worked there.
//     /
//     > now 61000; notice a month
//
// `=` begins a talk, with its side. `#` is a category of its notes: title, prompt, and what it is about, where "Overview"
// stands for a summary. `/` ends a line of the transcript, and `@` tells who speaks from there on: `r` the recruiter, `g`
// the guest, and then `h`, `i` and so on. Each sentence has its worth (`q` a question, `0` nobody writes it down, `1` it
// may stand in a note, `2` it should, `3` nobody would leave it out), the numbers of the categories whose notes should
// hold it (`13` for the first and the third, `-` for none), and its subject. A note holds whatever is needed to understand
// it, too, such as questions. Answers are marked by what they tell together with their question. `>` tells the values that fields get from the talk (see `../amounts/roles.ts`).
//
// Some of the talks tell, too, what can't be torn apart: before its words, a sentence has `<` if nobody
// understands it without the one before, `>` if it says something else without the next, and `<>` for both. A `!` stands
// before what a candidate's profile mustn't tell a client: secrets, complaints, weaknesses, family and the like.

export const OVERVIEW = 'Overview';

/** Voice of the recruiter, and of their colleagues. */
export const TEAM = 'r';

interface MarkedCategory {
  name: string;
  prompt: string;
  /** Labels of its subjects, or `OVERVIEW`. */
  about: string[];
}

export interface MarkedSentence {
  /** Place of its line in the transcript. */
  line: number;
  /** Letter of who says it. */
  voice: string;
  text: string;
  isQuestion: boolean;
  worth: number;
  subject: number;
  /** Places of the categories whose notes should hold it. */
  categories: number[];
  /** Whether it says what was meant only with the sentence before, or the one after. */
  needs: { before: boolean; after: boolean };
  /** Whether no profile for a client may tell it. */
  isPrivate: boolean;
}

export interface MarkedTalk {
  side: Side;
  categories: MarkedCategory[];
  sentences: MarkedSentence[];
  values: Values;
  /** Whether somebody has marked which sentences need others, and what no profile may tell. */
  areTied: boolean;
  areJudged: boolean;
}

const SENTENCE = /^([q0-3]) (-|\d+) (.+?) \| (?:([<>!]+) )?(.+)$/;

function parseMarkedTalk(text: string): MarkedTalk {
  const [title = '', ...rows] = text.split('\n').filter((row) => row.trim());
  const side = SIDES.find((one) => title.startsWith(one));
  if (!side) throw new Error(`Not understood: ${title}`);
  const talk: MarkedTalk = {
    side,
    categories: [],
    sentences: [],
    values: {},
    areTied: false,
    areJudged: false,
  };
  let [line, voice] = [0, ''];
  for (const row of rows) {
    const [, worth = '', numbers = '', subject, marks = '', said = ''] = SENTENCE.exec(row) ?? [];
    if (row === '/') line++;
    else if (row.startsWith('@ ')) voice = row.slice(2);
    else if (row.startsWith('>')) talk.values = parseValues(row);
    else if (row.startsWith('# ')) {
      const [name = '', prompt = '', about = ''] = row
        .slice(2)
        .split('::')
        .map((part) => part.trim());
      talk.categories.push({ name, prompt, about: about.split(',').map((label) => label.trim()) });
    } else {
      const place = SUBJECTS.findIndex(({ label }) => label === subject);
      if (place < 0) throw new Error(`Not understood: ${row}`);
      talk.sentences.push({
        line,
        voice,
        text: said,
        isQuestion: worth === 'q',
        worth: Number(worth) || 0,
        subject: place,
        categories: numbers === '-' ? [] : [...numbers].map((number) => Number(number) - 1),
        needs: { before: marks.includes('<'), after: marks.includes('>') },
        isPrivate: marks.includes('!'),
      });
    }
  }
  talk.areTied = talk.sentences.some(({ needs }) => needs.before);
  talk.areJudged = talk.sentences.some(({ isPrivate }) => isPrivate);
  return talk;
}

/** Talks in a file. */
export const readMarkedFile = (file: URL): MarkedTalk[] =>
  readFileSync(file, 'utf8').split(/^= /m).slice(1).map(parseMarkedTalk);

/** Talks in a folder's files. */
export const readMarked = (folder: URL): MarkedTalk[] =>
  readdirSync(folder)
    .toSorted()
    .flatMap((file) => readMarkedFile(new URL(file, folder)));
