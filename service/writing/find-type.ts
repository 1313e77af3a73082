import { letOthersWork } from '../server/let-others-work.ts';
import { askModel } from './ask-model.ts';
import { plainText } from './html.ts';
import { ModelFailure, type Models } from './model-server.ts';
import { type MeetingTexts, speechOf, transcriptText } from './passages.ts';
import { tellingWords } from './telling-words.ts';

/** Type of meetings, with the words of its notes and its script. */
interface TypeWords {
  name: string;
  words: string;
}

/** Type that fits, by its place in the list, and how sure that is in percent. */
interface FoundType {
  index: number;
  percent: number;
}

/** Fewest topics that a meeting shares with its type, and least certainty. */
const [FEWEST_TOPICS, LEAST_PERCENT] = [3, 60];

/** Finds the type with the most topics of the meeting, apart from those that most types have. */
async function compareTopics(types: TypeWords[], meeting: string): Promise<FoundType | undefined> {
  const said = tellingWords(meeting);
  const all: Set<string>[] = [];
  const counts = new Map<string, number>();
  for (const { name, words } of types) {
    await letOthersWork();
    const topics = tellingWords(`${name} ${words}`);
    for (const topic of topics) counts.set(topic, (counts.get(topic) ?? 0) + 1);
    all.push(topics);
  }
  const isTelling = (topic: string) => counts.get(topic)! <= types.length / 2;
  const scores: { index: number; score: number }[] = [];
  for (const [index, topics] of all.entries()) {
    await letOthersWork();
    const telling = [...topics].filter(isTelling);
    const shared = telling.filter((topic) => said.has(topic)).length;
    scores.push({ index, score: shared < FEWEST_TOPICS ? 0 : shared / Math.sqrt(telling.length) });
  }
  const [best, ...others] = scores.sort((a, b) => b.score - a.score);
  if (!best?.score) return undefined;
  // Compared with all others, as teams have types that hardly differ.
  const average = others.reduce((sum, { score }) => sum + score, 0) / Math.max(others.length, 1);
  const percent = Math.round((100 * best.score) / (best.score + average));
  return percent < LEAST_PERCENT ? undefined : { index: best.index, percent };
}

const TASK = `You file a recruiter's meeting under the type that it belongs to. <types> lists them by number, each with what
its notes are about. Answer with the number of the type and how sure you are, such as "2, 90%", and with 0 when none fits.`;

/** Finds the type that a meeting belongs to by what was said and typed; undefined when none stands out. */
export async function findTypeOf(
  models: Models,
  types: TypeWords[],
  meeting: MeetingTexts,
): Promise<FoundType | undefined> {
  const typed = (meeting.meetingNotes ?? []).map(({ manualNote }) => plainText(manualNote ?? '')).join('\n');
  const said = speechOf(meeting).map(({ text }) => text);
  if (types.length === 0 || !`${typed}${said}`.trim()) return undefined;
  if (models.settings.languageModel) {
    try {
      const list = types.map(({ name, words }, index) => `${index + 1}. ${name}: ${words}`).join('\n');
      const material = { types: list, transcript: transcriptText(meeting), typed };
      const [, number, percent] = /(\d+)(?:\D+(\d+))?/.exec(await askModel(models, TASK, material)) ?? [];
      const index = Number(number ?? 0) - 1;
      return types[index] && { index, percent: Math.min(Number(percent ?? LEAST_PERCENT), 100) };
    } catch (error) {
      // A model that is away is asked again later.
      if (!(error instanceof ModelFailure) || error.isPassing) throw error;
    }
  }
  return compareTopics(types, [typed, ...said].join('\n'));
}
