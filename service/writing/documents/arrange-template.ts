import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { asList, escapeHtml } from '../../texts/html.ts';
import { asksForAny, readLeftOut } from '../reading/leave-out.ts';
import type { Reader } from '../reading/read-request.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { IS_DIRECT, type Topic } from '../reading/topics.ts';
import type { Section } from '../sections.ts';
import { namedSubjects } from '../sorting/subjects.ts';
import { promptsIn } from './gaps.ts';

/** What a prompt wants in a template besides its usual parts, or without them. */
interface Wishes {
  topics: Topic[];
  /** Whether it has nothing but its topics. */
  isOnlyTopics: boolean;
  excluded: string[];
}

/** Facts that a prompt tells itself: "22% fee". */
const FACT =
  /\bof (?:two|three|four|five|six|\d+)$|\d (?:an?|per) |\d ?(?:%|[ap]m\b|k\b|percent\b|[€$£]|(?:days?|hours?|min(?:ute)?s?|months?|weeks?|years?|(?:jan|feb|mar|apr|may|june?|july?|aug|sep|oct|nov|dec)[a-z]*)\b)|[€$£] ?\d/i;

/** Line that asks for a topic already: "[Agreed salary]" for "salary", or for "pay". */
function findKnown(topic: string, lines: string[]): string | undefined {
  const words = [...tellingWords(topic)];
  const subjects = [...namedSubjects(topic)].join();
  return lines.find((line) =>
    promptsIn(line).some((prompt) => {
      const own = tellingWords(line);
      const isSame = subjects !== '' && [...namedSubjects(prompt)].join() === subjects;
      return isSame || (words.length > 0 && words.every((word) => own.has(word)));
    }),
  );
}

/** Whether a line tells or asks for what is to be left out. */
function leftOut(excluded: string[]): (line: string) => boolean {
  const left = readLeftOut(excluded);
  const things = excluded
    .filter((name) => !/\bnames?\b/i.test(name))
    .flatMap((name) => [...tellingWords(name)]);
  return (line) =>
    things.some((thing) => tellingWords(line).has(thing)) || (excluded.length > 0 && asksForAny(left, line));
}

/** Bracket that is answered with what somebody said, and so may hold what is to be left out. */
const TOLD = /\[(?![^\]]*\b(?:agreed|date|name|notice|position|salary|title|your)\b)([^\]]+)\]/gi;

/** Words for names that aren't the candidate's. */
const OF_OTHERS = /\b(?:client|company|employer|firm|referee)['’]?s? names?\b/i;

/** Template in which brackets that may hold it tell what is to be left out. */
function withExcluded(html: string, excluded: string[], nobody: string): string {
  if (excluded.length === 0) return html;
  const { isAnonymous, unknown } = readLeftOut(excluded);
  const isOfOthers = excluded.some((name) => OF_OTHERS.test(name));
  const named = isAnonymous && !isOfOthers ? html.replaceAll('[Name of the candidate]', nobody) : html;
  const known = excluded.filter((name) => !unknown.includes(name));
  if (known.length === 0) return named;
  const names = known.map((name) => (/^(?:personal|private)$/i.test(name) ? `${name} things` : name));
  return named.replace(TOLD, `[$1, without ${escapeHtml(names.join(', '))}]`);
}

const headingOf = ({ name }: Topic) => escapeHtml(capitalizeFirstLetter(name.replace(/[[\]]/g, '')));
const toParagraphs = (lines: string[]) =>
  lines
    .map((line) => (line.startsWith('• ') ? asList([line.slice(2)]) : `<p>${line}</p>`))
    .join('')
    .replaceAll('</ul><ul>', '');

/** Letter (HTML) with its usual lines, and those that its prompt has ready. */
export function arrangeLetter(
  usual: string[],
  own: string[],
  reader: Reader | undefined,
  { topics, isOnlyTopics, excluded }: Wishes,
  job = '',
): string {
  const isLeft = leftOut(excluded);
  const lines = usual.filter((line) => !isLeft(line));
  const asked = topics.flatMap((topic) => {
    const heading = headingOf(topic);
    const known = findKnown(heading, usual);
    if (known) return isOnlyTopics ? [known] : [];
    if (IS_DIRECT.test(heading)) return [`[Ask: ${heading}?]`];
    if (/^(?:if|whether) /i.test(heading)) return [`[Ask ${escapeHtml(topic.name)}]`];
    if (FACT.test(heading)) return [heading];
    // "Keep the door open"
    return [heading.split(' ').length > 2 ? `[${heading}]` : `${heading}: [${heading}]`];
  });
  const wanted = [...asked, ...own.map((line) => escapeHtml(line))];
  const text = isOnlyTopics ? wanted : [...lines.slice(0, -1), ...wanted, ...lines.slice(-1)];
  const greeting = `Hi [First name${reader ? ` of the ${reader}` : ''}],`;
  const letter = toParagraphs([greeting, ...text, 'Kind regards,<br>[My name]']);
  const named = job
    ? letter
        .replaceAll(/(?<!: )\[Name of the position\]/g, `the ${escapeHtml(job)} position`)
        .replaceAll('[Name of the position]', escapeHtml(capitalizeFirstLetter(job)))
    : letter;
  return withExcluded(named, excluded, 'a candidate');
}

/** Document (HTML) under headings, of which the first is its title. */
export function arrangeDocument(
  [first, ...others]: Section[],
  job: string | undefined,
  { topics, isOnlyTopics, excluded }: Wishes,
): string {
  const isLeft = leftOut(excluded);
  const usual = [first!, ...others].flatMap(({ lines }) => lines);
  const asked = topics.flatMap((topic) => {
    const heading = headingOf(topic);
    const known = findKnown(heading, usual);
    return FACT.test(heading) || (known && !isOnlyTopics)
      ? []
      : [{ heading, lines: [known ?? `[${heading}]`] }];
  });
  const title =
    job && first!.heading === '[Name of the position]'
      ? escapeHtml(capitalizeFirstLetter(job))
      : first!.heading;
  const facts = topics.map(headingOf).filter((heading) => FACT.test(heading));
  const opening = [...(isOnlyTopics ? [] : first!.lines.filter((line) => !isLeft(line))), ...facts];
  const sections = [...asked, ...(isOnlyTopics ? [] : others)].flatMap(({ heading, lines }) => {
    const left = lines.filter((line) => !isLeft(line));
    return left.length > 0 ? `<h3>${heading}</h3>${toParagraphs(left)}` : [];
  });
  return withExcluded(`<h2>${title}</h2>${toParagraphs(opening)}${sections.join('')}`, excluded, 'Candidate');
}
