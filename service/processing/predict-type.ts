import type { Meeting } from '../../src/meetings/meeting.ts';
import { isOffered, type StoredType, typesFor } from '../meeting-types/meeting-types.ts';
import { giveType, openTypes } from '../meetings/meeting-type.ts';
import { meetings } from '../meetings/meetings.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import type { Models } from '../models/model-server.ts';
import { preferencesOf } from '../preferences/preferences.ts';
import { accounts } from '../server/records.ts';
import type { Service } from '../server/routing.ts';
import { callerOf } from '../server/sessions.ts';
import type { TypeWords } from '../writing/meeting-types/compare-types.ts';
import { findTypeOf } from '../writing/tasks.ts';

const describe = ({ name, noteTemplate, script }: StoredType): TypeWords => ({
  name,
  notes: (noteTemplate?.categories ?? []).map((note) => ({
    name: note.name,
    prompt: note.prompt,
  })),
  script: (script?.pages ?? []).join(''),
});

/** Gives a meeting whose type nobody has chosen the one that fits, where the team has that switched on. */
export async function predictType(service: Service & Models, held: Meeting): Promise<void> {
  const { store } = service;
  const { $id, teamId } = held;
  // A sample talk tells nothing of the meeting that it stands for.
  const isOpen = () => store.get(openTypes, $id) !== undefined && !store.get(meetings, $id)?.hasSampleTalk;
  const { isMeetingTypeAutoAssignPredictionEnabled: isOn } = preferencesOf(store, teamId);
  const owner = store.get(accounts, store.get(meetings, $id)?.accountId ?? '');
  if (!isOpen() || String(isOn) !== 'true' || !owner) return;
  const types = typesFor(store, callerOf(store, owner), teamId).filter(isOffered);
  const found = await findTypeOf(service, types.map(describe), teamTextsOf(store, held));
  store.transaction(() => {
    const meeting = store.get(meetings, $id);
    const type = found && types[found.index];
    // Somebody may have chosen a type meanwhile.
    if (!found || !type || !meeting || !isOpen()) return;
    giveType(store, meeting, type.$id, found.percent);
  });
}
