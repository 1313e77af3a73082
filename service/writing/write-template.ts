import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { askForHtml } from './ask-model.ts';
import { asList, escapeHtml } from './html.ts';
import type { Models } from './model-server.ts';
import { namedTopics } from './topics.ts';

/** Document in two parts. Topics that a prompt names go between them. */
interface Outline {
  words: RegExp;
  before: string;
  after?: string;
}

const p = (...lines: string[]) => lines.map((line) => `<p>${line}</p>`).join('');
const GREETING = '<p>Hi [First name],</p>';
const GOODBYE = '<p>Kind regards,<br>[My name]</p>';

/** Kinds of documents; a prompt means the first whose words it holds. Square brackets are filled after a meeting. */
const OUTLINES: Outline[] = [
  {
    words: /\b(?:thank\w*)\b/i,
    before:
      GREETING + p('Thank you for taking the time to speak with me on [Date]. [Summary of the conversation]'),
    after:
      p('This is what happens next: [Next steps]', 'If you have any questions, just reply to this email.') +
      GOODBYE,
  },
  {
    words: /\b(?:reject\w*|declin\w*|turn(?:ing)? down)\b/i,
    before:
      GREETING +
      p(
        'Thank you for the open conversation on [Date].',
        'We have decided to go on with other candidates. What spoke for you: [Strengths]. What this position needs more of: [Missing requirements]',
      ),
    after: p('I would like to stay in touch and write to you when a position fits better.') + GOODBYE,
  },
  {
    words: /\b(?:job (?:ads?|advert\w*|posts?|postings?|descriptions?)|vacanc\w+)\b/i,
    before:
      '<h2>[Name of the position]</h2><p>[About the company]</p><h3>What You Will Do</h3><p>[Responsibilities]</p><h3>What You Bring</h3><p>[Must-have requirements]</p>',
    after:
      '<h3>What We Offer</h3><p>[Salary range]</p><p>[Place of work]</p><p>Write to [My name] to learn more.</p>',
  },
  {
    words: /\b(?:offers?)\b/i,
    before:
      GREETING +
      p('We would love to have you on the team. This is what we offer:') +
      asList(['Position: [Name of the position]', 'Salary: [Agreed salary]', 'Start: [Start date]']),
    after: p('Please let me know by [Date of the decision] whether you accept.') + GOODBYE,
  },
  {
    words: /\b(?:invit\w*|confirm\w*|schedul\w*)\b/i,
    before:
      GREETING +
      p('I would like to invite you to the next interview. This is how it goes: [Interview process]'),
    after: p('Do let me know if the time does not suit you.') + GOODBYE,
  },
  {
    words: /\b(?:references?)\b/i,
    before:
      '<h2>Reference for [Name of the candidate]</h2><p>[Working relationship]</p><h3>Strengths</h3><p>[Strengths]</p><h3>Weaknesses</h3><p>[Weaknesses]</p>',
    after: '<h3>Would They Hire Them Again?</h3><p>[Recommendation]</p>',
  },
  {
    words: /\b(?:client|project|search|status|progress)\b.*\b(?:updates?|reports?)\b|\bstatus\b/i,
    before:
      GREETING +
      p('Here is where we stand with the search for [Name of the position].', '[Summary of the progress]'),
    after: p('What I need from you: [Open questions]', 'Next steps: [Next steps]') + GOODBYE,
  },
  {
    words: /\b(?:submittals?|submissions?|profiles?|present\w*|candidates?|cv|résumés?|resumes?)\b/i,
    before:
      '<h2>[Name of the candidate]</h2><p>[Summary of the candidate]</p><h3>Experience</h3><p>[Experience]</p><h3>Motivation</h3><p>[Motivation]</p>',
    after: '<h3>Salary and Availability</h3><p>[Salary expectation]</p><p>[Notice period and start date]</p>',
  },
  {
    words: /\b(?:follow-?up|recap|summar\w+|minutes|notes|e-?mails?|letters?|messages?)\b/i,
    before: GREETING + p('Thank you for our conversation on [Date]. [Summary of the conversation]'),
    after: p('What we agreed on: [Next steps]') + GOODBYE,
  },
];

/** Puts a template together from its usual parts; undefined when the prompt names no kind of document. */
function composeTemplate(prompt: string): string | undefined {
  const outline = OUTLINES.find(({ words }) => words.test(prompt));
  if (!outline) return undefined;
  const { words, before, after = '' } = outline;
  const isLetter = before.startsWith(GREETING);
  const parts = namedTopics(prompt)
    .filter((topic) => !words.test(topic))
    .map((topic) => escapeHtml(capitalizeFirstLetter(topic.replace(/[[\]]/g, ''))))
    .filter((heading) => !`${before}${after}`.includes(`[${heading}]`))
    .map((heading) => {
      return isLetter ? `<p>${heading}: [${heading}]</p>` : `<h3>${heading}</h3><p>[${heading}]</p>`;
    });
  return before + parts.join('') + after;
}

/** Words that tell a model what a template is. */
export const TEMPLATE_WORDS = `A template holds the words that are the same after every meeting. Whatever differs from one
meeting to the next stands in square brackets, as a short request for it, such as [First name] or [Next steps in two
sentences]. Answer with the template as HTML.`;

/** A follow-up template (HTML) for a prompt; undefined when it names no kind of document. */
export async function writeTemplate(models: Models, prompt: string): Promise<string | undefined> {
  if (!models.settings.languageModel) return composeTemplate(prompt);
  const task = `You write the template of a document that a recruiter sends after a meeting. ${TEMPLATE_WORDS}`;
  return askForHtml(models, task, prompt);
}
