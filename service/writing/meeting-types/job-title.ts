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
const JOB = String.raw`(?:(?:${JOBS.split(/\s+/).join('|')})s?|head of|(?<=\p{L} )(?:${AFTER_OTHERS})s?)(?!\p{L})`;
const JOB_TITLE = new RegExp(String.raw`(?<!\p{L})${JOB}`, 'iu');

/** Words that may be the title of the job that a document describes. */
interface TitleCandidate {
  title: string;
  traces: string[];
}

const [LONGEST_TITLE, MOST_WORDS] = [80, 9];
/** Most characters in which a title is looked for. */
const LONGEST_LOOK = 200;
const LONGEST_SENTENCE = 1000;

/** Genders, hours and terms behind a title: "FORKLIFT DRIVER - NIGHTS". A field of work is none: "Chef de Partie – Pastry". */
const TERMS =
  /(?: ?\(|,| [–-] )(?:[dfhmwx](?:[/|, ]+[dfhmwx])*|[^()]*(?:\d|\b(?:all genders|any gender|band|casual|contract|cover|days|fixed|full|grade|hourly|immediate|leave|level|maternity|nights|part|permanent|positions?|posts?|qualified|remote|seasonal|shifts?|starts?|temporary|temp|term|weekends)\b)[^()]*)(?:\)|$)/gi;
const PRAISE =
  /^(?:(?:another|dynamic|experienced|friendly|full-time|good|great|motivated|new|part-time|passionate|proper|qualified|reliable|skilled|talented|versatile)(?:,| and)? )+/i;
const LEAD =
  /^(?:.*\b(?:hiring|looking for|needs?|requires?|seeks?)|vacancy|wanted|job description|(?:position|post|role) of)\b[:\s–-]*(?:for )?(?:an? )?/i;
const TAIL = /s? (?:needed|required|wanted)\b.*$/i;

/** Title without what else stands in its line. */
export function cleanTitle(text: string): string {
  const [title = ''] = text
    .slice(0, LONGEST_LOOK)
    .replace(LEAD, '')
    .replace(TAIL, '')
    .replace(TERMS, '')
    .replace(/["“”!.]+$|^["“]/g, '')
    .replace(PRAISE, '')
    .split(/, (?![^(]*\))/);
  if (title !== title.toUpperCase()) return capitalizeFirstLetter(title);
  return title.toLowerCase().replace(/(?<![\p{L}'’])\p{L}/gu, (letter) => letter.toUpperCase());
}

/** Words that are no part of a title. */
const AROUND =
  'a|an|and|another|any|are|as|be|called|find|for|hire|hiring|is|join|like|need|needs|new|next|of|one|our|please|recruit|requires?|seeks?|short|some|the|this|to|wanted|with|your';
const IN_SENTENCE = new RegExp(
  String.raw`(?<!\p{L})(?:(?!(?:${AROUND}) )[\p{L}'’/&-]+ ){0,4}${JOB}(?: of \p{Lu}\p{L}+)?`,
  'giu',
);

/** Finds what may be the title: short lines, what stands behind labels, and phrases that end as titles do. */
export function findTitles(lines: Line[]): TitleCandidate[] {
  const found: TitleCandidate[] = [];
  const add = (words: string, place: number, form: string, traces: string[] = []) => {
    const title = cleanTitle(words);
    if (!/\p{L}{3}/u.test(title) || /[.:] | of$/i.test(title)) return;
    if (title.length > LONGEST_TITLE || wordsIn(title) > MOST_WORDS) return;
    const signs = [
      JOB_TITLE.test(title) ? 'has job' : 'lacks job',
      `at ${Math.min(8, place)}`,
      `length ${wordsIn(title)}`,
    ];
    const all = signs.flatMap((sign) => [sign, `${form}, ${sign}`]);
    found.push({ title, traces: [...tracesIn(title, 'own: '), ...traces, `as ${form}`, ...all] });
  };
  for (const [place, { text, isItem }] of lines.entries()) {
    const cells = text.split(CELL_END);
    const [, label = '', value = ''] =
      cells.length > 1 ? ['', ...cells] : (/^([^:]{2,40}?)(?::| -) (.+)$/.exec(text) ?? []);
    if (!isItem) add(cells[0]!, place, 'line');
    if (value) add(value, place, 'value', tracesIn(label, 'label: '));
    for (const sentence of splitSentences(text).filter(({ length }) => length <= LONGEST_SENTENCE))
      for (const { 0: phrase, index } of sentence.matchAll(IN_SENTENCE)) {
        const title = phrase.replace(/^(?:\p{Ll}\S* )+(?=\p{Lu})/u, '');
        const before = sentence.slice(0, index + phrase.length - title.length).split(' ');
        add(title, place, 'phrase', tracesIn(before.slice(-5).join(' '), 'before: '));
      }
  }
  return found;
}

/** Least chance of a title that is named. */
const LEAST_SURE = 0.2;

/** Title of the job that a document describes. Empty where it isn't clear. */
export function chooseTitle(lines: Line[], titles: Weights): string {
  const all = findTitles(lines)
    .map(({ title, traces }) => ({ title, chance: weigh(titles, traces)[0]! }))
    .toSorted((a, b) => b.chance - a.chance);
  const most = all[0]?.chance ?? 0;
  if (most <= LEAST_SURE) return '';
  // "Chef de Partie – Pastry" says more than "Chef", and "Chef for our kitchen" doesn't.
  const isMore = (title: string, other: string) =>
    title.includes(other) && !/ (?!and |of )\p{Ll}/u.test(title.replace(other, ''));
  return all
    .filter(({ chance }) => chance > most / 2)
    .map(({ title }) => title)
    .reduce((best, title) => (isMore(title, best) ? title : best));
}
