import { isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import { isEnglish, isKnownName } from '../../texts/english-words.ts';
import { parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { wasSaid } from '../../transcripts/notices.ts';
import { isNamed, numberedSpeaker } from '../../transcripts/speakers.ts';
import { JOB_TITLE } from './job-titles.ts';
import type { TeamTexts } from './passages.ts';

/** Names that tell nobody who somebody is: days, months, countries, languages, tools of the trades, and Noterra's own. */
const TELLING_NOBODY = new Set(
  `i i'm i'd i'll i've mr mrs ms dr monday tuesday wednesday thursday friday saturday sunday january february march april may june july
  august september october november december christmas easter english american british european dutch greek swiss scottish
  welsh irish asian african latin europe africa asia america uk us usa eu agile android angular aws azure access adobe
  autocad excel figma git github go google java javascript jira kubernetes docker linkedin linux word outlook office photoshop
  php powerpoint power python react ruby rust sap salesforce scrum sharepoint slack sql tableau teams typescript windows
  wordpress xero sage bi kotlin kafka postgres postgresql mysql oracle spring azure php swift scala spark noterra`.split(
    /\s+/,
  ),
);
const [REGIONS, LANGUAGES] = (['region', 'language'] as const).map(
  (type) => new Intl.DisplayNames(['en'], { type, fallback: 'none' }),
) as [Intl.DisplayNames, Intl.DisplayNames];

/** Countries and languages, by the two letters of all their codes. */
function addCountries(): void {
  const letters = [...'abcdefghijklmnopqrstuvwxyz'];
  for (const code of letters.flatMap((first) => letters.map((second) => first + second))) {
    for (const name of [REGIONS.of(code.toUpperCase()), LANGUAGES.of(code)])
      for (const word of name?.toLowerCase().split(/[^\p{L}]+/u) ?? [])
        if (word.length > 3) TELLING_NOBODY.add(word);
  }
}

const WORD = /(?<![\p{L}\p{N}])\p{Lu}[\p{L}\p{N}&]*(?:['’-][\p{L}\p{N}]+)*/gu;
/** What stands before the name of an employer, whose letters may all be capitals, as in "at KPMG". */
const AT = /\b(?:at|by|called|for|from|joined|leave|left|named|with) $/i;
/** Where any word has a capital. */
const BEGINNING = /(?:^|[.!?:…\n•–-]["”]?)\s*["“]?$/;
/** Names that stand side by side, and what joins their words. */
const JOINED = /…(?:(?:['’]s)?,? (?:(?:of|the|de|la|van|von|der|&|and) )*…)+/g;

const bare = (word: string) =>
  word
    .toLowerCase()
    .replace(/’/g, "'")
    .replace(/'s$|(?<=day)s$/, '');

/** Titles such as "Transport Manager", but not "Tom Baker". */
const isTitle = (words: string): boolean =>
  JOB_TITLE.test(words) &&
  words.split(' ').every((word) => isEnglish(word.toLowerCase()) && !isKnownName(word));

/** Names of people, companies and places in texts, as far as they tell who somebody is. */
function findNames(texts: string[]): Set<string> {
  if (!TELLING_NOBODY.has('france')) addCountries();
  const names = new Set<string>();
  const untitled = texts.map((text) =>
    text.replace(/\p{Lu}\p{Ll}+(?: \p{Lu}\p{Ll}+)*/gu, (words) =>
      isTitle(words) ? words.toLowerCase() : words,
    ),
  );
  for (const text of untitled)
    for (const { 0: word, index } of text.matchAll(WORD)) {
      const before = text.slice(Math.max(0, index - 20), index);
      const isAcronym = !/\p{Ll}/u.test(word.replace(/['’]?s$/, ''));
      const isName = isAcronym
        ? AT.test(before)
        : !BEGINNING.test(before) || !bare(word).split('-').every(isEnglish);
      if (isName && !TELLING_NOBODY.has(bare(word))) names.add(bare(word));
    }
  return names;
}

/** Meeting in which nobody is named, neither people nor companies. */
export function hideNames<Texts extends TeamTexts>(meeting: Texts): Texts {
  const { speechData, meetingNotes, attached, teamNames, guestName = '' } = meeting;
  const speakers = [...new Set((speechData ?? []).map(({ speaker }) => speaker))];
  const written = (meetingNotes ?? []).map(({ combinedNote }) => plainText(combinedNote ?? ''));
  const names = findNames([...(speechData ?? []).map(({ text }) => text), ...written]);
  for (const name of [...speakers.filter(isNamed), ...teamNames])
    for (const part of name.split(' ')) names.add(bare(part));
  const hide = (text: string) =>
    text.replace(WORD, (word) => (names.has(bare(word)) ? '…' : word)).replace(JOINED, '…');
  const numbers = new Map(
    speakers.map((speaker, place) => [speaker, isNamed(speaker) ? numberedSpeaker(place + 1) : speaker]),
  );
  return {
    ...meeting,
    speechData: (speechData ?? []).map((line) =>
      wasSaid(line) ? { ...line, speaker: numbers.get(line.speaker)!, text: hide(line.text) } : line,
    ),
    meetingNotes: (meetingNotes ?? []).map((note) => {
      const nodes = parseHtml(note.combinedNote ?? '');
      for (const text of DomUtils.filter(isText, nodes)) text.data = hide(text.data);
      return { ...note, combinedNote: note.combinedNote && toHtml(nodes) };
    }),
    attached: attached?.map((document) => ({
      ...document,
      lines: document.lines.map((line) => ({ ...line, text: hide(line.text) })),
    })),
    guestName: numbers.get(guestName) ?? meeting.guestName,
    teamNames: [...teamNames, ...teamNames.flatMap((name) => numbers.get(name) ?? [])],
  };
}
