import { type ChildNode, Element, isTag, isText } from 'domhandler';
import { diff3Merge } from 'node-diff3';
import { blocksOf, escapeHtml, parseHtml, plainText, toHtml } from './html.ts';

// Three-way merge of texts that two people, or a member and the service, have changed.

/** Limit for pairs of like items in two lists, with which the work of comparing them grows. */
const MOST_PAIRS = 1_000_000;

function countPairs(some: string[], others: string[]): number {
  const counts = new Map<string, number>();
  for (const item of some) counts.set(item, (counts.get(item) ?? 0) + 1);
  return others.reduce((sum, item) => sum + (counts.get(item) ?? 0), 0);
}

const areSame = (some: string[], others: string[]) =>
  some.length === others.length && some.every((item, index) => item === others[index]);

/** Keeps both changes where one writer has only added items beside those that the other has changed. */
function addBeside(basis: string[], mine: string[], theirs: string[]): string[] | undefined {
  const { length } = basis;
  if (length === 0) return undefined;
  for (const [added, changed] of [
    [mine, theirs],
    [theirs, mine],
  ] as const) {
    if (areSame(added.slice(0, length), basis)) return [...changed, ...added.slice(length)];
    if (areSame(added.slice(-length), basis)) return [...added.slice(0, -length), ...changed];
  }
  return undefined;
}

/** Decides what becomes of items that both writers have changed; undefined where only people can tell. */
type Settle = (basis: string[], mine: string[], theirs: string[]) => string[] | undefined;

/** Puts both writers' changes of one list into it. Lists with endless like items are settled as a whole. */
function mergeItems(basis: string[], mine: string[], theirs: string[], settle: Settle): string[] | undefined {
  if (areSame(basis, theirs) || areSame(mine, theirs)) return mine;
  if (areSame(basis, mine)) return theirs;
  if (countPairs(basis, mine) + countPairs(basis, theirs) > MOST_PAIRS) return settle(basis, mine, theirs);
  const merged: string[] = [];
  for (const { ok, conflict } of diff3Merge(mine, basis, theirs)) {
    const { o, a, b } = conflict ?? { o: [], a: [], b: [] };
    const items = ok ?? addBeside(o, a, b) ?? settle(o, a, b);
    if (!items) return undefined;
    for (const item of items) merged.push(item);
  }
  return merged;
}

/** Words of a text whatever its form: a list's entries end without the full stop that sentences have. */
const wordsOf = (html: string): string[] =>
  plainText(html)
    .split(/[•\s]+/)
    .map((word) => word.replace(/(?<![.,;:!?])[.,;:!?]+$/, ''))
    .filter(Boolean);

const phraseOf = (blocks: string[]) => ` ${wordsOf(blocks.join('')).join(' ')} `;

const blocksIn = (html: string) => blocksOf(parseHtml(html)).map(toHtml);
const innerOf = (element?: Element) => toHtml(element?.children ?? []);

/** Tags around an element's content. */
function tagsOf({ name, attribs }: Element): [start: string, end: string] {
  const end = `</${name}>`;
  return [toHtml(new Element(name, attribs)).slice(0, -end.length), end];
}

/** Words and blanks of a line, each with all marks that it has. */
const wordsIn = (line: ChildNode[]): string[] =>
  line.flatMap((node) => {
    if (isText(node)) return (node.data.match(/\s+|\S+/g) ?? []).map(escapeHtml);
    if (!isTag(node) || node.children.length === 0) return [toHtml(node)];
    const [start, end] = tagsOf(node);
    return wordsIn(node.children).map((word) => start + word + end);
  });

/** Puts words next to each other that have the same mark into one. */
function joinMarks(line: ChildNode[]): ChildNode[] {
  const joined: ChildNode[] = [];
  for (const node of line) {
    const last = joined.at(-1);
    const isSameMark = last && isTag(last) && isTag(node) && last.children.length > 0;
    if (isSameMark && tagsOf(last).join() === tagsOf(node).join()) last.children.push(...node.children);
    else joined.push(node);
  }
  for (const node of joined) if (isTag(node)) node.children = joinMarks(node.children);
  return joined;
}

const LISTS = ['ul', 'ol'];
const LINE = /^(?:p|h\d)$/;
/** Elements whose paragraphs or further elements two people may change by themselves. */
const FRAMES = ['li', 'table', 'tbody', 'tr', 'td', 'th', 'blockquote'];

/** Element with another content (HTML). */
const withInner = (element: Element, inner: string) => tagsOf(element).join(inner);

/** Traits by which two versions of a block are recognised. */
const traitsOf = (html: string) => ({ tag: /^<(\w+)/.exec(html)?.[1], words: new Set(wordsOf(html)) });

/** Whether most words of the shorter one stand in the other too: a line, heading or list that was changed. */
function isVersionOf(a: ReturnType<typeof traitsOf>, b: ReturnType<typeof traitsOf>): boolean {
  const [some, others] = a.words.size < b.words.size ? [a.words, b.words] : [b.words, a.words];
  return a.tag === b.tag && [...some].filter((word) => others.has(word)).length * 2 > some.size;
}

/** Paragraphs and list entries that say something which the text before didn't. */
function newBlocks(before: string, blocks: string[]): string[] {
  return blocks.flatMap((html) => {
    const [block] = blocksOf(parseHtml(html));
    if (!/^t[dhr]$/.test(block?.name ?? '') && before.includes(phraseOf([html]))) return [];
    if (!block || !LISTS.includes(block.name)) return [html];
    return [withInner(block, newBlocks(before, block.children.map(toHtml)).join(''))];
  });
}

/** Merges two versions of a text, block by block and word by word. */
class Merge {
  /** Both writers have changed the same words, and both versions stand. */
  isDisputed = false;

