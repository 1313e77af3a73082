import { escapeHtml, plainText } from '../../texts/html.ts';
import { DENIES, type Prompt } from './prompt.ts';
import { LANGUAGE } from './read-request.ts';
import { tellingWords } from './telling-words.ts';

const wordsOf = (text: string) => text.trim().split(/\s+/);

/** Words that only stand between others. */
const BETWEEN_OTHERS = new Set(
  wordsOf(`a about above after again all also am an and another any anybody anyone are as at back be because been before being below
    between both but by can could did do does doing down during each either etc even every everything following for from had has
    have he her here him his how i if in into is it its just kind let like main max may me might more most must my myself new now of off on one
    or our out over please pls plus re regarding s shall she should since so some t than that the their them then there these they
    thing things this those to too until up us very via was we were what when where whether which who whom whose why will with
    would you your`),
);

/** Words for what is done with a text or in a talk, for the text itself, and for manners that each has. */
const OF_ANY_TEXT = new Set(
  wordsOf(`add agreed applied ask asking asks attach begin call calling called chat check compose confirm contact conversation cover
    covering create discuss discussing discussion draft end ending file find finish focus focusing follow follow-up generate get
    getting give giving go goes going got great guide have hear help include including keep know look looking make
    making meet meeting mention met need needed prepare produce put quick quickly say saying says see send sending sends sent
    speak speaking spoke start starting talk talked talking tell telling tells use want wanted wants wish word write writing
    written

    clear concise copy customer dear document e-mail email english friendly full general good gently headings hello hey hi
    important inmail interview introduction introductory kindly letter linkedin list mail message nice nicely no normal not
    note ok okay only open overview personal phone polite possible professional proper question questions really regular report
    script session short simple small sms standard summary sure telephone template text thank thanks thorough topic topics two three useful usual
    video warm well whatsapp without

    afternoon evening first initial last monday tuesday wednesday thursday friday saturday sunday monthly morning next quarterly
    second third today tomorrow tonight week weekly year yearly yesterday`),
);

/** Whoever reads a text or is spoken with, and what for. A list can name them as its topics. */
const OF_RECRUITING = new Set(
  wordsOf(`applicant applicants bank boss business candidate candidates client clients clinic colleague
    colleagues companies company contractor customers employee employees employer employers firm founder freelancer
    graduate hire hires hiring hospital hotel intake job jobs manager managers needs office panel people person position positions
    recruiter recruiters referee referees restaurant role roles school screen screening search shop somebody someone staff
    start-up startup student team temp temps vacancy`),
);

/** A word as the sets have it. "What’s" is "what". */
const bareWord = (word: string) =>
  word.toLowerCase().replace(/^[^\p{L}\p{N}€$£]+|[^\p{L}\p{N}%€$£]+$|['’](?:d|ll|m|re|s|ve)$/gu, '');

/** Whether a word names nothing that a text could be about. "IT" does. */
export function namesNothing(word: string): boolean {
  if (/^\p{Lu}{2,}$/u.test(word)) return false;
  const bare = bareWord(word);
  return bare === '' || BETWEEN_OTHERS.has(bare) || OF_ANY_TEXT.has(bare);
}

/** Whether a word asks for nothing that a text could lack. */
export const asksNothing = (word: string): boolean => namesNothing(word) || OF_RECRUITING.has(bareWord(word));

/** Times, and names of companies and places, which have a capital: "at Dunmore Textiles", "for our Denver depot". */
const LANGUAGES = LANGUAGE.replace(/(?<=[(:|])\p{Ll}/gu, (letter) => letter.toUpperCase());
const PLACES = new RegExp(
  `\\bat \\d[\\d:.]*(?: ?[ap]m)?\\b|\\b(?:at|for|from|in|near|to|with) (?:our \\p{Lu}\\p{Ll}+ \\p{Ll}+|(?!${LANGUAGES}\\b)\\p{Lu}\\p{Ll}+(?: \\p{Lu}\\p{Ll}+)*)`,
  'gu',
);

/** Most characters of a word that stands in many texts, whatever they are about, such as "easy". */
const SHORT_WORD = 5;

/** Most characters of a phrase that are quoted. */
const LONGEST_PHRASE = 80;

/** What is left of a prompt and asks for something, in phrases. */
export function findMissing({ rest }: Pick<Prompt, 'rest'>, html: string): string[] {
  const text = tellingWords(plainText(html));
  /** Whether the text has it anyway: "thank them for their time". */
  const isThere = (phrase: string) => {
    const words = [...tellingWords(phrase)];
    if (words.length === 0 || (words.length === 1 && phrase.length <= SHORT_WORD)) return false;
    return words.every((word) => text.has(word)) && !DENIES.test(phrase);
  };
  const asks = (word: string) => !asksNothing(word);
  const isPart = (word = '') => word !== '' && !BETWEEN_OTHERS.has(bareWord(word));
  return rest
    .replace(PLACES, '·')
    .split(/[,;:.](?!\d)|[!?()\n·§¶]|\band\b/)
    .map((phrase) => {
      const words = phrase.trim().split(/\s+/);
      let [first, last] = [words.findIndex(asks), words.findLastIndex(asks)];
      if (first < 0) return '';
      const denied = words.findIndex((word) => DENIES.test(word));
      if (denied >= 0) first = Math.min(first, denied);
      // "School leaver", "5 questions"
      while (isPart(words[first - 1])) first--;
      while (isPart(words[last + 1])) last++;
      return words
        .slice(first, last + 1)
        .join(' ')
        .slice(0, LONGEST_PHRASE);
    })
    .filter((phrase) => phrase && !isThere(phrase));
}

const MARK = 'Noterra didn’t know what to do with';

/** First line of a text that lacks something. As it's a gap, whatever begins with it waits for a person. */
export const nameMissing = (missing: string[]): string =>
  missing.length > 0
    ? `<p>[${MARK} “${escapeHtml([...new Set(missing)].join('”, “').replace(/[[\]]/g, ''))}”. Please add it, or delete this line]</p>`
    : '';

/** That line, which no answer from a talk may replace. */
export const MISSING_LINE = new RegExp(`<p>\\[${MARK}[^[\\]]*\\]</p>`);
