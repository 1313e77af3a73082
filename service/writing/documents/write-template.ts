import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { askForHtml } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { asList, escapeHtml, splitSentences } from '../../texts/html.ts';
import { NUMBER_WORD } from '../amounts/numbers.ts';
import { JOB_TITLE } from '../reading/job-titles.ts';
import { asksForAny, type LeftOut, readLeftOut } from '../reading/leave-out.ts';
import { type Reader, type Request, readRequest, spellOut } from '../reading/read-request.ts';
import { namedTopics } from '../reading/topics.ts';
import { besideTalk } from '../talk-threads.ts';
import { DOCUMENTS, type Kind, LETTERS, type Part } from './documents-by-kind.ts';
import { readWishes } from './template-wishes.ts';

const thread = besideTalk<typeof import('./write-template.ts')>(new URL(import.meta.url));

const LETTER = /\b(?:(?:e-?)?mails?|letters?|messages?|notes? to|remind\w*|sms|text(?: message)?s?)\b/i;

/** Words that tell a letter's form and reader, and nothing of what is in it. */
const FORM =
  /\b(?:after|and|an?|brief|call|candidates?|clients?|contacts?|conversation|create|customers?|draft|(?:e-?)?mails?|for|formal|friendly|hiring managers?|interview|letters?|make|me|meeting|messages?|my|nice|of|our|personal|phone|please|polite|professional|quick|screen|send|short|simple|standard|talk|template|text|that|the|them|to|video|warm|write)\b/gi;

const SHORT = /\b(?:brief|nothing (?:else|more)|one-liner|short)\b/i;

/** Part of a short letter, which tells nothing of the conversation beside its purpose. */
const shorten = ({ lines, ...part }: Part): Part => ({
  ...part,
  lines: lines.map((line) => line.replace(/(?<=\S) \[Summary of the conversation\]$/, '')),
});

