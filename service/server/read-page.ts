import { Refusal } from './refusal.ts';
import type { Asks } from './routing.ts';

/** Most records of one page. */
const LARGEST_PAGE = 1000;

/** Page of a list that a request asks for. Pages are counted from 0. */
export function readPage(query: Asks<'limit' | 'page'>['query'], usual: number) {
  const limit = Math.trunc(Math.min(Math.max(Number(query.get('limit')) || usual, 1), LARGEST_PAGE));
  const offset = Math.trunc(Math.max(Number(query.get('page')) || 0, 0)) * limit;
  if (offset > Number.MAX_SAFE_INTEGER) throw new Refusal(400, 'validation_error');
  return { limit, offset };
}
