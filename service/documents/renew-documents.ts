/*
 * Keeps a stored list, per meeting, of the documents still to be written anew, and works it off
 * until it is empty. A request merges its names into that list and then joins the work under way
 * for the meeting or begins it. Each written name leaves the list at once, so after a restart only
 * the rest is resumed. A failure is stored in the record and also thrown to whoever waits.
 */
import type { Meeting } from '../../src/meetings/meeting.ts';
import { meetings } from '../meetings/meetings.ts';
import { renewals } from '../meetings/renewals.ts';
import { workFor } from '../server/beside.ts';
import { Refusal } from '../server/refusal.ts';
import { type Writing, writeDocuments } from './documents.ts';

async function writeLeft(service: Writing, meeting: Meeting): Promise<void> {
  const { store } = service;
  const { $id } = meeting;
  // Filters the list as it stands at that moment, so names that were added during the writing
  // stay.
  const settle = (names: string[]) =>
    store.update(renewals, $id, ({ left }) => ({ left: left.filter((name) => !names.includes(name)) }));
  let isAnyKept = false;
  try {
    // Others may be asked for meanwhile.
    for (let names = store.get(renewals, $id)?.left; names?.length; names = store.get(renewals, $id)?.left) {
      const written: string[] = [];
      const follow = ({ name }: { name: string }) => {
        written.push(name);
        settle([name]);
      };
      await writeDocuments(service, meeting, { anew: names, follow });
      // Names that were never reported as written leave the list too, otherwise the loop would
      // take them up again without end.
      const kept = names.filter((name) => !written.includes(name));
      isAnyKept ||= kept.length > 0;
      settle(kept);
    }
    store.remove(renewals, $id);
  } catch (error) {
    // Only a refusal's own code and message are stored; other errors get a general code and no
    // message.
    const { code, message } =
      error instanceof Refusal ? error : { code: 'internal_server_error' as const, message: '' };
    store.update(renewals, $id, { failure: { code, message } });
    throw error;
  }
  // What members change while a model writes stays.
  if (isAnyKept) throw new Refusal(409, 'document_changed');
}

/** Works by the ids of their meetings. */
const underWay = new Map<string, Promise<void>>();

function goOn(service: Writing, meeting: Meeting): Promise<void> {
  const work =
    underWay.get(meeting.$id) ?? writeLeft(service, meeting).finally(() => underWay.delete(meeting.$id));
  underWay.set(meeting.$id, work);
  return work;
}

/** Writes documents of a meeting anew, whoever has changed them. Members' own documents stay. */
export function renewDocuments(service: Writing, meeting: Meeting, names: string[]): Promise<void> {
  const { store } = service;
  // An earlier list counts only while its work is running. With asked A, B and left B, a request
  // for A then gives asked A, B and left B, A.
  const before = underWay.has(meeting.$id) ? store.get(renewals, meeting.$id) : undefined;
  const { asked = [], left = [] } = before ?? {};
  store.save(renewals, meeting.$id, {
    asked: [...new Set([...asked, ...names])],
    left: [...new Set([...left, ...names])],
    failure: undefined,
  });
  return goOn(service, meeting);
}

/** Goes on with what was being written when the service last stopped. */
export function resumeRenewals(service: Writing): void {
  for (const { $id, failure } of service.store.find(renewals)) {
    const meeting = service.store.get(meetings, $id);
    if (meeting && !failure) workFor(meeting.accountId, () => goOn(service, meeting)).catch(console.error);
  }
}
