import { paths } from '../../src/core/api/paths.ts';
import { get, may, member, put } from '../server/routing.ts';
import { listSpellings, listVocabulary, replaceSpellings, replaceVocabulary } from './vocabulary.ts';

const { teams } = paths.v1;
const mayChange = may('settings:member.edit');
/** Lists are sent whole, however long they have become. */
const LONG_LIST = { megabytes: 10 };

export const vocabularyRoutes = [
  get(teams.getVocabularyList, member, listVocabulary),
  put(teams.setVocabularyList, mayChange, replaceVocabulary, LONG_LIST),
  get(teams.getCustomSpellings, member, listSpellings),
  put(teams.setCustomSpellings, mayChange, replaceSpellings, LONG_LIST),
];
