import { type ChildNode, type Element, isTag, Text } from 'domhandler';
import { blocksOf, parseHtml, plainText, sentencesOf, toHtml } from '../../texts/html.ts';

/** Sentence of a paragraph, or entry of a list: what an edit leaves out as a whole. */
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

/** Whether words lead to what stands below them. */
export const leadsOn = (text: string): boolean => /[:,]$/.test(text);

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
  const isLead = /^h\d$/.test(element.name) || leadsOn(plainText([element]));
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
  const all = sections.flat().flatMap(({ lines = [] }) => lines);
  const chosen = new Set(choose(all).map(({ nodes }) => nodes));
  return sections
    .flatMap((blocks) => {
      const rest = blocks
        .map((block) => ({ ...block, lines: block.lines?.filter(({ nodes }) => chosen.has(nodes)) }))
        .filter(({ lines }, place) => lines?.length !== 0 || blocks[place]!.lines!.length === 0);
      return rest.length < blocks.length && rest.every(({ isLead }) => isLead) ? [] : rest.map(writeBlock);
    })
    .join('');
}
