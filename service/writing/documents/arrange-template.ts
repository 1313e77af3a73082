import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { asList, escapeHtml } from '../../texts/html.ts';
import { asksForAny, readLeftOut } from '../reading/leave-out.ts';
import type { Reader, Request } from '../reading/read-request.ts';
import type { Wish } from '../reading/read-wishes.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { namedSubjects } from '../sorting/subjects.ts';
import { type Kind, type Part, says } from './documents-by-kind.ts';
import { promptsIn } from './gaps.ts';

/** How a template is to be put together. */
interface Plan extends Pick<Request, 'excluded'> {
  kind: Kind;
  isLetter: boolean;
  reader?: Reader;
  topics: Wish[];
  /** Sentences that the prompt has ready. */
  lines: string[];
  /** Name of the job that it is for. */
  job?: string;
}

/** Facts that a prompt tells itself: "22% fee". */
export const FACT = /\d ?(?:%|k\b|percent\b|[€$£]|(?:days?|months?|weeks?|years?)\b)|[€$£] ?\d/i;

const POSITION = '[Name of the position]';

/** What a line asks for, with a label before it. */
const ASKED = /(?:[^.:[\]]+: )?\[[^\]]*\]/g;

/** What a text has on a topic already: "[Salary expectation]" for "salary exp". */
function findKnown(topic: string, usual: string[]): string | undefined {
  const words = [...tellingWords(topic)];
  const has = (line: string) => {
    const own = [...tellingWords(line.match(ASKED)?.join(' ') ?? '')];
    return words.every((word) => own.some((one) => one.startsWith(word)));
  };
  const known = words.length > 0 ? usual.find(has) : undefined;
  const subjects = [...namedSubjects(topic)].join();
  // "Pay" is the salary range, under another name.
  const isSame = (prompt: string) => subjects !== '' && [...namedSubjects(prompt)].join() === subjects;
  return known ?? usual.find((line) => promptsIn(line).some(isSame));
}

/** Parts in the order that was asked for. */
function order({ kind, isLetter, topics, lines, job }: Plan): Part[] {
  const usual = [...kind.before, ...kind.after].flatMap((part) => part.lines);
  const asked = topics.map(({ name, place }) => {
    const heading = escapeHtml(capitalizeFirstLetter(name.replace(/[[\]]/g, '')));
    const known = findKnown(heading, usual);
    if (FACT.test(heading)) return { place, lines: [heading] };
    if (!isLetter) return { place, heading, lines: [known ?? `[${heading}]`] };
    // Letters have their own words around what they ask for.
    return { place, lines: known && place === 'also' ? [] : [known ?? `${heading}: [${heading}]`] };
  });
  const on = (...places: Wish['place'][]): Part[] => asked.filter(({ place }) => places.includes(place));
  const told = new Set(asked.flatMap((part) => part.lines));
  const rest = (parts: Part[]) =>
    parts.map((part) => ({ ...part, lines: part.lines.filter((line) => !told.has(line)) }));
  const [first, ...others] = kind.before;
  const heading =
    first?.heading === POSITION && job ? escapeHtml(capitalizeFirstLetter(job)) : first?.heading;
  const title = isLetter ? [] : [{ heading, lines: [''] }];
  const before = isLetter ? kind.before : [{ ...first!, heading: undefined }, ...others];
  const typed = says(...lines.map((line) => escapeHtml(line)));
  if (on('only').length > 0)
    return [...title, ...on('first'), ...on('only', 'focus', 'also'), ...typed, ...on('last')];
  return [
    ...title,
    ...on('first'),
    ...rest(before),
    ...on('focus', 'also'),
    ...typed,
    ...rest(kind.after),
    ...on('last'),
  ];
}

/** Parts without what is to be left out, which is taken out of their headings, too. */
function leaveOutOf(parts: Part[], excluded: string[]): Part[] {
  const left = readLeftOut(excluded);
  const things = excluded
    .filter((name) => !/\bnames?\b/i.test(name))
    .flatMap((name) => [...tellingWords(name)]);
  const isLeft = (text: string) => {
    const words = tellingWords(text);
    return things.some((thing) => words.has(thing)) || asksForAny(left, text);
  };
  return parts.flatMap(({ heading, lines, isLeft: isUnwanted }) => {
    if (excluded.some((name) => isUnwanted?.test(name))) return [];
    const titles = heading?.split(' and ').filter((title) => !isLeft(title));
    const rest = lines.filter((line) => !isLeft(line));
    return rest.length > 0 ? [{ heading: titles?.join(' and ') || heading, lines: rest }] : [];
  });
}

function toHtml(parts: Part[]): string {
  return parts
    .map(({ heading, lines }, place) => {
      const title = heading && (place === 0 ? `<h2>${heading}</h2>` : `<h3>${heading}</h3>`);
      const text = lines
        .filter(Boolean)
        .map((line) => (line.startsWith('• ') ? asList([line.slice(2)]) : `<p>${line}</p>`));
      return text.length > 0 || place === 0 ? (title ?? '') + text.join('') : '';
    })
    .join('')
    .replaceAll('</ul><ul>', '');
}

/** Bracket that is answered with what somebody said, and so may hold what is to be left out. */
const TOLD = /\[(?![^\]]*\b(?:agreed|date|name|notice|position|salary)\b)([^\]]+)\]/gi;

/** Puts a template together (HTML), as far as that can be done as its prompt wants it. */
export function arrange(plan: Plan): string {
  const { isLetter, reader, excluded } = plan;
  const all = order(plan);
  const parts = excluded.length > 0 ? leaveOutOf(all, excluded) : all;
  const greeting = says(`Hi [First name${reader ? ` of the ${reader}` : ''}],`);
  const html = toHtml(isLetter ? [...greeting, ...parts, ...says('Kind regards,<br>[My name]')] : parts);
  if (excluded.length === 0) return html;
  const named = readLeftOut(excluded).isAnonymous
    ? html.replaceAll('[Name of the candidate]', isLetter ? 'a candidate' : 'Candidate')
    : html;
  return named.replace(TOLD, `[$1, without ${escapeHtml(excluded.join(', '))}]`);
}
