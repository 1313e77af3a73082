import { aNumber, oneOf, orNothing } from '../../models/answer-form.ts';
import { askForParts, unlessRefused } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { plainText } from '../../texts/html.ts';
import { speechOf, type TeamTexts } from '../reading/passages.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { type FoundType, findType, type TypeWords } from './compare-types.ts';

/** Limit for what a model reads of one type, in characters. A team may have many with long scripts. */
const LONGEST_TYPE = 600;

const TASK =
  'File this meeting under the type that it belongs to. <types> lists them, each with what its notes are about.';

/** How sure somebody is to be who says nothing of it, in percent. */
const USUAL_PERCENT = 60;

async function byModel(
  models: Models,
  types: TypeWords[],
  meeting: TeamTexts,
  typed: string,
): Promise<FoundType | undefined> {
  const list = types.map(({ name, notes, script }) => {
    const words = [...notes.map((note) => `${note.name}: ${note.prompt}`), script].join('\n');
    return `${name}\n${words.slice(0, LONGEST_TYPE)}`;
  });
  const names = types.map(({ name }) => name);
  const { type, percent } = await askForParts(
    models,
    TASK,
    { ...talkMaterial(meeting), typed, types: list.join('\n\n') },
    {
      type: orNothing(oneOf(names, 'null when none fits')),
      percent: aNumber('how sure you are of it, up to 100'),
    },
  );
  const index = names.findIndex((name) => name.toLowerCase() === String(type).toLowerCase());
  const sure = Math.round(Number(percent)) || USUAL_PERCENT;
  return index < 0 ? undefined : { index, percent: Math.min(sure, 100) };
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
  const compare = () => findType(types, [...typed.split('\n'), ...said], meeting);
  if (!models.settings.languageModel) return compare();
  return unlessRefused(byModel(models, types, meeting, typed), compare);
}
