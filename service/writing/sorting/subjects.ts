import { NUMBER_WORD } from '../amounts/numbers.ts';

/** People with whom recruiters talk. */
export const SIDES = ['candidate', 'client', 'reference'] as const;
export type Side = (typeof SIDES)[number];

/** Subject that people talk about with recruiters. */
interface Subject {
  label: string;
  /** Whose talks it belongs to. Without it, everybody speaks of it. */
  side?: Side;
  /** Names by which documents ask for it, parted by commas. */
  names: string;
}

/**
 * What people talk about with recruiters, in the order in which a summary names it. Notes, fields, letters and the chat
 * recognise it by the marked talks in `talks` and the marked categories in `categories`: see `marked.ts`.
 */
export const SUBJECTS = [
  {
    label: 'Position',
    side: 'client',
    names:
      'position, open position, vacancy, role, job, tasks, duties, responsibilities, reason for the opening, hiring needs',
  },
  { label: 'Team and company', side: 'client', names: 'team, company' },
  {
    label: 'Requirements',
    side: 'client',
    names: 'requirements, must-have requirements, must-haves, nice to haves, criteria, ideal',
  },
  {
    label: 'Current job',
    side: 'candidate',
    names: 'current role, current job, current position, experience, background, team',
  },
  {
    label: 'Career',
    side: 'candidate',
    names: 'career, work history, track record, experience, background, previous roles',
  },
  {
    label: 'Skills',
    side: 'candidate',
    names: 'skills, key skills, tools, languages, tech stack, abilities, experience',
  },
  {
    label: 'Qualifications',
    side: 'candidate',
    names: 'qualifications, education, certificates, licences, degrees, training',
  },
  {
    label: 'Results',
    side: 'candidate',
    names: 'results, achievements, key achievements, successes, projects, experience',
  },
  {
    label: 'Motivation',
    side: 'candidate',
    names: 'motivation, reasons, reason for leaving, reason for change, goals, interests, wishes',
  },
  { label: 'Working together', side: 'reference', names: 'relationship, working relationship, connection' },
  { label: 'Strengths', side: 'reference', names: 'strengths, key strengths, qualities, good sides' },
  {
    label: 'Weaknesses',
    side: 'reference',
    names: 'weaknesses, concerns, development areas, areas for improvement, weak sides',
  },
  { label: 'Reason for leaving', side: 'reference', names: 'reason for leaving' },
  {
    label: 'Would work together again',
    side: 'reference',
    names: 'recommendation, verdict, rehire, hire again',
  },
  { label: 'Advice', side: 'reference', names: 'advice, management tips, tips' },
  {
    label: 'Salary',
    names: `salary, desired salary, expected salary, salary expectation, salary range, pay, pay range, compensation,
      expected compensation, wage, rate, day rate, remuneration`,
  },
  { label: 'Notice period', side: 'candidate', names: 'notice period, notice' },
  {
    label: 'Availability',
    names:
      'availability, start date, starting date, start, earliest start, available from, earliest start date, timeline',
  },
  {
    label: 'Place of work',
    names: 'location, place of work, relocation, remote work, home office, commute, work location, travel',
  },
  { label: 'Working hours', names: 'hours, working hours, working time, shifts, part time, full time' },
  {
    label: 'Other talks',
    side: 'candidate',
    names: 'other talks, other offers, other interviews, other processes, competing offers',
  },
  {
    label: 'To bear in mind',
    side: 'candidate',
    names: 'restrictions, constraints, visa, visa status, work permit, right to work',
  },
  { label: 'Our terms', side: 'client', names: 'terms, fee, agency terms, guarantee' },
  { label: 'Job on offer', side: 'candidate', names: 'job on offer' },
  {
    label: 'Process',
    names: 'process, hiring process, interview process, interview rounds, interviews, steps',
  },
  {
    label: 'Next steps',
    names: 'next steps, action items, to-dos, follow up, what happens next, actions',
  },
  { label: 'Small talk', names: '' },
] as const satisfies Subject[];

export type Label = (typeof SUBJECTS)[number]['label'];

/** Place of a subject in `SUBJECTS`. */
export const subjectAt = (wanted: Label): number => SUBJECTS.findIndex(({ label }) => label === wanted);

/** Subjects that belong to each side. */
export const OF_SIDES = SIDES.map((side) =>
  [...SUBJECTS.keys()].filter((place) => 'side' in SUBJECTS[place]! && SUBJECTS[place].side === side),
);

const toPlaces = (kin: [Label, Label[]][]) =>
  kin.map(([label, others]) => [subjectAt(label), others.map(subjectAt)] as const);

/** Subjects that tell of each other: who asks for the first one also hears of the others. */
const kinOf = new Map(
  toPlaces([
    ['Skills', ['Current job', 'Career', 'Results', 'Qualifications', 'Requirements']],
    ['Current job', ['Career', 'Skills', 'Results']],
    ['Career', ['Current job', 'Skills', 'Results', 'Qualifications']],
    ['Notice period', ['Availability']],
    ['Availability', ['Notice period']],
    ['Position', ['Job on offer']],
    ['Job on offer', ['Position']],
  ]),
);

/** How much a subject counts that only tells of the one that was asked for. */
const WEIGHT_OF_KIN = 0.3;

/** Subjects with those that tell of them, each with how much it counts. */
export function withKin(subjects: number[]): Map<number, number> {
  const kin = subjects.flatMap((subject) => kinOf.get(subject) ?? []);
  return new Map([
    ...kin.map((subject) => [subject, WEIGHT_OF_KIN] as const),
    ...subjects.map((subject) => [subject, 1] as const),
  ]);
}

/** What a summary begins with: who somebody is, or what the talk is about. */
export const MAIN_SUBJECTS = [subjectAt('Current job'), subjectAt('Position'), subjectAt('Working together')];

/** Words of a name that only tell how the answer should look, or whose it is. */
const FORM = new RegExp(
  `\\b(?:(?:${NUMBER_WORD}|\\d+) (?:short )?sentences?|about|an?|candidates?|clients?|contacts?|for|guests?|her|his|in|my|of|on|our|overview|participants?|recipients?|short|summary|the|their|what|your)\\b|['’]s\\b`,
  'gi',
);

/** What a name asks for, whatever its form, order and number: "their reasons for leaving" is "leaving reason". */
export const bareName = (name: string) =>
  (
    name
      .toLowerCase()
      .replace(FORM, ' ')
      .match(/[\p{L}\p{N}]+/gu) ?? []
  )
    .map((word) => word.replace(/s$/, ''))
    .sort()
    .join(' ');

const NAMES = SUBJECTS.map(({ names }) => new Set(names.split(',').map(bareName).filter(Boolean)));

/** What a summary may be of, so that it tells who somebody is or what a talk was about. */
const WHOLE = new Set(['', 'call', 'conversation', 'interview', 'meeting', 'profile', 'talk']);

/** Whether a text asks for a summary of all. */
export const isSummary = (text: string) =>
  /\b(?:overview|profile|summary)\b/i.test(text) && WHOLE.has(bareName(text));

/** Subjects that a text names, and says nothing besides: "agreed salary" is not the salary that somebody wants. */
export function namedSubjects(text: string): Set<number> {
  const name = bareName(text);
  return new Set(NAMES.flatMap((names, place) => (names.has(name) ? [place] : [])));
}
