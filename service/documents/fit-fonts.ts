import { readFileSync } from 'node:fs';
import { create, type Font } from 'fontkit';
import type { TDocumentDefinitions } from 'pdfmake/interfaces.js';
import { fonts } from './fonts.ts';

/** Text that every font can show. */
const PLAIN = /^[\n -~\u00a0-\u00ff‘’“”–—•…]*$/;

/** Spaces, accents and signs that join letters. They take the font of the letter before them. */
const JOINED = /[\s\p{M}\p{Cf}]/u;

/** Fonts for letters that the chosen one lacks. The first that is meant for a letter and has it is taken. */
const FALLBACKS: [font: string, letters: RegExp][] = [
  ['Hind', /\p{scx=Deva}/u],
  ['Nanum Gothic', /\p{sc=Hang}/u],
  // Words of these scripts would stand in the wrong order, since lines are set from left to right.
  ['Verdana', /[^\p{sc=Arab}\p{sc=Hebr}\p{sc=Nkoo}]/u],
  ['Sawarabi Gothic', /\P{sc=Han}/u],
  ['Chocolate Classical Sans', /./u],
];

const opened = new Map<string, Font>();

function has(font: string, letter: string): boolean {
  if (!opened.has(font)) opened.set(font, create(readFileSync(fonts[font]!.normal!)) as Font);
  return opened.get(font)!.hasGlyphForCodePoint(letter.codePointAt(0)!);
}

/** Font for a letter; none for an emoji that no font has. */
function fontFor(letter: string, chosen: string): string | undefined {
  if (has(chosen, letter)) return chosen;
  const [fallback] = FALLBACKS.find(([font, letters]) => letters.test(letter) && has(font, letter)) ?? [];
  return fallback ?? (/[\p{Emoji}\p{Emoji_Component}]/u.test(letter) ? undefined : chosen);
}

/** Splits a text where its font changes. */
function toRuns(text: string, chosen: string) {
  const runs: { text: string; font: string }[] = [];
  for (const letter of text.normalize()) {
    const last = runs.at(-1);
    const isJoined = last && JOINED.test(letter) && has(last.font, letter);
    const font = isJoined ? last.font : fontFor(letter, chosen);
    if (last && last.font === font) last.text += letter;
    else if (font) runs.push({ text: letter, font });
  }
  return runs;
}

interface Part {
  text?: string | { text: string }[];
  font?: string;
  style?: string;
}

/** Sets the letters that a content's fonts lack in other fonts. All else keeps its font. */
export function fitFonts<Content>(content: Content, looks: Partial<TDocumentDefinitions>): Content {
  const change = (part: unknown, outer: string): unknown => {
    if (Array.isArray(part)) return part.map((each) => change(each, outer));
    if (typeof part !== 'object' || !part) return part;
    const { text, style = '', font = looks.styles?.[style]?.font ?? outer } = part as Part;
    if (text === undefined) {
      return Object.fromEntries(Object.entries(part).map(([name, value]) => [name, change(value, font)]));
    }
    const words = typeof text === 'string' ? [{ text }] : text;
    if (words.every((word) => PLAIN.test(word.text))) return part;
    const fitted = words.flatMap((word) =>
      PLAIN.test(word.text) ? word : toRuns(word.text, font).map((run) => ({ ...word, ...run })),
    );
    return { ...part, text: fitted };
  };
  return change(content, looks.defaultStyle?.font ?? 'Roboto') as Content;
}
