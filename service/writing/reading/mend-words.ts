import { spellOut } from './read-request.ts';

/** German words that recruiters mix into English prompts, and English ones that they cut short or use for others. */
const OTHER_WORDS = new Map(
  `ablehnung rejection, absage rejection, angebot offer, bewerber candidate, bewerberin candidate, bitte please, danke thanks, ein a, eine a,
  einen a, einladung invitation, für for, gehalt salary, gespräch conversation, kandidat candidate, kandidaten candidates, kandidatin candidate,
  kunde client, kunden clients, kündigungsfrist notice period, lebenslauf cv, mit with, nach after, ohne without, phoning calling, protokoll minutes,
  ringing calling, stellenanzeige job ad, thx thanks, und and, vertrag contract, vorstellungsgespräch interview, zusage job offer`
    .split(/,\s+/)
    .map((pair) => [pair.replace(/ .*/, ''), pair.replace(/^\S+ /, '')]),
);

/** Words on which much depends, and which are often mistyped. */
const IMPORTANT =
  'candidate client confirmation feedback interview invitation profile reference rejection reminder salary summary'.split(
    ' ',
  );
const FEWEST_LETTERS = 6;

/** Whether two words differ by one letter, or by two that changed places. */
function isMistyped(word: string, right: string): boolean {
  if (word[0] !== right[0] || word === right || Math.abs(word.length - right.length) > 1) return false;
  const start = [...word].findIndex((letter, index) => letter !== right[index]);
  if (start < 0) return true;
  const [rest, other] = [word.slice(start), right.slice(start)];
  const isSwapped = rest[0] === other[1] && rest[1] === other[0] && rest.slice(2) === other.slice(2);
  return isSwapped || rest.slice(1) === other.slice(1) || rest.slice(1) === other || rest === other.slice(1);
}

/** Prompt with its short forms spelled out, its German words in English, and the most important ones as they were meant. */
export const mendWords = (prompt: string): string =>
  spellOut(prompt)
    .replace(/\bincl\./gi, 'including')
    .replace(/\ban (?=bewerber|kandidat|kund)/gi, 'to ')
    .replace(/\b(mr|mrs|ms|dr)\. ?/gi, '$1 ')
    .replace(/\p{L}+/gu, (word) => {
      const lower = word.toLowerCase();
      if (OTHER_WORDS.has(lower)) return OTHER_WORDS.get(lower)!;
      const [bare, end] = lower.endsWith('s') ? [lower.slice(0, -1), 's'] : [lower, ''];
      const right =
        lower.length < FEWEST_LETTERS ? undefined : IMPORTANT.find((one) => isMistyped(bare, one));
      return right ? right + end : word;
    });

const GERMAN =
  /\b(?:auf|bei|das|dass|dem|den|der|die|ein(?:e[mnr]?)?|für|ich|ist|mit|nach|nicht|und|von|wir|zu[mr]?)\b/gi;

/** Whether a prompt is in German, and not only has some German words: half an answer is worse than none. */
export const isForeign = (prompt: string): boolean => new Set(prompt.toLowerCase().match(GERMAN)).size > 1;