  texts(basis: string, mine: string, theirs: string): string {
    const [before, my, their] = [basis, mine, theirs].map(blocksIn);
    return mergeItems(before!, my!, their!, (...changed) => this.#changedBlocks(...changed))!.join('');
  }

  /** Joins each block that both have changed with the other version of itself, and what stands between them apart. */
  #changedBlocks(basis: string[], mine: string[], theirs: string[]): string[] {
    if (basis.length * (mine.length + theirs.length) > MOST_PAIRS) return this.#keepBoth(basis, mine, theirs);
    const texts = [basis, mine, theirs].map((blocks) => ({ blocks, traits: blocks.map(traitsOf), done: 0 }));
    const merged: string[] = [];
    const mergeUpTo = (ends: (number | undefined)[]) => {
      const [old, my, their] = texts.map(({ blocks, done }, index) => blocks.slice(done, ends[index]));
      merged.push(...mergeItems(old!, my!, their!, (...changed) => this.#pairedBlocks(...changed))!);
    };
    for (const [at, old] of texts[0]!.traits.entries()) {
      const found = texts.map(({ traits, done }, index) =>
        index === 0 ? at : traits.findIndex((block, place) => place >= done && isVersionOf(old, block)),
      );
      if (found.includes(-1)) continue;
      mergeUpTo(found);
      merged.push(...this.#block(basis[at], mine[found[1]!]!, theirs[found[2]!]!));
      for (const [index, text] of texts.entries()) text.done = found[index]! + 1;
    }
    mergeUpTo([]);
    return merged;
  }

  /** Merges blocks that can be told apart by their places alone. */
  #pairedBlocks(basis: string[], mine: string[], theirs: string[]): string[] {
    const { length } = mine;
    const arePaired = theirs.length === length && (basis.length === length || basis.length + length === 1);
    if (!arePaired) return this.#keepBoth(basis, mine, theirs);
    return mine.flatMap((block, index) => this.#block(basis[index], block, theirs[index]!));
  }

  /** Merges two versions of one paragraph, heading, list or list item. */
  #block(basis: string | undefined, mine: string, theirs: string): string[] {
    if (mine === theirs || basis === theirs) return [mine];
    if (basis === mine) return [theirs];
    const [before, my, their] = [basis ?? '', mine, theirs].map((html) => blocksOf(parseHtml(html))[0]);
    const isSameBefore = before?.name === my?.name;
    if (my && my.name === their?.name) {
      if (LISTS.includes(my.name) || (isSameBefore && FRAMES.includes(my.name))) {
        const inner = this.texts(isSameBefore ? innerOf(before) : '', innerOf(my), innerOf(their));
        return [withInner(my, inner)];
      }
      if (before && isSameBefore && LINE.test(my.name)) {
        const [old, mineNow, theirsNow] = [before, my, their].map(({ children }) => wordsIn(children));
        const words = mergeItems(old!, mineNow!, theirsNow!, (...changed) => this.#joinAdded(...changed));
        if (words) return [withInner(my, toHtml(joinMarks(parseHtml(words.join('')))))];
      }
    }
    return this.#keepBoth(basis === undefined ? [] : [basis], [mine], [theirs]);
  }

  /** Words that both have added at the same place: those of both, unless one has only gone on with what the other has. */
  #joinAdded(basis: string[], mine: string[], theirs: string[]): string[] | undefined {
    if (basis.length > 0) return undefined;
    const [shorter, longer] = mine.length < theirs.length ? [mine, theirs] : [theirs, mine];
    if (areSame(longer.slice(0, shorter.length), shorter)) return longer;
    this.isDisputed = true;
    return [...theirs, /[.,;:!?]$/.test(theirs.at(-1)!) ? '' : ';', ...mine];
  }

  /** Keeps all that is new in both versions, unless one says all that the other says, or only has another form. */
  #keepBoth(basis: string[], mine: string[], theirs: string[]): string[] {
    const [before, my, their] = [basis, mine, theirs].map(phraseOf) as [string, string, string];
    if (their === before || my.includes(their) || !their.trim()) return mine;
    if (my === before || their.includes(my) || !my.trim()) return theirs;
    const [theirNew, myNew] = [newBlocks(before, theirs), newBlocks(before, mine)];
    const isOnlyAdded = [mine, theirs].some((blocks) => basis.every((block) => blocks.includes(block)));
    if (!isOnlyAdded && theirNew.length > 0 && myNew.length > 0) this.isDisputed = true;
    const added = [...theirNew, ...myNew];
    return added.length > 0 ? added : mine;
  }
}

export interface Merged {
  /** HTML of the editor. */
  text: string;
  /** Both writers have changed the same words, and both versions stand. */
  isDisputed: boolean;
}

/** Puts two writers' changes of one text together. Nothing that either of them added is lost. */
export function mergeEdits(basis: string, mine: string, theirs: string): Merged {
  const merge = new Merge();
  return { text: merge.texts(basis, mine, theirs), isDisputed: merge.isDisputed };
}

/**
 * Merges a text that was sent with what stands in its place by now. `basis` holds the texts in whose place it was
 * written: the one that was stored then, and later ones that were sent without an answer.
 */
export function mergeWithStored(basis: string[], text: string, stored: string): Merged {
  const known = new Set(wordsOf(basis[0]!));
  const found = new Set(wordsOf(stored));
  // One that brought new words has arrived if they are there now, whatever was written around them.
  const arrived = basis.findLast((one) => {
    const added = wordsOf(one).filter((word) => !known.has(word));
    return added.length > 0 && added.every((word) => found.has(word));
  });
  return mergeEdits(arrived ?? basis[0]!, text, stored);
}
