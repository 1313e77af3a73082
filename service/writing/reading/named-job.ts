import { JOB_TITLE } from './job-titles.ts';
import { asksNothing } from './missing-words.ts';
import { type Prompt, UNDERSTOOD } from './prompt.ts';

const NAMES = `(?:${JOB_TITLE.source}|\\bc[efimot]os?\\b)`;
const TITLE = new RegExp(`${NAMES}(?:(?<=of) \\p{L}+| ${NAMES})*`, 'giu');
/** Words that stand before a job's name, and those within names that say nothing elsewhere: "office manager". */
const [BEFORE, WITHIN] = [
  /^(?:ads?|adverts?|experienced|offer|profile|reference|rejection)$/i,
  /^(?:bank|business|client|customer|document|general|hospital|hotel|office|personal|restaurant|school|shop|staff|team|video)$/i,
];

/** Takes out the name of the job that a prompt is about, and gives it in the singular. */
export function takeJob(prompt: Prompt): string | undefined {
  for (const { 0: title, index } of prompt.rest.matchAll(TITLE)) {
    // "With the first shift, the supervisor and the dress code"
    if (/(?:,|\band) the $/i.test(prompt.rest.slice(0, index))) continue;
    const [before = ''] = /(?:[\p{L}'’/+#&-]+ ){0,4}$/u.exec(prompt.rest.slice(0, index)) ?? [];
    const words = before.split(' ').slice(0, -1);
    const start = words.findLastIndex(
      (word) => !WITHIN.test(word) && (BEFORE.test(word) || asksNothing(word)),
    );
    const job = [...words.slice(start + 1), title].join(' ');
    // "They were runner-up" names no job, "food runner" does.
    if (job.split(' ').every(asksNothing) || !new RegExp(NAMES, 'iu').test(job)) continue;
    const place = index + title.length - job.length;
    prompt.put(UNDERSTOOD, place, job.length);
    // A prompt that begins with the job has it with a capital.
    const name = place === 0 ? job.replace(/^\p{Lu}(?=\p{Ll})/u, (letter) => letter.toLowerCase()) : job;
    return / of /.test(name) ? name : name.replace(/(?<!s)s$/, '');
  }
  return undefined;
}
