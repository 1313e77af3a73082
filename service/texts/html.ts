import render from 'dom-serializer';
import { type ChildNode, DomHandler, Element, isTag, isText, Text } from 'domhandler';
import { Parser, parseDocument } from 'htmlparser2';

/** Limit for elements within each other. No text of people comes near it, and reading takes longer with each. */
const MOST_LEVELS = 200;

class TooDeep extends Error {}

class LevelCounter extends DomHandler {
  override onopentag(...tag: Parameters<DomHandler['onopentag']>) {
    if (this.tagStack.length > MOST_LEVELS) throw new TooDeep();
    super.onopentag(...tag);
  }
}

/** Elements and words of a text. One with endless levels is read as its words alone. */
export function parseHtml(html: string): ChildNode[] {
  const handler = new LevelCounter();
  try {
    new Parser(handler).end(html);
    return handler.root.children;
  } catch (error) {
    if (!(error instanceof TooDeep)) throw error;
    return parseDocument(html.replace(/<[^<>]*>|</g, ' ')).children;
  }
}

export const toHtml = (nodes: ChildNode | ChildNode[]) => render(nodes, { encodeEntities: 'utf8' });

const BLOCK = /^(?:h[1-6]|p|[uo]l|li|blockquote|pre|hr|table|t[a-z]+|div|section|article|dl|dt|dd)$/;

/** Whether an element has lines of its own, unlike marks such as bold. */
export const isBlock = ({ name }: Element) => BLOCK.test(name);

/** Rows of a table, whatever parts they stand in. */
export const rowsOf = (node: Element): Element[] =>
  node.children.filter(isTag).flatMap((child) => (child.name === 'tr' ? [child] : rowsOf(child)));

/** Blocks on the outermost level: paragraphs, lists, tables. Loose words count as a paragraph. */
export function blocksOf(nodes: ChildNode[]): Element[] {
  const blocks: Element[] = [];
  let loose: ChildNode[] | undefined;
  for (const node of nodes) {
    if (isTag(node) && isBlock(node)) {
      blocks.push(node);
      loose = undefined;
    } else if (loose) {
      loose.push(node);
    } else if (isTag(node) || (isText(node) && node.data.trim())) {
      loose = [node];
      blocks.push(new Element('p', {}, loose));
    }
  }
  return blocks;
}

/**
 * Sentences of a text. Those in quotation marks or brackets stay together, so that no mark loses the other, and so do quotes
 * that answer each other. No quote of a note is longer than what is looked through for its end.
 */
export const splitSentences = (text: string): string[] =>
  text.split(
    /(?<=[.!?]["”]?)(?<!\b(?:Dr|Mr|Mrs|Ms|Prof|St)\.)(?!(?<=”)\s(?:[^“”!?]{1,60}: )?“)[^\S\u00a0]+(?=["“…\p{Lu}]|\[\p{Lu}|$)(?![^“”]{0,4000}”)(?![^[\]]{0,500}\])/u,
  );

const isBreak = (node?: ChildNode): boolean => node !== undefined && isTag(node) && node.name === 'br';

/**
 * Sentences of a paragraph that can stand alone. One that ends within bold words, say, stays with the next. Line breaks stand
 * before the sentence that they lead to.
 */
export function sentencesOf(words: ChildNode[]): ChildNode[][] {
  const sentences: ChildNode[][] = [[]];
  for (const node of words) {
    const [first, ...others] = isText(node)
      ? splitSentences(node.data).map((text) => new Text(text))
      : [node];
    const sentence = sentences.at(-1)!;
    // Breaks stand before the words of a sentence, so that its last node tells whether it has any.
    if (isBreak(node) && sentence.length > 0 && !isBreak(sentence.at(-1))) sentences.push([node]);
    else sentence.push(first!);
    for (const other of others) sentences.push([other]);
  }
  return sentences.filter((sentence) => toHtml(sentence.filter((node) => !isBreak(node))).trim());
}

/** Words of a paragraph of some of its sentences. */
export const joinSentences = (sentences: ChildNode[][]): ChildNode[] =>
  sentences.flatMap((words, place) => {
    if (place === 0) return words.slice(words.findIndex((node) => !isBreak(node)));
    return isBreak(words[0]) ? words : [new Text(' '), ...words];
  });

export const escapeHtml = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** List of texts that are HTML already. */
export const asList = (texts: string[]) =>
  `<ul>${texts.map((text) => `<li><p>${text}</p></li>`).join('')}</ul>`;

/** Signs that end an element's words in plain text. */
const ENDS = new Map(Object.entries({ p: '\n', li: '\n', tr: '\n', td: ' ', th: ' ' }));

/** Words without markup, a line for each paragraph. */
export function plainText(html: string | ChildNode[]): string {
  let text = '';
  const read = (nodes: ChildNode[]) => {
    for (const node of nodes) {
      if (isText(node)) text += node.data;
      if (!isTag(node)) continue;
      if (node.name === 'br') text += '\n';
      if (node.name === 'li') text += '\n• ';
      read(node.children);
      text += ENDS.get(node.name) ?? (/^h\d$/.test(node.name) ? '\n' : '');
    }
  };
  read(typeof html === 'string' ? parseHtml(html) : html);
  return text
    .replace(/[^\S\n]+/g, ' ')
    .replace(/ ?\n\s*/g, '\n')
    .trim();
}

function listLines(list: Element): string[] {
  const first = Number(list.attribs.start ?? 1);
  return list.children.filter(isTag).flatMap(({ children }, place) => {
    const mark = list.name === 'ol' ? `${first + place}. ` : '• ';
    const lines = blocksOf(children).flatMap(linesOf);
    return lines.map((line, at) => (at === 0 ? mark : '  ') + line);
  });
}

/** Lines of a block as people write them without markup: numbers before steps, and a table's cells beside each other. */
function linesOf(block: Element): string[] {
  if (block.name === 'ul' || block.name === 'ol') return listLines(block);
  if (block.name === 'blockquote') return blocksOf(block.children).flatMap(linesOf);
  if (block.name !== 'table') return plainText([block]).split('\n').filter(Boolean);
  return rowsOf(block).map((row) =>
    row.children
      .filter(isTag)
      .map((cell) => plainText([cell]).replaceAll('\n', ' '))
      .join(' | '),
  );
}

/** Text for people and models to read without markup. */
export const readableText = (html: string, betweenBlocks = '\n'): string =>
  blocksOf(parseHtml(html))
    .map((block) => linesOf(block).join('\n'))
    .filter(Boolean)
    .join(betweenBlocks);

/** The same of a letter, with an empty line between its headings, paragraphs and lists. */
export const letterText = (html: string): string => readableText(html, '\n\n');
