import { JOB_TITLE } from './job-titles.ts';
import { PEOPLE } from './topics.ts';

/** Words that stand before the name of a job, and aren't part of it. */
const BEFORE =
  /^(?:.*\b(?:about|ad|advert|an?|and|are|as|at|call|calling|chat|experienced|first|five|for|four|from|good|hire|hiring|i|interview(?:ing)?|is|my|new|of|or|our|past|phone|pre-?screen|profile|questions|screen(?:ing)?|some|talk|ten|that|the|their|three|to|two|with|your)\b|.*[,.:;!?()+&–-] ?)\s*(?=\S)/is;
const TITLED = new RegExp(
  `(?<![\\p{L}'’/+#&-])(?:[\\p{L}'’/+#&-]{1,30} ){0,4}(?:${JOB_TITLE.source})(?:(?<=of) \\p{L}+)?`,
  'giu',
);
/** Whoever is interviewed has a job, whatever its name. */
const INTERVIEWED =
  /\b(?:interview|screen)(?:ing)? an? (?<job>[\p{L}-]+(?: [\p{L}-]+){0,3}?)(?= (?:about|and|at|for|from|in|on|who|with)\b|[,.;:!?()]|$)/iu;
const NO_JOB = new RegExp(`^(?:(?:(?:hiring|line) )?manager|(?:.* )?guide|${PEOPLE})s?$`, 'i');

interface NamedJob {
  job: string;
  start: number;
  end: number;
}

/** Prompt for a candidate, whatever their job. */
export const ofCandidate = (prompt: string, job: NamedJob | undefined): string =>
  job ? `${prompt.slice(0, job.start)}candidate${prompt.slice(job.end)}` : prompt;

/** Job that a prompt is about, in the singular, with its place in the prompt. */
export function namedJob(prompt: string): NamedJob | undefined {
  const titled = [...prompt.matchAll(TITLED)].map(({ 0: phrase, index }) => {
    const job = phrase.replace(BEFORE, '');
    return { job, start: index + phrase.length - job.length };
  });
  const match = INTERVIEWED.exec(prompt);
  const interviewed = { job: match?.groups?.job ?? '', start: 0 };
  if (match) interviewed.start = match.index + match[0].length - interviewed.job.length;
  const found = [...titled, interviewed].find(({ job }) => job && !NO_JOB.test(job));
  if (!found) return undefined;
  const { job, start } = found;
  // A prompt that begins with the job has it with a capital.
  const name = start === 0 ? job.replace(/^\p{Lu}(?=\p{Ll})/u, (letter) => letter.toLowerCase()) : job;
  return {
    job: / of /.test(name) ? name : name.replace(/(?<!s)s$/, ''),
    start,
    end: start + job.length,
  };
}
