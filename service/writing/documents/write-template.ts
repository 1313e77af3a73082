import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { escapeHtml } from '../../texts/html.ts';
import { findStranger, takeDeed, takeKind } from '../reading/find-kind.ts';
import { readLeftOut } from '../reading/leave-out.ts';
import { isForeign, mendWords } from '../reading/mend-words.ts';
import { findMissing, nameMissing } from '../reading/missing-words.ts';
import { takeJob } from '../reading/named-job.ts';
import { IS_CLAUSE, PEOPLE, Prompt } from '../reading/prompt.ts';
import { type Reader, readReader, readRequest } from '../reading/read-request.ts';
import { areTopicsAll, takeTopics } from '../reading/topics.ts';
import { besideTalk } from '../talk-threads.ts';
import { arrangeDocument, arrangeLetter } from './arrange-template.ts';
import { ANY_DOCUMENT, DOCUMENTS, LETTERS, RECAP } from './documents-by-kind.ts';
import { takeOwnLines } from './own-lines.ts';

const thread = besideTalk<typeof import('./write-template.ts')>(new URL(import.meta.url));

const LETTER =
  /\b(?:apologi\w+|ask\w*|confirm\w*|congratulat\w+|greetings?|(?:e-?)?mails?|inform(?:ing)?|inmail|invit\w*|cards?|let .* know|letters?|messages?|(?:progress|status) reports?|remind\w*|reply|sms|tell(?:ing)?|thank\w*|warn(?:ing)?|text messages?|text(?= (?:ask|remind|tell|to\b))|whatsapp)\b/i;

const TO_SOMEBODY = new RegExp(
  `\\b(?:offer|to|send(?:ing)?|write)(?: \\w+){0,2}? ${PEOPLE}\\b|\\b(?:note|report|summary|update) to (?:an?|my|our|the)\\b`,
  'i',
);
/** "Newsletter for our clients", but not "template for a client proposal". */
const FOR_SOMEBODY = new RegExp(
  `\\bfor(?: \\w+){0,2}? ${PEOPLE}(?=$|[,;:.!?]| (?:about|after|that|to|who|with)\\b)|${TO_SOMEBODY.source}`,
  'i',
);

/** Whether a prompt wants a letter: it names one first, or else no other document, and somebody who gets it. */
function isForLetter(prompt: string): boolean {
  const [thing = ''] = prompt.split(/[,;:.!?()\n]| (?:about|after|for|in|of|on|to|with) /);
  if (LETTER.test(thing) || (/\b(?:note|recap|summary)$/i.test(thing) && TO_SOMEBODY.test(prompt)))
    return true;
  const isNamed = (kinds: { words: RegExp }[]) => kinds.some(({ words }) => words.test(thing));
  if (isNamed([...DOCUMENTS, ANY_DOCUMENT])) return false;
  const letters = LETTERS.filter(({ reader }) => reader !== 'client');
  return isNamed(letters) || LETTER.test(prompt) || TO_SOMEBODY.test(prompt);
}

/** Whether a letter goes to somebody whom no kind of letter is for: "to our landlord", but not "to an interview". */
const isForStranger = (rest: string, reader?: Reader) =>
  !reader &&
  findStranger(rest, '(?:for|to) (?:all|an?|my|our|the)', 'Interview appointment position') !== undefined;

/** Things that ask for nothing elsewhere, but are what a letter is to hold. */
const IS_THING = /\b(?:copy|cover|introduction|jobs?|list|positions?|questions?|roles?|search|vacancy)\b/i;

