import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { askForHtml } from './ask-model.ts';
import { ANY_SKILLS, CONVERSATIONS, LEADERSHIP, type Section, SKILLS, toScript } from './conversations.ts';
import { countIn } from './count-in.ts';
import type { Models } from './model-server.ts';
import { namedTopics } from './topics.ts';

/** Job in a prompt: it stands between a word such as "for" and the next that can't belong to it. */
const ROLE =
  /\b(?:for|with|of|interview|interviewing|hire|hiring)\s+(?:(?:with|for|an?|the|our|new|some)\s+)*([\w/+#-]+(?: [\w/+#-]+){0,5}?)(?=\s+(?:interview|screen|position|role|candidate|applicant|job|phone|call|about|cover|with|on|who|and|includ|for)|[.,;:!?]|$)/gi;
const NO_ROLE =
  /^(?:candidates?|applicants?|clients?|compan(?:y|ies)|customers?|people|person|somebody|someone|job|first|second|final|phone|call|script|questions?|headings?|with|for|on)$/i;

/** Whom a talk is with, or for what, which is no topic of its own. */
const NO_TOPIC =
  /\b(?:candidates?|clients?|compan(?:y|ies)|customers?|looking for|managers?|needs?|positions?|search|vacanc(?:y|ies))\b/i;

/** Job that a prompt names, as in "for a software engineer interview" or "to interview beekeepers". */
function roleOf(prompt: string): string | undefined {
  const roles = [...prompt.matchAll(ROLE)].map(([, role = '']) => role).filter((role) => !NO_ROLE.test(role));
  return roles[0]?.replace(/(er|or|ant|ian|ist|yst|nurse)s$/i, '$1');
}

/** Keeps the given number of questions, from every section as long as there are enough. */
function limit(sections: Section[], count: number): Section[] {
  const kept = sections.map(() => 0);
  let left = count;
  for (let round = 0; left > 0 && sections.some(({ lines }) => lines.length > round); round++) {
    for (const [index, { lines }] of sections.entries()) {
      if (left === 0 || lines.length <= round) continue;
      kept[index]!++;
      left--;
    }
  }
  return sections.map(({ heading, lines }, index) => ({ heading, lines: lines.slice(0, kept[index]) }));
}

function skillsFor(prompt: string): string[] {
  const known = SKILLS.find(({ words }) => words.test(prompt))?.lines ?? ANY_SKILLS;
  return LEADERSHIP.words.test(prompt) ? [...known, ...LEADERSHIP.lines] : known;
}

const topicSection = (topic: string): Section => ({
  heading: capitalizeFirstLetter(topic),
  lines: [
    `What is your experience with ${topic}? Ask for an example.`,
    `What would you do differently about ${topic} today?`,
  ],
});

/** Puts a script together from what recruiters talk about; undefined when the prompt names no conversation. */
function composeScript(prompt: string): string | undefined {
  const isJob = SKILLS.some(({ words }) => words.test(prompt));
  const conversation =
    CONVERSATIONS.find(({ words }) => words.test(prompt)) ?? (isJob ? CONVERSATIONS.at(-1) : undefined);
  if (!conversation) return undefined;

  const role = roleOf(prompt);
  const topics = namedTopics(prompt).filter(
    (topic) => topic !== role && !NO_TOPIC.test(topic) && !conversation.words.test(topic),
  );
  const sections = conversation.sections.map(({ heading, lines }) => ({
    heading,
    lines: heading === 'Skills' ? skillsFor(prompt) : lines,
  }));
  // Topics that the prompt names come before the talk about money and next steps.
  sections.splice(-2, 0, ...topics.map(topicSection));

  const count = countIn(prompt, 'questions?');
  const questions = sections.map(({ heading, lines }) => ({
    heading,
    lines: lines.filter((line) => count === undefined || line.includes('?')),
  }));
  const hasHeadings = !/\b(?:without|no) (?:headings|sections|titles)\b/i.test(prompt);
  return toScript(count === undefined ? sections : limit(questions, count), role, hasHeadings);
}

const TASK = `You write the script from which a recruiter holds a conversation: short headings, and under each a list of
what to ask or say, in its order. It fits on one page. The recruiter tells you which conversation it is.`;

/** Writes a page of a script (HTML). Undefined when the prompt names no conversation. */
export async function writeScript(models: Models, prompt: string): Promise<string | undefined> {
  return models.settings.languageModel ? await askForHtml(models, TASK, prompt) : composeScript(prompt);
}
