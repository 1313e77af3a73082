import { connections } from './integrations/team-integrations.ts';
import { meetings } from './meetings/meetings.ts';
import { setPersonsMet } from './meetings/persons-met.ts';
import { field, type Store } from './server/store.ts';

/** Gives the records of earlier versions what they lack today; called at each start, before anything reads them. */
export function renewOlderData(store: Store): void {
  store.transaction(() => {
    const all = { orderBy: 'id', limit: -1 };
    const withoutPersons = store.findPage(meetings, [[`${field('personIds')} IS NULL`]], all);
    for (const { $id } of withoutPersons) store.update(meetings, $id, { personIds: [] });
    for (const { $id } of withoutPersons) setPersonsMet(store, $id);
    // The bots of meetings once stood among the systems that a team has connected.
    for (const { $id } of store.findPage(connections, [[`${field('key')} IS NULL`]], all)) {
      store.remove(connections, $id);
    }
  });
}
