import { askModel } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import { plainText } from '../../texts/html.ts';
import { type MeetingTexts, speechOf, transcriptText } from '../reading/passages.ts';
import { besideTalk, unlessTooLong } from '../talk-threads.ts';
import type { FoundType, TypeWords } from './compare-types.ts';

const { compareTypes } = besideTalk<typeof import('./compare-types.ts')>(
  new URL('./compare-types.ts', import.meta.url),
);

/** How sure a model is that says nothing of it, in percent. */
const USUAL_PERCENT = 60;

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
      const list = types.map(({ name, notes, script }, index) =>
        [
          `${index + 1}. ${name}: ${notes.map((note) => `${note.name} ${note.prompt}`).join('\n')}`,
          script,
        ].join('\n'),
      );
      const material = { types: list.join('\n'), transcript: transcriptText(meeting), typed };
      const [, number, percent] = /(\d+)(?:\D+(\d+))?/.exec(await askModel(models, TASK, material)) ?? [];
      const index = Number(number ?? 0) - 1;
      return types[index] && { index, percent: Math.min(Number(percent ?? USUAL_PERCENT), 100) };
    } catch (error) {
      // A model that is away is asked again later.
      if (!(error instanceof ModelFailure) || error.isPassing) throw error;
    }
  }
  return unlessTooLong(compareTypes(types, [...typed.split('\n'), ...said]), undefined);
}
