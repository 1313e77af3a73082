import { aRecord, aText, bare, oneOf, orNothing } from '../models/answer-form.ts';
import { askForParts, unlessRefused } from '../models/ask-model.ts';
import type { Models } from '../models/model-server.ts';
import { isEnglish } from '../texts/english-words.ts';
import { isNamed } from '../transcripts/speakers.ts';
import { speechOf, type TeamTexts } from './reading/passages.ts';
import { talkMaterial } from './reading/talk-material.ts';

const TASK = `Find out who speaks in <transcript> under a number. Somebody is known by what they say of themselves, or by the name that
others call them. Somebody else may have come in their place: whoever is not surely known stays without a name.`;

/** Fewest letters of words that show something. */
const LEAST_LETTERS = 8;

/** Words by which the language of a talk is known. */
const MOST_WORDS = 500;

/** Plain rules know who speaks English, and leave out whoever they aren't sure of. */
function isInEnglish(said: string): boolean {
  const words = (said.toLowerCase().match(/\p{L}+/gu) ?? []).slice(0, MOST_WORDS);
  return words.filter(isEnglish).length > words.length * 0.7;
}

/** Names of those who speak under a number in a talk that isn't English, by these: a model knows them by what is said. */
export async function knowSpeakers(
  models: Models,
  meeting: TeamTexts,
  people: string[],
): Promise<[speaker: string, name: string][]> {
  const speech = speechOf(meeting);
  const numbered = [...new Set(speech.map(({ speaker }) => speaker))].filter((one) => one && !isNamed(one));
  const said = speech.map(({ text }) => text).join(' ');
  if (!models.settings.languageModel || !numbered.length || !people.length || isInEnglish(said)) return [];
  const part = aRecord({ words_that_show_it: aText(), name: oneOf(people) });
  const form = Object.fromEntries(numbered.map((speaker) => [speaker.replace(' ', '_'), orNothing(part)]));
  const parts = await unlessRefused(askForParts(models, TASK, talkMaterial(meeting), form), () => ({}));
  const all = bare(said);
  const found = numbered.flatMap((speaker): [string, string][] => {
    const { words_that_show_it: words, name } = Object(
      parts[speaker.replace(' ', '_') as keyof typeof parts],
    );
    const shown = bare(String(words ?? ''));
    // A model that makes up the words makes up the name, too.
    return people.includes(name) && shown.length >= LEAST_LETTERS && all.includes(shown)
      ? [[speaker, name]]
      : [];
  });
  // Nobody speaks with two voices.
  return found.filter(([, name]) => found.filter(([, other]) => other === name).length === 1);
}
