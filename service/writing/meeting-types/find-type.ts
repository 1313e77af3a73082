import { askModel } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import { isNothing } from '../../models/take-answer.ts';
import { plainText } from '../../texts/html.ts';
import { speechOf, type TeamTexts } from '../reading/passages.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { type FoundType, findType, type TypeWords } from './compare-types.ts';

/** How sure a model is that says nothing of it, in percent. */
const USUAL_PERCENT = 60;

/** Limit for what a model reads of one type, in characters. A team may have many with long scripts. */
const LONGEST_TYPE = 600;

const TASK = `File this meeting under the type that it belongs to. <types> lists them by number, each with what its notes are
about. Write the number of the type, its name, and how sure you are in percent, all in one line. Write 0 when none fits.`;

/** Type that an answer means by its name, or else by its number. */
function readAnswer(answer: string, types: TypeWords[]): FoundType | undefined {
  const text = answer.toLowerCase();
  const names = types.map(({ name }) => name.toLowerCase()).filter((name) => text.includes(name));
  // "Executive Interview" holds the name of "Interview", too.
  const named = names.filter((name) => !names.some((other) => other !== name && other.includes(name)));
  const [, number = 0] = /^\D{0,20}(\d+)(?!\d*\s*%)/.exec(text) ?? [];
  const numbered = types[Number(number) - 1];
  const isNumber = named.length === 0 || named.includes(numbered?.name.toLowerCase() ?? '');
  const index = types.findIndex((type) =>
    isNumber ? type === numbered : named.length === 1 && type.name.toLowerCase() === named[0],
  );
  const [, percent = USUAL_PERCENT] = /(\d+)\s*%/.exec(text) ?? [];
  return index < 0 ? undefined : { index, percent: Math.min(Number(percent), 100) };
}

/** Finds the type that a meeting belongs to by what was said and typed; undefined when none stands out. */
export async function findTypeOf(
  models: Models,
  described: TypeWords[],
  meeting: TeamTexts,
): Promise<FoundType | undefined> {
  const types = described.map(({ name, notes, script }) => ({
    name,
    notes: notes.map((note) => ({ name: note.name, prompt: plainText(note.prompt) })),
    script: plainText(script),
  }));
  const typed = (meeting.meetingNotes ?? []).map(({ manualNote }) => plainText(manualNote ?? '')).join('\n');
  const said = speechOf(meeting).map(({ text }) => text);
  if (types.length === 0 || !`${typed}${said}`.trim()) return undefined;
  if (models.settings.languageModel) {
    try {
      const list = types.map(({ name, notes, script }, index) => {
        const words = [...notes.map((note) => `${note.name}: ${note.prompt}`), script].join('\n');
        return `${index + 1}. ${name}\n${words.slice(0, LONGEST_TYPE)}`;
      });
      const material = { ...talkMaterial(meeting), typed, types: list.join('\n\n') };
      const answer = await askModel(models, TASK, material, { isLetter: false });
      const found = readAnswer(answer, types);
      // What can't be read tells nothing, unlike "0".
      if (found || /^\D{0,20}0\b/.test(answer) || isNothing(answer)) return found;
    } catch (error) {
      // A model that is away is asked again later.
      if (!(error instanceof ModelFailure) || error.isPassing) throw error;
    }
  }
  return findType(types, [...typed.split('\n'), ...said], meeting);
}
