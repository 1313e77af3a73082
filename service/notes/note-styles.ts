import type { MeetingNote } from '../../src/meetings/meeting-details.ts';

/** Rewrites notes as the editor writes them: well-formed HTML, one element for each paragraph or list. */

export const BULLETS = 0.5;
export const PARAGRAPH = 1;

interface Block {
  tag: string;
  inner: string;
  html: string;
}

/** The elements on the outermost level; loose text counts as a paragraph. */
function blocksOf(html: string): Block[] {
  const blocks: Block[] = [];
  let rest = html.trim();
  while (rest) {
    const tag = /^<([a-z]\w*)[^>]*>/i.exec(rest)?.[1];
    const length = tag ? lengthOfElement(rest, tag) : rest.search(/<(?:p|[uo]l|h\d|table)\b|$/);
    const element = rest.slice(0, length || rest.length);
    const inner = tag ? element.replace(/^<[^>]*>|<\/[^>]*>$/g, '') : element;
    blocks.push({ tag: tag ?? 'p', inner: inner.trim(), html: element });
    rest = rest.slice(element.length).trim();
  }
  return blocks;
}

function lengthOfElement(html: string, tag: string): number {
  let depth = 0;
  for (const match of html.matchAll(new RegExp(`<(/?)${tag}\\b[^>]*>`, 'gi'))) {
    depth += match[1] ? -1 : 1;
    if (depth === 0) return match.index + match[0].length;
  }
  return html.length;
}

const isWellFormed = (html: string) => html.match(/<\w/g)?.length === html.match(/<\//g)?.length;

/** Sentences that can stand alone; one that ends within bold text, say, stays with the next. */
function sentencesOf(html: string): string[] {
  const sentences: string[] = [];
  for (const part of html.split(/(?:<br\s*\/?>)+|(?<=[.!?])\s+(?=[A-Z"<])/)) {
    const last = sentences.at(-1);
    if (last !== undefined && !isWellFormed(last)) sentences[sentences.length - 1] = `${last} ${part}`;
    else if (part.trim()) sentences.push(part.trim());
  }
  return sentences;
}

const isList = ({ tag }: Block) => tag === 'ul' || tag === 'ol';

/** The texts of a list's entries, those of lists within it included. */
const itemsOf = (list: Block): string[] =>
  blocksOf(list.inner).flatMap(({ inner }) =>
    blocksOf(inner).flatMap((block) => (isList(block) ? itemsOf(block) : [block.inner])),
  );

function toBullets(html: string): string {
  const bullets = blocksOf(html).map((block) =>
    block.tag === 'p'
      ? sentencesOf(block.inner)
          .map((sentence) => `<li><p>${sentence}</p></li>`)
          .join('')
          .replace(/^.+$/s, '<ul>$&</ul>')
      : block.html,
  );
  return bullets.join('').replaceAll('</ul><ul>', '');
}

const endSentence = (text: string) => (/[.!?:]$/.test(text.replace(/<[^>]*>/g, '')) ? text : `${text}.`);

function toParagraphs(html: string): string {
  return blocksOf(html)
    .map((block) => (isList(block) ? `<p>${itemsOf(block).map(endSentence).join(' ')}</p>` : block.html))
    .join('');
}

/** Gives a note the style of a detail level; without one it stays as it is. */
export function restyle(html: string, detailLevel: number): string {
  if (detailLevel === BULLETS) return toBullets(html);
  return detailLevel === PARAGRAPH ? toParagraphs(html) : html;
}

type TypedNote = Pick<MeetingNote, 'manualNote' | 'combinedNote' | 'detailLevel' | 'manualOnly'>;

/** What a category's note begins as: the words that were typed under it, in the category's style. */
export const writeNote = ({ manualNote, manualOnly, detailLevel }: TypedNote) =>
  manualOnly ? (manualNote ?? '') : restyle(manualNote ?? '', detailLevel);

/**
 * The note with words that arrived after it was written. They take the place of the typed text that they
 * correct; where members have changed that one since, both stand.
 */
export function addLateWords(note: TypedNote, manualNote: string): string {
  const written = note.combinedNote ?? '';
  if (manualNote === note.manualNote) return written;
  const before = writeNote(note);
  const now = writeNote({ ...note, manualNote });
  return before && written.includes(before) ? written.replace(before, () => now) : written + now;
}

const escapeHtml = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

/** Changes the text between the tags, whatever its case. */
function replaceText(html: string, wanted: string, replacement: string): string {
  const pattern = new RegExp(escapeHtml(wanted).replace(/[.*+?^${}()|[\]\\]/g, '\\$&'), 'gi');
  return html
    .split(/(<[^>]*>)/)
    .map((part) => (part.startsWith('<') ? part : part.replace(pattern, () => escapeHtml(replacement))))
    .join('');
}

const shorten = (html: string) =>
  html.replace(/<p>(.*?)<\/p>/gs, (_, text: string) => `<p>${sentencesOf(text)[0] ?? ''}</p>`);

const unquote = (text: string) =>
  text
    .trim()
    .replace(/^["'“‘]|["'”’]$|[.!]$/g, '')
    .replace(/["'”’]$/, '');

const INSTRUCTIONS: [RegExp, (html: string, ...found: string[]) => string][] = [
  [
    /\b(?:replace|change|correct|rename|swap|fix)\s+(.+?)\s+(?:with|to|into|by|for)\s+(.+)$/i,
    (html, wanted = '', replacement = '') => replaceText(html, unquote(wanted), unquote(replacement)),
  ],
  [/\b(?:remove|delete|drop)\s+(.+)$/i, (html, wanted = '') => replaceText(html, unquote(wanted), '')],
  [/\b(?:bullets?|bulleted|list)\b/i, toBullets],
  [/\b(?:paragraphs?|prose|full sentences)\b/i, toParagraphs],
  [/\b(?:short\w*|concise|brief\w*|summar\w+)\b/i, shorten],
];

/**
 * Follows a member's instruction for a note. There is no language model here: replacing and removing words,
 * lists, paragraphs and shortening are understood; undefined for anything else.
 */
export function rewrite(html: string, prompt: string): string | undefined {
  for (const [pattern, change] of INSTRUCTIONS) {
    const found = pattern.exec(prompt.trim());
    if (found) return change(html, ...found.slice(1));
  }
  return undefined;
}

/** A note for a mail, which has no markup. */
export function plainText(html: string): string {
  return (
    html
      .replace(/<li[^>]*>(?:<p>)?/g, '\n• ')
      .replace(/<br\s*\/?>|<\/(?:p|h\d|li|tr)>/g, '\n')
      .replace(/<\/t[dh]>/g, ' ')
      // What is left marks words, and has no blanks of its own.
      .replace(/<[^>]*>/g, '')
      .replace(/&lt;/g, '<')
      .replace(/&gt;/g, '>')
      .replace(/&nbsp;/g, ' ')
      .replace(/&amp;/g, '&')
      .replace(/[^\S\n]+/g, ' ')
      .replace(/ ?\n\s*/g, '\n')
      .trim()
  );
}
