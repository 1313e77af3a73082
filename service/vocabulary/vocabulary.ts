import { mixed } from 'yup';
import type { CustomSpelling, VocabularyEntry } from '../../src/vocabulary/vocabulary.ts';
import { Refusal } from '../server/refusal.ts';
import type { Sends, TeamContext } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';

/** Words that a team's transcripts should get right; the id is the team's. */
const vocabularies = kind<{ entries: VocabularyEntry[] }>('vocabularies');
const customSpellings = kind<{ entries: CustomSpelling[] }>('custom-spellings');

export const vocabularyOf = (store: Store, teamId: string): VocabularyEntry[] =>
  store.get(vocabularies, teamId)?.entries ?? [];

export const spellingsOf = (store: Store, teamId: string): CustomSpelling[] =>
  store.get(customSpellings, teamId)?.entries ?? [];

/** All terms whose spelling a team has told. */
export const termsOf = (store: Store, teamId: string): string[] => [
  ...spellingsOf(store, teamId).map(({ to }) => to),
  ...vocabularyOf(store, teamId).map(({ term }) => term),
];

export function saveVocabulary(store: Store, teamId: string, entries: VocabularyEntry[]): void {
  store.save(vocabularies, teamId, { entries });
}

export function saveSpellings(store: Store, teamId: string, entries: CustomSpelling[]): void {
  store.save(customSpellings, teamId, { entries });
}

export const listVocabulary = ({ store, params }: TeamContext) => vocabularyOf(store, params.teamId);

export const listSpellings = ({ store, params }: TeamContext) => spellingsOf(store, params.teamId);

const isText = (value: unknown): boolean => typeof value === 'string' && value.trim() !== '';

/** Most characters of an entry as JSON. Its texts are phrases of a few words. */
const LONGEST_ENTRY = 2000;

/** Refuses a list with a wrong entry. Those that it had before may be longer than is allowed by now. */
function checkList(list: unknown, isEntry: (entry: Record<string, unknown>) => boolean, before: object[]) {
  const known = new Set(before.map((entry) => JSON.stringify(entry)));
  const isFine = (entry: unknown) => {
    const text = JSON.stringify(entry);
    return isEntry(Object(entry)) && (text.length <= LONGEST_ENTRY || known.has(text));
  };
  if (!Array.isArray(list) || !list.every(isFine)) throw new Refusal(400, 'validation_error');
}

const someEntries = mixed<VocabularyEntry[]>().required();

/** Replaces the whole list. What entries hold beside the term is stored too. */
export async function replaceVocabulary({
  store,
  params,
  body,
}: TeamContext & Sends<typeof someEntries>): Promise<void> {
  const entries = await body(someEntries);
  checkList(entries, ({ term }) => isText(term), vocabularyOf(store, params.teamId));
  saveVocabulary(store, params.teamId, entries);
}

const someSpellings = mixed<{ customSpellings: CustomSpelling[] }>().required();

export async function replaceSpellings({
  store,
  params,
  body,
}: TeamContext & Sends<typeof someSpellings>): Promise<void> {
  const { customSpellings: entries } = await body(someSpellings);
  const isSpelling = ({ to, from }: Record<string, unknown>) =>
    isText(to) && Array.isArray(from) && from.every(isText);
  checkList(entries, isSpelling, spellingsOf(store, params.teamId));
  saveSpellings(store, params.teamId, entries);
}
