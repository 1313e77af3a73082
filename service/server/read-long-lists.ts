import { currentAsker } from './beside.ts';
import { inTurn } from './in-turn.ts';
import { inPortions, pauseIfDue } from './let-others-work.ts';
import type { List } from './lists.ts';
import type { JsonResponse } from './routing.ts';
import { type Condition, type Kind, OLDEST_FIRST, type Store, type Stored } from './store.ts';

// For lists that come whole, however long they are. Others' requests are answered in between.

/** Records that are read, or written into an answer, at once. */
const AT_ONCE = 50;

/** Reads the records with these ids. Those that are gone are left out. */
export async function readAll<Content extends object>(
  store: Store,
  kind: Kind<Content>,
  ids: Iterable<string>,
): Promise<Map<string, Content & Stored>> {
  const found = new Map<string, Content & Stored>();
  await inPortions([...new Set(ids)], AT_ONCE, (some) => {
    for (const [id, record] of store.getAll(kind, some)) found.set(id, record);
  });
  return found;
}

/** Finds all records that meet the conditions, by default in the order of their creation. */
export async function findAll<Content extends object>(
  store: Store,
  kind: Kind<Content> | List<Content>,
  conditions: Condition[],
  orderBy = OLDEST_FIRST,
): Promise<(Content & Stored)[]> {
  const began = performance.now();
  const ids = store.findIds(kind, conditions, orderBy);
  await pauseIfDue(began);
  const found = await readAll(store, kind, ids);
  return ids.flatMap((id) => found.get(id) ?? []);
}

/**
 * Answers with a record whose lists may be long. Of each member, one is read at a time: the others wait without holding
 * anything.
 */
export const replyLong = <Data extends object>(
  read: () => Promise<Data>,
): Promise<JsonResponse<{ data: Data }>> =>
  inTurn(`long lists of ${currentAsker()}`, async () => write(await read()));

async function write<Data extends object>(data: Data): Promise<JsonResponse<{ data: Data }>> {
  const fields: string[] = [];
  for (const [name, value] of Object.entries(data)) {
    const isList = Array.isArray(value);
    const written = isList
      ? await inPortions(value, AT_ONCE, (some) => JSON.stringify(some).slice(1, -1))
      : [JSON.stringify(value)];
    if (value !== undefined) fields.push(`${JSON.stringify(name)}:${isList ? `[${written}]` : written}`);
  }
  return new Response(`{"data":{${fields}}}`, { headers: { 'Content-Type': 'application/json' } });
}