/** Letter, which tells at least what its prompt says. */
function composeLetter(prompt: Prompt, excluded: string[]): string {
  // "Tell her that I sent it to the client" is for her.
  const reader = readReader(prompt.rest.split(/ (?:saying|that) /)[0]!);
  const lines = takeOwnLines(prompt, reader);
  const job = takeJob(prompt);
  const kinds = LETTERS.filter(
    (one) => (!one.reader || one.reader === (reader ?? 'candidate')) && (!reader || one.notFor !== reader),
  );
  const kind = isForStranger(prompt.rest, reader) ? undefined : takeKind(prompt, kinds);
  const deed = kind ? undefined : takeDeed(prompt);
  if (deed) lines.push(`[${capitalizeFirstLetter(deed)}]`);
  if (kind || lines.length > 0) prompt.takeTimes();
  const topics = takeTopics(prompt);
  const isTold = lines.length + topics.length > 0;
  const isAnyLetter =
    LETTER.test(prompt.text) &&
    findMissing(prompt, '').length === 0 &&
    !IS_THING.test(prompt.text) &&
    !IS_CLAUSE.test(prompt.text);
  const unknown = isAnyLetter ? RECAP.lines : ['[Your own words]'];
  // "Follow up to a candidate who didn't show up": there was no conversation.
  const isDenied = kind === RECAP && findMissing(prompt, '').some((phrase) => /n['’]t\b/.test(phrase));
  const usual = (isDenied ? undefined : kind?.lines) ?? (isTold ? [] : unknown);
  return arrangeLetter(usual, lines, reader, { topics, isOnlyTopics: areTopicsAll(prompt), excluded }, job);
}

function composeDocument(prompt: Prompt, excluded: string[]): string | undefined {
  const job = takeJob(prompt);
  // "Summary of the salary survey", "terms of business summary"
  const [before = ''] = /^[^,;:.!?()\n]*?(?=\b(?:minutes|notes|recap|summary)\b)/i.exec(prompt.rest) ?? [];
  const isOfTalk =
    !findStranger(prompt.rest, '(?:minutes|notes|recap|summary) (?:of|on)', 'Interview talk') &&
    findMissing({ rest: before }, 'Interview talk').length === 0;
  const kinds = DOCUMENTS.filter(({ words }) => isOfTalk || !words.test('minutes'));
  const kind = takeKind(prompt, kinds) ?? takeKind(prompt, [ANY_DOCUMENT]);
  if (kind) prompt.takeTimes();
  const topics = takeTopics(prompt);
  // "Skills matrix: Java, Python"
  if (!kind && (topics.length === 0 || FOR_SOMEBODY.test(prompt.text))) return undefined;
  const [first, ...others] = (kind ?? ANY_DOCUMENT).sections;
  const isEmpty = first!.lines.length + topics.length === 0;
  const sections = isEmpty ? [{ ...first!, lines: ['[Your own words]'] }] : [first!, ...others];
  return arrangeDocument(sections, job, { topics, isOnlyTopics: areTopicsAll(prompt), excluded });
}

/** The job that a prompt names, if its text doesn't, and it isn't that of its reader. */
function findJob(wanted: string, html: string): string[] {
  const job = takeJob(new Prompt(wanted));
  const isReader = /\bto (?:(?:an?|all|my|our|the) )?$/i.test(wanted.slice(0, wanted.indexOf(job ?? '')));
  return !job || isReader || html.toLowerCase().includes(escapeHtml(job.toLowerCase())) ? [] : [job];
}

/** Template for a prompt, with a first line for what isn't in it. Undefined where the prompt names no kind of document. */
export function composeTemplate(typed: string): string | undefined {
  if (isForeign(typed)) return undefined;
  const { wanted, excluded } = readRequest(mendWords(typed));
  const compose = (write: typeof composeDocument) => {
    const prompt = new Prompt(wanted);
    const html = write(prompt, excluded);
    const unread = readLeftOut(excluded).unknown.map((name) => `without ${name}`);
    return html && nameMissing([...findMissing(prompt, html), ...findJob(wanted, html), ...unread]) + html;
  };
  if (isForLetter(wanted)) return compose(composeLetter);
  return compose(composeDocument) ?? (FOR_SOMEBODY.test(wanted) ? compose(composeLetter) : undefined);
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
