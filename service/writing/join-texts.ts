import { isDeepStrictEqual } from 'node:util';
import { type Block, blocksOf, isWellFormed, plainText } from './html.ts';

/** The items from `from` up to `to` have given way to others. */
interface Edit {
  from: number;
  to: number;
  items: string[];
}

/** Where the lists differ by more than this, all between their common ends counts as one edit. */
const MOST_COMPARISONS = 1_000_000;

/** How the one list became the other. */
function editsOf(before: string[], after: string[]): Edit[] {
  const shorter = Math.min(before.length, after.length);
  let start = 0;
  while (start < shorter && before[start] === after[start]) start++;
  let end = 0;
  while (end < shorter - start && before.at(-1 - end) === after.at(-1 - end)) end++;
  const old = before.slice(start, before.length - end);
  const items = after.slice(start, after.length - end);
  if (old.length * items.length > MOST_COMPARISONS) return [{ from: start, to: start + old.length, items }];

  /** How many items the rests of both lists have in common. */
  const common = Array.from({ length: old.length + 1 }, () => new Uint32Array(items.length + 1));
  const commonFrom = (i: number, j: number) => common[i]?.[j] ?? 0;
  for (let i = old.length - 1; i >= 0; i--) {
    for (let j = items.length - 1; j >= 0; j--) {
      common[i]![j] =
        old[i] === items[j]
          ? commonFrom(i + 1, j + 1) + 1
          : Math.max(commonFrom(i + 1, j), commonFrom(i, j + 1));
    }
  }
  const edits: Edit[] = [];
  let edit: Edit | undefined;
  for (let i = 0, j = 0; i < old.length || j < items.length; ) {
    if (i < old.length && old[i] === items[j]) {
      edit = undefined;
      i++;
      j++;
      continue;
    }
    if (!edit) {
      edit = { from: start + i, to: start + i, items: [] };
      edits.push(edit);
    }
    if (j < items.length && (i === old.length || commonFrom(i, j + 1) >= commonFrom(i + 1, j))) {
      edit.items.push(items[j++]!);
    } else {
      edit.to++;
      i++;
    }
  }
  return edits;
}

/** What became of the same items in either text, or undefined where only people can tell. */
type Settle = (basis: string[], mine: string[], theirs: string[]) => string[] | undefined;

/** Both texts' edits of the same items; `settle` is asked where they touch the same ones. */
function joinItems(basis: string[], mine: string[], theirs: string[], settle: Settle): string[] | undefined {
  const edits = [
    ...editsOf(basis, theirs).map((edit) => ({ ...edit, isMine: false })),
    ...editsOf(basis, mine).map((edit) => ({ ...edit, isMine: true })),
  ].sort((a, b) => a.from - b.from || a.to - b.to);
  const joined: string[] = [];
  let done = 0;
  for (let first = edits.shift(); first; first = edits.shift()) {
    const { from } = first;
    let { to } = first;
    const touching = [first];
    while (edits[0] && (edits[0].from < to || edits[0].to === from)) {
      to = Math.max(to, edits[0].to);
      touching.push(edits.shift()!);
    }
    /** These items as one of the texts has them. */
    const versionOf = (isMine: boolean) => {
      const version: string[] = [];
      let at = from;
      for (const edit of touching.filter((one) => one.isMine === isMine)) {
        version.push(...basis.slice(at, edit.from), ...edit.items);
        at = edit.to;
      }
      return [...version, ...basis.slice(at, to)];
    };
    const [old, mineNow, theirsNow] = [basis.slice(from, to), versionOf(true), versionOf(false)];
    const isOneSided = [old, mineNow].some((items) => isDeepStrictEqual(items, theirsNow));
    const settled = isOneSided
      ? mineNow
      : isDeepStrictEqual(old, mineNow)
        ? theirsNow
        : settle(old, mineNow, theirsNow);
    if (!settled) return undefined;
    joined.push(...basis.slice(done, from), ...settled);
    done = to;
  }
  return [...joined, ...basis.slice(done)];
}

/** What they say, whatever its form: a list's entries end without the full stop that sentences have. */
const wordsOf = (blocks: string[]) =>
  ` ${plainText(blocks.join(''))
    .replace(/[.,;:!?]*[•\s]+|[.,;:!?]+$/g, ' ')
    .trim()} `;

const wordSetOf = (html: string) => new Set(wordsOf([html]).split(' ').filter(Boolean));

/** Those paragraphs and list entries that say something which the text before didn't. */
function newBlocks(before: string, blocks: string[]): string[] {
  return blocks.flatMap((html) => {
    const isCell = /^<t[dhr]\b/.test(html);
    if (!isCell && before.includes(wordsOf([html]))) return [];
    const [block] = blocksOf(html);
    if (!block || !LISTS.includes(block.tag)) return [html];
    const entries = blocksOf(block.inner).map((entry) => entry.html);
    return [withInner(block, newBlocks(before, entries).join(''))];
  });
}

/** What is new in both versions, unless one says all that the other says, or has only another form than before. */
function keepBoth(basis: string[], mine: string[], theirs: string[]): string[] {
  const [before, my, their] = [basis, mine, theirs].map(wordsOf) as [string, string, string];
  if (their === before || my.includes(their) || !their.trim()) return mine;
  if (my === before || their.includes(my) || !my.trim()) return theirs;
  const added = [...newBlocks(before, theirs), ...newBlocks(before, mine)];
  return added.length > 0 ? added : mine;
}

