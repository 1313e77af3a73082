import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { findKind, isKindAlone, namesOf } from '../reading/find-kind.ts';
import { readLeftOut } from '../reading/leave-out.ts';
import { mendWords } from '../reading/mend-words.ts';
import { findMissing, isPurposeMissing, nameMissing } from '../reading/missing-words.ts';
import { namedJob, ofCandidate } from '../reading/named-job.ts';
import { readReader, readRequest } from '../reading/read-request.ts';
import { readWishes } from '../reading/read-wishes.ts';
import { isName, isUsual } from '../reading/topics.ts';
import { besideTalk } from '../talk-threads.ts';
import { arrange, FACT } from './arrange-template.ts';
import { DOCUMENTS, type Kind, LETTERS, RECAP, says } from './documents-by-kind.ts';
import { findOwnLines } from './own-lines.ts';

const thread = besideTalk<typeof import('./write-template.ts')>(new URL(import.meta.url));

const LETTER =
  /\b(?:ask\w*|confirm\w*|(?:e-?)?mails?|inform\w*|invit\w*|let .* know|letters?|messages?|notes? to (?!file)|remind\w*|reply|request\w*|send to|sms|tell|thank\w*|text(?: message)?s?|whatsapp|write to)\b/i;

/** Beginning of what a template can ask for, too: "who they will meet". */
const CLAUSE = /^(?:did|do|does|how|is|what|when|where|which|who|why|would) /i;

/** Whether words can be what a document is to tell. */
const isTopic = (name: string, isKnown: boolean) =>
  isKnown ? isName(name) && isUsual(name) : isName(name) || FACT.test(name) || CLAUSE.test(name);

/** Letter of which only its writer knows what it says, and one that says nothing but what its prompt has ready. */
const OWN_WORDS: Kind = { words: /(?!)/, before: says('[Your own words]'), after: [] };
const NOTHING: Kind = { words: /(?!)/, before: [], after: [] };

/** What is made of a prompt. Whatever it has understood shows in this. */
interface Draft {
  html: string;
  /** Words by which the prompt names the kind of document. */
  names: string[];
  /** Whether it tells what is in it. */
  isTold: boolean;
  /** What it leaves out, and is known. */
  excluded: string[];
}

/** Puts a template together from its usual parts. Undefined where the prompt names no kind of document. */
function draftTemplate(prompt: string, isPlain = false): Draft | undefined {
  const { wanted, excluded } = readRequest(prompt);
  // "Tell her that I sent it to the client" is for her.
  const [start = ''] = wanted.split(/ (?:saying|that) /);
  const reader = readReader(start);
  // "Notes after a call, with capital letters" are no letter.
  const [thing = ''] = wanted.split(/[,;:.!?()\n]| (?:about|after|for|in|of|on|to|with) /);
  const isLetter =
    LETTER.test(thing) || (LETTER.test(wanted) && !DOCUMENTS.some(({ words }) => words.test(thing)));
  const own = isLetter ? findOwnLines(wanted, reader) : { lines: [], rest: wanted, ofReader: '' };
  const job = namedJob(own.rest);
  const rest = ofCandidate(own.rest, job);
  const letters = LETTERS.filter((one) => !one.reader || one.reader === reader);
  const kinds = isLetter ? letters : [...DOCUMENTS, ...letters];
  const { topics } = readWishes(rest, isTopic);
  // "Email with interview tips" invites nobody, "email with an invitation" does.
  const purpose = topics
    .filter(({ name }) => !kinds.some((kind) => isKindAlone(kind, name)))
    .reduce((text, { name }) => text.replace(name, ''), rest);
  const named = findKind(kinds, purpose) ?? findKind(kinds, own.ofReader);
  const lines = own.ofReader && !named ? [...own.lines, `[Say that ${own.ofReader}]`] : own.lines;
  const usual = lines.length > 0 ? NOTHING : RECAP;
  const kind = isPlain && isLetter ? OWN_WORDS : (named ?? (isLetter ? usual : undefined));
  if (!kind) return undefined;

  const { unknown } = readLeftOut(excluded);
  const html = arrange({
    kind,
    isLetter: !DOCUMENTS.includes(kind),
    reader,
    topics: topics.filter(({ name }) => !isKindAlone(kind, name)),
    lines,
    job: job?.job,
    excluded,
  });
  return {
    html,
    names: namesOf(named, wanted),
    isTold: topics.length + lines.length > 0,
    excluded: excluded.filter((name) => !unknown.includes(name)),
  };
}

/** Template for a prompt, with a first line for what isn't in it. Undefined where the prompt names no kind of document. */
export function composeTemplate(typed: string): string | undefined {
  const prompt = mendWords(typed);
  const draft = draftTemplate(prompt);
  if (!draft) return undefined;
  const missing = findMissing(prompt, draftTemplate);
  // An "offer withdrawal" is no offer.
  const isOther = missing.some(
    (phrase) => !phrase.includes(' ') && prompt.includes(`${draft.names[0]} ${phrase}`),
  );
  const isKnown = !isOther && (draft.isTold || !isPurposeMissing(prompt, missing, draft.names));
  return nameMissing(missing) + (isKnown ? draft : draftTemplate(prompt, true)!).html;
}

/** Words that tell a model what a template is. */
export const TEMPLATE_WORDS = `A template holds the words that are the same after every meeting. Whatever differs from one
meeting to the next stands in square brackets, as a short request for it, such as [First name] or [Next steps in two
sentences]. Write the template as HTML.`;

/** A follow-up template (HTML) for a prompt; undefined when it names no kind of document. */
export async function writeTemplate(models: Models, prompt: string): Promise<string | undefined> {
  if (!models.settings.languageModel) return thread.composeTemplate(prompt);
  const task = `Write the template of a document that a recruiter sends after a meeting. ${TEMPLATE_WORDS}`;
  return askForHtml(models, `${task} The recruiter tells you which document it is: ${prompt}`, {});
}
