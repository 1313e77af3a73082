import { type ChildNode, type Element, isTag } from 'domhandler';
import { blocksOf, joinSentences, parseHtml, plainText, sentencesOf, toHtml } from '../../texts/html.ts';
import { isList, leadsOn } from './restyle.ts';

/** Sentence of a paragraph, or entry of a list: what an edit leaves out as a whole. */
interface TextLine {
  text: string;
  nodes: ChildNode[];
  /** Heading, or words such as "In the words of Dan:" or "Strengths:", that stand above or before it. */
  lead: string;
}

interface Block {
  element: Element;
  /** Undefined for what leads to others, for what has no lines, as tables, and for what stays whole. */
  lines?: TextLine[];
  isLead: boolean;
}

/** Name at the beginning of a line that has no other: "Strengths: calm", but not "Pay: 62k, notice: none". */
const LABEL = /^(?:• )?([^.:,]{2,40}): (?!.*\p{L}:)/u;

const HEADING = /^(?:<h\d|<p[^<>]*><(?:b|strong)>[^<]*<\/\w+><\/p>$)/;

function readBlock(element: Element, above: string): Block {
  let lead = above;
  const toLine = (nodes: ChildNode[], words = nodes) => {
    const text = plainText(words);
    const label = LABEL.exec(text)?.[1];
    // What stands before a line says nothing of the next one.
    const isNewLine = isList(element) || (isTag(nodes[0]!) && nodes[0].name === 'br');
    if (label || isNewLine) lead = label ?? above;
    return { text, nodes, lead };
  };
  if (isList(element)) {
    const entries = element.children.filter(isTag);
    return { element, lines: entries.map((entry) => toLine([entry], entry.children)), isLead: false };
  }
  const isLead = HEADING.test(toHtml(element)) || leadsOn(element);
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
  element.children = isList(element) ? parts.flat() : joinSentences(parts);
  return toHtml(element);
}

const GOODBYE =
  /^[^\n.:\d]{0,30}\b(?:best|cheers|faithfully|regards|sincerely|thanks|thank you|truly|wishes|yours),?(?:\n|$)/i;

/** Text (HTML) above the goodbye of a letter, and from there on, where edits leave it signed. */
export function partGoodbye(html: string): [above: string, goodbye: string] {
  const blocks = blocksOf(parseHtml(html));
  const place = blocks.findLastIndex((block) => block.name === 'p' && GOODBYE.test(plainText([block])));
  const end = place > 0 ? place : blocks.length;
  return [toHtml(blocks.slice(0, end)), toHtml(blocks.slice(end))];
}

/** Text (HTML) with those of its lines that are chosen among all. Words that lead to none of them go, too. */
export function chooseLines(html: string, choose: (lines: TextLine[]) => TextLine[]): string {
  const [above, goodbye] = partGoodbye(html);
  const sections = sectionsOf(above);
  const all = sections.flat().flatMap(({ lines = [] }) => lines);
  const chosen = new Set(choose(all).map(({ nodes }) => nodes));
  const rest = sections.flatMap((blocks) => {
    const rest = blocks
      .map((block) => {
        const lines = block.lines?.filter(({ nodes }) => chosen.has(nodes));
        return { ...block, lines: lines?.length === block.lines?.length ? undefined : lines };
      })
      .filter(({ lines }) => lines?.length !== 0);
    return rest.length < blocks.length && rest.every(({ isLead }) => isLead) ? [] : rest.map(writeBlock);
  });
  return rest.join('') + goodbye;
}
