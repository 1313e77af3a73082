import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { splitSentences } from './html.ts';
import { partOf } from './job-headings.ts';
import { JOB_TITLE } from './job-titles.ts';
import type { Line } from './read-document.ts';

/** Labels behind which other people's positions stand. */
const OF_OTHERS = /\b(?:accountable|contact|manage[rs]|report\w*|responsible|supervis\w+|team)\b/i;

const TITLE_LABEL =
  /^(?:(?:job|position|post|role|vacancy)(?: title)?|job description|role profile|title)\s*(?:[:–|]|-(?= ))\s*/i;
/** Line below which a title stands. */
const TITLE_ABOVE =
  /^(?:job|position|role) (?:description|profile|specification)$|^vacancy$|\b(?:(?:position|post|role) of(?: an?)?|looking for an?)$/i;
const NO_NAME = /^(?:contract|fixed|full|part|permanent|temporary)\b|\d/i;
/** What stands before a job's title in a sentence, and behind it. */
const SOUGHT =
  /\b(?:(?:are|['’]re) after|hiring(?! (?:manager|team))|join (?:our team|us)|(?:job|position|role) is|looking for|looking to (?:appoint|hire|recruit)|needs?|recruiting|seek(?:s|ing)?|vacancy for|wanted)\b:?(?: (?:an?|as|for|our(?: next)?|the|your next)\b)* /i;
const NEEDED = /^(.{3,60}?)s? (?:needed|required|wanted)\b/i;
const AFTER_TITLE =
  /(?:[.!?;:]| (?:at|for|in|asap|immediately|near|now|on|starting|to|urgently|who|with)\b).*$/s;
const PRAISE =
  /^(?:(?:dynamic|experienced|friendly|full-time|great|motivated|new|part-time|passionate|qualified|reliable|skilled|talented|versatile)(?:,| and)? )+/i;
/** Genders, hours and terms behind a title. */
const TITLE_ENDS =
  /\s*\((?:(?:[dfhmwx]|all genders)(?:[/|, ]+[dfhmwx])*|[\d –-]+%|(?:band|fixed|full|grade|part|permanent|temporary)\b[^)]*)\)/gi;
const [LONGEST_TITLE, MOST_LINES_BEFORE_TITLE] = [80, 8];

/** Title without what else stands in its line: "Forklift Driver" of "FORKLIFT DRIVER - NIGHTS". */
export function cleanTitle(text: string): string {
  const words = text
    .replace(/^(?:position|post) of (?:an? )?/i, '')
    .replace(TITLE_ENDS, '')
    .replace(/[!.]$/, '')
    .trim();
  const parts = words.split(/(?=, | [–|-] )(?![^(]*\))/);
  const last = parts.findLastIndex((part) => JOB_TITLE.test(part));
  const title = parts
    .slice(0, last + 1 || 1)
    .join('')
    .replace(PRAISE, '');
  const isLoud = title === title.toUpperCase();
  return capitalizeFirstLetter(
    isLoud ? title.toLowerCase().replace(/(?<![\p{L}'’])\p{L}/gu, (letter) => letter.toUpperCase()) : title,
  );
}

/** Title that a sentence names, as in "We're looking for a friendly Dental Nurse to join our practice". */
export function titleIn(sentence: string): string | undefined {
  const [lead] = SOUGHT.exec(sentence) ?? [];
  const words = lead ? sentence.slice(sentence.indexOf(lead) + lead.length) : NEEDED.exec(sentence)?.[1];
  const title = words?.replace(AFTER_TITLE, '').replace(/^(?:\p{Ll}[\p{L}-]*,? )+(?=\p{Lu})/u, '');
  return title && JOB_TITLE.test(title) && title.length <= LONGEST_TITLE ? title : undefined;
}

/** Title of a job: what is labelled as such, or else the first line or sentence that names a job. */
export function findTitle(lines: Line[], subjects: string[]): string {
  const labelled = lines
    .flatMap(({ text }, index) => {
      if (TITLE_LABEL.test(text)) return [text.replace(TITLE_LABEL, '')];
      const next = lines[index + 1];
      const couldBe = next && !next.isItem && !/[:|]|[.?,;]$/.test(next.text) && !partOf(next.text);
      return couldBe && TITLE_ABOVE.test(text) ? [next.text] : [];
    })
    .find(
      (text) =>
        text.length <= LONGEST_TITLE && /^\p{L}/u.test(text) && !NO_NAME.test(text.replace(TITLE_ENDS, '')),
    );
  const isTitle = (text: string) =>
    text.length <= LONGEST_TITLE &&
    JOB_TITLE.test(text) &&
    !/[@|]|[.?,;]$|^(?:about|our|the|this|your)\b/i.test(text) &&
    !partOf(text);
  const first = lines
    .slice(0, MOST_LINES_BEFORE_TITLE)
    .filter(({ text, isItem }) => !isItem && !/^[^:]{1,30}:/.test(text) && !SOUGHT.test(text))
    // "HGV Technician | Nights | Daventry"
    .map(({ text }) => (NEEDED.exec(text)?.[1] ?? text).replace(/ \|.*/, ''));
  // "The gig: Customer Happiness Hero"
  const playful = lines.flatMap(({ text }) => {
    const [, label = '', words = ''] = /^([^:]{2,30}): (.{3,60})$/.exec(text) ?? [];
    return label && !OF_OTHERS.test(label) && !partOf(label) && !SOUGHT.test(words) ? [words] : [];
  });
  const named = () =>
    lines
      .flatMap(({ text }) => splitSentences(text))
      .map(titleIn)
      .find(Boolean);
  return cleanTitle(labelled ?? [...subjects, ...first, ...playful].find(isTitle) ?? named() ?? '');
}
