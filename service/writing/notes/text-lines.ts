import { type ChildNode, type Element, isTag, Text } from 'domhandler';
import { blocksOf, parseHtml, plainText, sentencesOf, toHtml } from '../../texts/html.ts';

/** Sentence of a paragraph, or entry of a list: what an edit leaves out or moves as a whole. */
export interface TextLine {
  text: string;
  nodes: ChildNode[];
  /** Its paragraph or list. */
  block: Element;
  /** Heading, or words such as "In the words of Dan:" or "Dear Ada,", that stand above it. */
  lead: string;
}

interface Block {
  element: Element;
  /** Undefined for what leads to others, and for what has no lines, as tables. */
  lines?: TextLine[];
  isLead: boolean;
}

const isList = ({ name }: Element) => name === 'ul' || name === 'ol';

function readBlock(element: Element, lead: string): Block {
  const toLine = (nodes: ChildNode[], words = nodes) => ({
    text: plainText(words),
    nodes,
    block: element,
    lead,
  });
  if (isList(element)) {
    const entries = element.children.filter(isTag);
    return { element, lines: entries.map((entry) => toLine([entry], entry.children)), isLead: false };
  }
  const isLead = /^h\d$/.test(element.name) || /[:,]$/.test(plainText([element]));
  if (isLead || element.name !== 'p') return { element, isLead };
  return { element, lines: sentencesOf(element.children).map((words) => toLine(words)), isLead };
}

/** Blocks under the words that lead to them. */
function sectionsOf(html: string): Block[][] {
  const sections: Block[][] = [[]];
  let lead = '';
  for (const element of blocksOf(parseHtml(html))) {
    const block = readBlock(element, lead);
    if (block.isLead) lead = plainText([element]);
    const isNew = block.isLead && sections.at(-1)!.some(({ isLead }) => !isLead);
    if (isNew) sections.push([block]);
    else sections.at(-1)!.push(block);
  }
  return sections;
}

function writeBlock({ element, lines }: Block): string {
  if (!lines) return toHtml(element);
  const parts = lines.map(({ nodes }) => nodes);
  element.children = isList(element)
    ? parts.flat()
    : parts.flatMap((nodes, place) => (place > 0 ? [new Text(' '), ...nodes] : nodes));
  return toHtml(element);
}

/** Text (HTML) with those of its lines that are chosen among all. Words that lead to none of them go, too. */
export function chooseLines(html: string, choose: (lines: TextLine[]) => TextLine[]): string {
  const sections = sectionsOf(html);
  const chosen = new Set(choose(sections.flatMap((blocks) => blocks.flatMap(({ lines = [] }) => lines))));
  return sections
    .flatMap((blocks) => {
      const rest = blocks
        .map((block) => ({ ...block, lines: block.lines?.filter((line) => chosen.has(line)) }))
        .filter(({ lines }, place) => lines?.length !== 0 || blocks[place]!.lines!.length === 0);
      return rest.length < blocks.length && rest.every(({ isLead }) => isLead) ? [] : rest.map(writeBlock);
    })
    .join('');
}

/** Text (HTML) whose lines stand in the order of their numbers, the lowest first. Paragraphs, lists and sections follow their first. */
export function orderLines(html: string, number: (lines: TextLine[]) => number[]): string {
  const sections = sectionsOf(html);
  const lines = sections.flat().flatMap((block) => block.lines ?? []);
  const numbers = number(lines);
  const numberOf = new Map(lines.map((line, place) => [line, numbers[place]!]));
  const inOrder = <Part>(parts: Part[], linesIn: (part: Part) => TextLine[]): Part[] => {
    let at = Number.NEGATIVE_INFINITY;
    const ranked = parts.map((part) => {
      // What has no lines, as a table, stays behind what stood before it.
      const own = linesIn(part).map((line) => numberOf.get(line)!);
      if (own.length > 0) at = own.reduce((least, one) => Math.min(least, one));
      return { part, at };
    });
    return ranked.sort((one, other) => one.at - other.at || 0).map(({ part }) => part);
  };
  const ordered = sections.map((blocks) => {
    const below = blocks
      .filter(({ isLead }) => !isLead)
      .map((block) => ({ ...block, lines: block.lines && inOrder(block.lines, (line) => [line]) }));
    return [...blocks.filter(({ isLead }) => isLead), ...inOrder(below, (block) => block.lines ?? [])];
  });
  return inOrder(ordered, (blocks) => blocks.flatMap((block) => block.lines ?? []))
    .flat()
    .map(writeBlock)
    .join('');
}
