import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { splitSentences } from '../../texts/html.ts';
import type { Line } from '../../texts/read-document.ts';
import { CELL_END } from '../../texts/read-docx.ts';
import { tracesIn } from '../learning/traces.ts';
import { type Weights, weigh } from '../learning/weights.ts';
import { wordsIn } from './job-pieces.ts';

const JOBS = `accompanist accountant actor actuary adjuster administrator adviser advisor agent ambassador analyst apprentice
  architect artist assembler assessor assistant associate attendant auditor author baker bailiff barber barista bartender
  beautician beekeeper biochemist biologist blacksmith bookkeeper bricklayer broker builder butcher butler buyer caretaker
  carer carpenter cashier caterer chaplain chauffeur chef chemist cleaner clerk coach commissioner composer compositor
  conductor conservator consultant controller cook coordinator copywriter counsel counsellor counselor courier curator
  dancer decorator demonstrator dentist designer developer dietitian director dispatcher driver economist editor educator
  electrician engineer estimator evaluator executive expert farmer fitter florist foreman fundraiser gardener geologist
  goldsmith groundskeeper groundsman guard guide hairdresser handyman headteacher host hostess housekeeper hygienist
  illustrator inspector installer instructor interpreter investigator janitor joiner journalist judge keeper labourer laborer
  lawyer leader lecturer librarian lifeguard locksmith machinist maid manager marketer mason matron mechanic mediator merchandiser
  merchant midwife miller miner modeller moderator musician nanny negotiator notary nurse nutritionist officer operative
  operator optician optometrist organiser organizer organist osteopath painter paralegal paramedic partner patternmaker
  pharmacist photographer physician physicist physiotherapist pianist picker pilot planner plasterer plumber porter postman
  practitioner principal producer professor programmer psychologist psychotherapist publicist purchaser quartermaster ranger
  receptionist recruiter registrar reporter representative researcher roofer saleswoman salesman salesperson scaffolder
  scheduler scientist seamstress secretary shepherd solicitor sommelier specialist statistician steward stockperson storekeeper
  strategist stylist supervisor surgeon surveyor tailor teacher technician technologist telemarketer teller tester therapist
  tiler toolmaker trader trainee trainer translator treasurer trustee tutor underwriter upholsterer vet veterinarian waiter
  waitress warden warehouseman watchmaker weaver welder worker writer`;
/** Words for people who work that also mean something else, and are titles only behind another word: "dog walker". */
const AFTER_OTHERS = 'aide|champion|fellow|hand|head|hero|lead|ninja|owner|president|runner|walker';

/** Words that end up in the titles of jobs rather than in anything else. */
const JOB_TITLE = new RegExp(
  `\\b(?:(?:${JOBS.split(/\s+/).join('|')})s?|head of|(?<=[\\p{L}] )(?:${AFTER_OTHERS})s?)\\b`,
  'iu',
);

/** Words that may be the title of the job that a document describes. */
interface TitleCandidate {
  title: string;
  traces: string[];
}

const [LONGEST_TITLE, MOST_WORDS] = [80, 9];
/** Most characters in which a title is looked for. */
const LONGEST_LOOK = 200;
const LONGEST_SENTENCE = 1000;

/** Genders, hours and terms behind a title. */
const TERMS =
  'all genders|any gender|band|casual|contract|cover|days|fixed|full|grade|hourly|immediate|leave|level|maternity|nights|part|permanent|positions?|posts?|qualified|remote|seasonal|shifts?|starts?|temporary|temp|term|weekends';
const IN_BRACKETS = new RegExp(
  String.raw`\s*\((?:(?:[dfhmwx])(?:[/|, ]+[dfhmwx])*|[\d –-]+%|[^)]*\b(?:${TERMS})\b[^)]*)\)`,
  'gi',
);
const PRAISE =
  /^(?:(?:another|dynamic|experienced|friendly|full-time|good|great|motivated|new|part-time|passionate|proper|qualified|reliable|skilled|talented|versatile)(?:,| and)? )+/i;
