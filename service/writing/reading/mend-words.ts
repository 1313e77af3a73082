import { spellOut } from './read-request.ts';

/** German words that recruiters mix into English prompts, and English ones that they cut short or use for others. */
const OTHER_WORDS = new Map(
  `ablehnung rejection, absage rejection, angebot offer, bewerber candidate, bewerberin candidate, bitte please, danke thanks, dem the, den the, datum date, deutsch German, ein a, eine a, einem a, einen a, einer a, einladung invitation, erstgespräch interview,
  erfahrung experience, firma company, fragen questions, führerschein driving licence, für for, gehalt salary, gespräch conversation, kandidat candidate,
  kandidaten candidates, kandidatin candidate, krankenschwester nurse, kunde client, kunden clients, kundin client,
  kündigungsfrist notice period, kurz short, kurze short, kurzes short, lebenslauf cv, mit with, nach after, nachtschicht night shifts, nächste next, nächsten next,
  ohne without, ort place, pflegekraft care worker, phoning calling, protokoll minutes, ringing calling, schichten shifts, schritte steps, sprachen languages, startdatum start date, stellenanzeige job ad, thx thanks, und and, vom from, von from, vorlage template, vorstellungsgespräch interview,
  vertrag contract, wochenende weekends, zu on, zum to, wunschgehalt salary expectations, zusage job offer, zusammenfassung summary`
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