const LISTS = ['ul', 'ol'];
/** What holds paragraphs or further elements that two people may change by themselves. */
const FRAMES = ['li', 'table', 'tbody', 'tr', 'td', 'th', 'blockquote'];
const withInner = ({ tag, html }: Block, inner: string) =>
  `${/^<[^<>]*>/.exec(html)?.[0] ?? `<${tag}>`}${inner}</${tag}>`;

/** Two versions of one paragraph, heading, list or list item. */
function joinBlock(basis: string | undefined, mine: string, theirs: string): string[] {
  if (mine === theirs || basis === theirs) return [mine];
  if (basis === mine) return [theirs];
  const [before, my, their] = [basis ?? '', mine, theirs].map((html) => blocksOf(html)[0]);
  const isSameBefore = before?.tag === my?.tag;
  if (my && my.tag === their?.tag) {
    if (LISTS.includes(my.tag) || (isSameBefore && FRAMES.includes(my.tag))) {
      return [withInner(my, joinTexts((isSameBefore && before?.inner) || '', my.inner, their.inner))];
    }
    if (before && isSameBefore && /^(?:p|h\d)$/.test(my.tag)) {
      // The last word gets a blank as well, so that it stays the same when somebody goes on behind it.
      const words = [before, my, their].map(({ html }) =>
        `${html.replace(/^<[^<>]*>|<\/[^<>]*>$/g, '')} `.split(/(?<=\s)|(?=<)|(?<=>)/),
      );
      const joined = joinItems(words[0]!, words[1]!, words[2]!, () => undefined)
        ?.join('')
        .slice(0, -1);
      if (joined !== undefined && isWellFormed(joined)) return [withInner(my, joined)];
    }
  }
  return keepBoth(basis === undefined ? [] : [basis], [mine], [theirs]);
}

/** A block by its kind and its words. */
const traitsOf = (html: string) => ({ tag: /^<(\w+)/.exec(html)?.[1], words: wordSetOf(html) });

/** Whether most words of the shorter one stand in the other too: a line, heading or list that was changed. */
function isVersionOf(a: ReturnType<typeof traitsOf>, b: ReturnType<typeof traitsOf>): boolean {
  const [some, others] = a.words.size < b.words.size ? [a.words, b.words] : [b.words, a.words];
  return a.tag === b.tag && [...some].filter((word) => others.has(word)).length * 2 > some.size;
}

/** Blocks that can be told apart by their places alone. */
function joinPaired(basis: string[], mine: string[], theirs: string[]): string[] {
  const { length } = mine;
  const arePaired = theirs.length === length && (basis.length === length || basis.length + length === 1);
  if (!arePaired) return keepBoth(basis, mine, theirs);
  return mine.flatMap((block, index) => joinBlock(basis[index], block, theirs[index]!));
}

/** Blocks that both have changed: each is joined with the other version of itself, what stands between them apart. */
function joinBlocks(basis: string[], mine: string[], theirs: string[]): string[] {
  const texts = [basis, mine, theirs].map((blocks) => ({ blocks, traits: blocks.map(traitsOf), done: 0 }));
  const joined: string[] = [];
  const joinUpTo = (ends: (number | undefined)[]) => {
    const [old, my, their] = texts.map(({ blocks, done }, index) => blocks.slice(done, ends[index]));
    joined.push(...joinItems(old!, my!, their!, joinPaired)!);
  };
  for (const [at, old] of texts[0]!.traits.entries()) {
    const found = texts.map(({ traits, done }, index) =>
      index === 0 ? at : traits.findIndex((block, place) => place >= done && isVersionOf(old, block)),
    );
    if (found.includes(-1)) continue;
    joinUpTo(found);
    joined.push(...joinBlock(basis[at], mine[found[1]!]!, theirs[found[2]!]!));
    for (const [index, text] of texts.entries()) text.done = found[index]! + 1;
  }
  joinUpTo([]);
  return joined;
}

/**
 * Two texts that were both made from the same one, as HTML of the editor. Nothing that either writer added is
 * lost: where both have changed the same words, both versions stand.
 */
export function joinTexts(basis: string, mine: string, theirs: string): string {
  const [before, my, their] = [basis, mine, theirs].map((html) => blocksOf(html).map((block) => block.html));
  return joinItems(before!, my!, their!, joinBlocks)!.join('');
}

/**
 * A text that was sent, as it stands with what somebody else has written since. `basis` holds the texts in whose
 * place it was written: the one that was stored then, and later ones that were sent without an answer.
 */
export function joinSent(basis: string[], text: string, stored: string): string {
  const [first] = basis;
  if (first === undefined || basis.includes(stored)) return text;
  const known = wordSetOf(first);
  const found = wordSetOf(stored);
  // One that brought new words has arrived if they are there now, whatever was written around them.
  const arrived = basis.findLast((one) => {
    const added = [...wordSetOf(one)].filter((word) => !known.has(word));
    return added.length > 0 && added.every((word) => found.has(word));
  });
  return joinTexts(arrived ?? first, text, stored);
}
