import { array, object, string } from 'yup';
import type { TrainingData } from '../../src/meeting-types/content-library.ts';
import {
  LONGEST_TYPE_NAME,
  MOST_QUESTIONS,
  MOST_TEMPLATES,
  TEMPLATE_NAME,
} from '../../src/meeting-types/type-rules.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context, Sends, TeamContext } from '../server/routing.ts';
import { kind, type Store, type Stored } from '../server/store.ts';

export const contentLibraries = kind<Omit<TrainingData, '$id'> & { teamId: string }>('training-data');

type LibraryContext = Context<'{teamId}/{trainingDataId}'>;

const someContents = object({
  questions: array(string().required()).max(MOST_QUESTIONS).required(),
  documentTemplates: array(
    object({
      name: string().max(LONGEST_TYPE_NAME).matches(TEMPLATE_NAME).required(),
      value: string().required(),
    }),
  )
    .max(MOST_TEMPLATES)
    .required()
    .test('unique', (templates) => new Set(templates.map(({ name }) => name)).size === templates.length),
});

export function findLibrary(store: Store, teamId: string, id: string): TrainingData & Stored {
  const library = store.get(contentLibraries, id);
  if (library?.teamId !== teamId) throw new Refusal(404, 'training_data_not_found');
  return library;
}

export const listLibraries = ({ store, params: { teamId } }: TeamContext) =>
  store.find(contentLibraries, { teamId });

export const readLibrary = ({ store, params: { teamId, trainingDataId } }: LibraryContext) =>
  findLibrary(store, teamId, trainingDataId);

/** Creates the team's library. There is one at most, since nothing would read a second. */
export async function createLibrary({
  store,
  params: { teamId },
  body,
}: TeamContext & Sends<typeof someContents>) {
  const contents = await body(someContents);
  return store.transaction(() => {
    if (store.first(contentLibraries, { teamId })) throw new Refusal(409, 'content_library_exists');
    return store.insert(contentLibraries, { ...contents, teamId });
  });
}

export async function updateLibrary({
  store,
  params: { teamId, trainingDataId },
  body,
}: LibraryContext & Sends<typeof someContents>) {
  const contents = await body(someContents);
  const { $id } = findLibrary(store, teamId, trainingDataId);
  return store.update(contentLibraries, $id, contents);
}