const LEAD =
  /^(?:(?:hiring|vacancy|wanted|(?:we['’]re|we are) hiring|job description|position of|post of|role of)\b[:\s–-]*(?:for )?(?:an? )?)+/i;
const TAIL = /s? (?:needed|required|wanted)\b.*$/i;

/** Title without what else stands in its line: "Forklift Driver" of "FORKLIFT DRIVER - NIGHTS". */
export function cleanTitle(text: string): string {
  const [title = '', field = ''] = text
    .slice(0, LONGEST_LOOK)
    .replace(LEAD, '')
    .replace(TAIL, '')
    .replace(IN_BRACKETS, '')
    .replace(/["“”!.]+$|^["“]/g, '')
    .split(/(?=, | [–|-] )(?![^(]*\))/);
  // What follows a dash is a field of work, or else terms: "Chef de Partie – Pastry".
  const isField =
    /^ [–-] \p{L}/u.test(field) &&
    wordsIn(field) <= 4 &&
    !new RegExp(String.raw`\d|\b(?:${TERMS})\b`, 'i').test(field);
  const all = (title + (isField ? field : '')).trim().replace(PRAISE, '');
  if (all !== all.toUpperCase()) return capitalizeFirstLetter(all);
  return all.toLowerCase().replace(/(?<![\p{L}'’])\p{L}/gu, (letter) => letter.toUpperCase());
}

/** Words that end what can be part of a title, to its left. */
const BEFORE =
  /^(?:.*\b(?:a|an|and|another|any|are|as|be|called|find|for|hire|hiring|is|join|like|need|needs|new|next|of|one|our|please|recruit|requires?|seeks?|short|some|the|this|to|wanted|with|your)\b[:\s]+|.*[.,:;!?("“] ?)(?=\S)/is;
const IN_SENTENCE = new RegExp(
  String.raw`(?:[\p{L}'’/&-]+ ){0,4}(?:${JOB_TITLE.source.replaceAll(String.raw`\b`, '')})(?![\p{L}])(?: of \p{Lu}\p{L}+)?`,
  'giu',
);

/** Finds what may be the title: short lines, what stands behind labels, and phrases that end as titles do. */
export function findTitles(lines: Line[]): TitleCandidate[] {
  const text = lines.map((line) => line.text.toLowerCase()).join('\n');
  /** How often words stand in the text, up to three times. */
  const countOf = (words: string) => text.split(words.toLowerCase(), 4).length - 1;
  const found: TitleCandidate[] = [];
  const add = (words: string, place: number, form: string, traces: string[]) => {
    const title = cleanTitle(words);
    if (!/\p{L}{3}/u.test(title) || /[.:] | of$/i.test(title)) return;
    if (title.length > LONGEST_TITLE || wordsIn(title) > MOST_WORDS) return;
    const [main = ''] = title.split(/ [–-] |, | \(/);
    const end = JOB_TITLE.test(main.split(' ').at(-1)!) ? 'ends' : JOB_TITLE.test(title) ? 'has' : 'lacks';
    const signs = [
      `${end} job`,
      `at ${Math.min(8, place)}`,
      `times ${countOf(title)}`,
      `length ${wordsIn(title)}`,
    ];
    found.push({
      title,
      traces: [
        ...tracesIn(title, 'own: '),
        ...traces,
        `as ${form}`,
        ...signs.flatMap((sign) => [sign, `${form}, ${sign}`]),
      ],
    });
  };
  for (const [place, { text: words, isItem, isHeading }] of lines.entries()) {
    const cells = words.split(CELL_END);
    const [, label = '', value = ''] =
      cells.length > 1 ? ['', ...cells] : (/^([^:]{2,40}?)(?::| -) (.+)$/.exec(words) ?? []);
    if (!isItem) add(cells[0]!, place, 'line', isHeading ? ['marked'] : []);
    if (value) add(value, place, 'value', tracesIn(label, 'label: '));
    for (const sentence of splitSentences(words).filter(({ length }) => length <= LONGEST_SENTENCE))
      for (const { 0: phrase, index } of sentence.matchAll(IN_SENTENCE)) {
        const title = phrase.replace(BEFORE, '').replace(/^(?:\p{Ll}\S* )+(?=\p{Lu})/u, '');
        const end = index + phrase.length;
        const start = end - title.length;
        add(title, place, 'phrase', [
          ...tracesIn(sentence.slice(0, start).split(' ').slice(-5).join(' '), 'before: '),
          ...tracesIn(sentence.slice(end).split(' ').slice(0, 4).join(' '), 'after: '),
        ]);
      }
  }
  return found;
}

/** Least chance of a title that is named. */
const LEAST_SURE = 0.2;

/** Title of the job that a document describes. Empty where it isn't clear. */
export function chooseTitle(lines: Line[], titles: Weights): string {
  const sure = findTitles(lines)
    .map(({ title, traces }) => ({ title, chance: weigh(titles, traces)[0]! }))
    .filter(({ chance }) => chance > LEAST_SURE)
    .toSorted((a, b) => b.chance - a.chance);
  const best = sure[0]?.title ?? '';
  // "Chef de Partie – Pastry" says more than "Chef".
  const isMore = (title: string) => {
    const at = title.indexOf(best);
    return at === 0 || (at > 0 && /^(?:(?:\p{Lu}\S*|&|and|of) )+$/u.test(title.slice(0, at)));
  };
  return sure.reduce((all, { title }) => (title.length > all.length && isMore(title) ? title : all), best);
}