/** Sentences that a prompt has ready for the letter: "thanks, we'll be in touch". */
const statementsIn = (wanted: string): string[] =>
  (wanted.match(/(?<=[,:] ?(?:and )?)\b(?:I|we)(?:['’](?:d|ll|m|re|ve))? [^,.;:]+/gi) ?? []).map(
    (words) => `${capitalizeFirstLetter(escapeHtml(words.trim()))}.`,
  );

/** The last letter that fits: one that only sums up what was said. */
const RECAP = LETTERS.at(-1)!;
/** The letter to a client that tells of a candidate. */
const INTRODUCTION = LETTERS.find(({ words }) => words.test('introduce'))!;

/** What a letter reminds of, or asks for, in words to its reader: "to send your feedback". */
function purposeOf(wanted: string): string | undefined {
  const [, deed, thing] =
    /\b(?:remind|ask)\w*\b.*?\b(?:(to (?!(?:an?|all|our|the) )(?!(?:candidate|client)s?\b)\w+ [^.;]+)|(?:about|for|of) ([^.;]+))/i.exec(
      wanted,
    ) ?? [];
  const words = deed ?? (thing && (/\bremind/i.test(wanted) ? `of ${thing}` : thing));
  return words
    ?.replace(/\b(?:her|his|their)\b/gi, 'your')
    .replace(/ (?:by|in|via) (?:an )?(?:e-?mail|letter|message)\b.*/i, '')
    .trim();
}

/** Kind of letter or document that a prompt means; undefined for one that isn't known. */
function findKind({ wanted, reader }: Request): Kind | undefined {
  const isLetter = LETTER.test(wanted);
  const kind = (isLetter ? LETTERS : [...DOCUMENTS, ...LETTERS]).find(({ words }) => words.test(wanted));
  if (kind || !isLetter) return kind;
  // "Letter about their hiring needs"
  const [form = ''] = wanted.split(/\b(?:about\b|cover|includ|mention|with\b)/i);
  if (/[\p{L}\p{N}]/u.test(form.replace(FORM, ''))) return undefined;
  return reader === 'client' && /\bcandidates?\b/i.test(wanted) ? INTRODUCTION : RECAP;
}

/** Parts without what is to be left out, which is taken out of their headings, too. */
const withoutParts = (parts: Part[], left: LeftOut): Part[] =>
  parts.flatMap(({ heading, lines }) => {
    const words = heading?.split(' and ').filter((word) => !asksForAny(left, word));
    const rest = lines.filter((line) => !asksForAny(left, line));
    return rest.length > 0 && words?.length !== 0 ? [{ heading: words?.join(' and '), lines: rest }] : [];
  });

/** Words on a letter's length, which name no topic of it. */
const LENGTH = new RegExp(
  `(?:,? ?(?:and|with) )?(?:\\b(?:at most|max(?:imum)?(?: of)?|no(?:t)? more than|up to) )?\\b(?:\\d+|${NUMBER_WORD}) (?:\\w+ )?(?:bullets?|lines|points|sentences|words)\\b`,
  'gi',
);

/** The reasons that a rejection gives. */
const REASONS = / ?[^.]*\[(?:Missing requirements|Strengths)\]\.?/g;
const withoutReason = ({ lines, ...part }: Part): Part[] => {
  const rest = lines.map((line) => line.replace(REASONS, '')).filter(Boolean);
  return rest.length > 0 ? [{ ...part, lines: rest }] : [];
};

/** The first parts of a letter, as many as have room. */
function limit(parts: Part[], { lines = Number.POSITIVE_INFINITY, words = Number.POSITIVE_INFINITY }) {
  let [sentences, room] = [lines, words];
  return parts.filter(({ lines: own }) => {
    sentences -= own.flatMap((line) => splitSentences(line)).length;
    room -= own.join(' ').split(' ').length;
    return sentences >= 0 && room >= 0;
  });
}

/** Parts for the topics that alone are asked for, below the document's title. */
function chooseParts(topics: string[], usual: Part[]): Part[] {
  const lines = usual.flatMap((part) => part.lines);
  const parts = topics.map((topic) => {
    const heading = escapeHtml(capitalizeFirstLetter(topic.replace(/[[\]]/g, '').trim()));
    const known = lines.find((line) => line.toLowerCase().startsWith(`[${heading.toLowerCase()}`));
    return { heading, lines: [known ?? `[${heading}]`] };
  });
  return [{ heading: usual[0]!.heading, lines: [''] }, ...parts];
}

/** Bracket that is answered with what somebody said, and so may hold what is to be left out. */
const TOLD = /\[(?![^\]]*\b(?:agreed|date|name|notice|position|salary)\b)([^\]]+)\]/gi;

function toHtml(parts: Part[]): string {
  return parts
    .map(({ heading, lines }, place) => {
      const title = heading && (place === 0 ? `<h2>${heading}</h2>` : `<h3>${heading}</h3>`);
      const text = lines
        .filter(Boolean)
        .map((line) => (line.startsWith('• ') ? asList([line.slice(2)]) : `<p>${line}</p>`));
      return (title ?? '') + text.join('');
    })
    .join('')
    .replaceAll('</ul><ul>', '');
}

const greet = (reader?: Reader) => `Hi [First name${reader ? ` of the ${reader}` : ''}],`;

/** Puts a template together from its usual parts; undefined when the prompt names no kind of document that is known. */
export function composeTemplate(prompt: string): string | undefined {
  const { rest, only, isWithoutReason, ...wishes } = readWishes(spellOut(prompt));
  const request = readRequest(rest);
  const { wanted, excluded, unread, reader, language, isBeyondRules, most } = request;
  const kind = findKind(request);
  const left = readLeftOut(excluded);
  // Whoever is turned down did "not get the job".
  const isDenial = /\b(?:didn['’]t|not)\b/i.test(kind?.words.exec(unread ?? '')?.[0] ?? '');
  const isRead = (!unread || isDenial) && !/\b(?:except|without)\b/i.test(wanted);
  if (!kind || !isRead || wishes.isUnread || language || isBeyondRules || left.unknown.length > 0)
    return undefined;

  const isLetter = LETTERS.includes(kind);
  const isLimited = most.lines !== undefined || most.words !== undefined;
  // How long the answers in brackets are depends on the talk.
  if (isLetter ? only.length > 0 : isLimited) return undefined;
  const given = isWithoutReason ? kind.before.flatMap(withoutReason) : kind.before;
  const usual = [...given, ...kind.after];
  const needsPurpose = usual.some(({ lines }) => lines.some((line) => line.includes('{purpose}')));
  const purpose = needsPurpose ? purposeOf(wanted) : '';
  if (purpose === undefined) return undefined;
  const topics = (needsPurpose ? [] : namedTopics(wanted.replace(LENGTH, '')))
    .filter((topic) => !kind.words.test(topic) && !JOB_TITLE.test(topic))
    .map((topic) => escapeHtml(capitalizeFirstLetter(topic.replace(/[[\]]/g, ''))))
    .filter((heading) => !usual.some(({ lines }) => lines.some((line) => line.includes(`[${heading}]`))))
    .map((heading): Part => {
      return isLetter ? { lines: [`${heading}: [${heading}]`] } : { heading, lines: [`[${heading}]`] };
    });
  const isShort = isLetter && (isLimited || SHORT.test(prompt));
  const before = isShort ? given.map(shorten) : given;
  const typed = isLetter ? statementsIn(wanted).map((line): Part => ({ lines: [line] })) : [];
  const all = [...before, ...topics, ...typed, ...(isShort && !isLimited ? [] : kind.after)];
  const chosen = only.length > 0 ? chooseParts(only, usual) : limit(all, most);
  const parts = withoutParts(chosen, left);
  const greeting = says(greet(reader));
  const html = toHtml(isLetter ? [...greeting, ...parts, ...GOODBYE] : parts);
  const named = left.isAnonymous
    ? html.replaceAll('[Name of the candidate]', isLetter ? 'a candidate' : 'Candidate')
    : html;
  const without = escapeHtml(excluded.join(', '));
  const told = without ? named.replace(TOLD, `[$1, without ${without}]`) : named;
  return told.replace('{purpose}', () => escapeHtml(purpose));
}

const says = (line: string): Part[] => [{ lines: [line] }];
const GOODBYE = says('Kind regards,<br>[My name]');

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
