import { JOB_TITLE } from '../reading/job-titles.ts';

/** What stands before a job in a prompt: "Interview with a …", "hire two …". */
const BEFORE =
  '(?:\\b(?:as|for|hir(?:e|ing)|interview(?:ing)?|of|screen(?:ing)?|with)\\s+|^\\W*|[,:–]\\s+)(?:(?:an?|another|experienced|first|five|four|good|new|our|some|ten|the|their|three|two|with|for)\\s+)*';
/** Words with which a job's name is over. */
const AFTER =
  '(?=\\s+(?:about|after|and|at|based|because|before|call|candidate|applicant|cover|during|for|from|in|includ|interview|job|near|on|phone|position|role|screen|so|starting|that|this|to|today|tomorrow|tonight|vacanc|video|where|which|who|whose|with|without)|[.,;:!?()–]|$)';
const JOB = new RegExp(`${BEFORE}(?<job>[\\w/+#&’'-]+(?: [\\w/+#&’'-]+){0,4}?)${AFTER}`, 'gi');

/** Names of what isn't a job, though an interview is for it or with it. */
const NO_JOB =
  /\b(?:applicants?|calls?|candidates?|clients?|colleagues?|compan(?:y|ies)|customers?|employers?|guests?|headings?|interviews?|jobs?|managers? (?:and|or)|people|persons?|phone|positions?|questions?|roles?|scripts?|somebody|someone|them|vacanc(?:y|ies))$|^(?:her|him|his|it|me|my|that|this|us|you)\b/i;

/** Job that a prompt is about, in the singular, with its place in the prompt. */
export function namedJob(prompt: string): { job: string; start: number; end: number } | undefined {
  const found = [...prompt.matchAll(JOB)].flatMap(({ 0: all, index, groups }) => {
    const name = groups!.job!;
    const end = index + all.length;
    return NO_JOB.test(name)
      ? []
      : [{ name, start: end - name.length, end, before: all.slice(0, -name.length) }];
  });
  // Whoever is interviewed has a job, whatever its name.
  const isInterviewed = ({ before }: { before: string }) =>
    /\b(?:interview|screen)\w*\b.*\ban?\s+$/i.test(before);
  const best = found.find(({ name }) => JOB_TITLE.test(name)) ?? found.find(isInterviewed);
  if (!best) return undefined;
  const { start, end } = best;
  // A prompt that begins with the job has it with a capital.
  const name =
    start === 0 ? best.name.replace(/^\p{Lu}(?=\p{Ll})/u, (letter) => letter.toLowerCase()) : best.name;
  return { job: name.replace(/(er|or|[ae]nt|ian|ist|yst|nurse|[ai]ve)s$/i, '$1'), start, end };
}
