import { MADE_UP } from '../../src/meetings/made-up-names.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { findTrackingRecord } from '../integrations/tracking-system.ts';
import { meetings } from '../meetings/meetings.ts';
import { isOwnText, rememberOwnTexts } from '../meetings/own-texts.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import type { Models } from '../models/model-server.ts';
import { persons } from '../people/persons.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { shareable } from '../writing/reading/kept-parts.ts';
import { nameMeeting } from '../writing/tasks.ts';

/** Name of the linked record, or else of the only person with whom the meeting was held. */
function nameOfContact(store: Store, { teamId, externalContactId, personIds }: Meeting): string | undefined {
  const record = findTrackingRecord(store, teamId, externalContactId ?? '');
  const [only, ...others] = personIds;
  const person = only && others.length === 0 ? store.get(persons, only) : undefined;
  return record?.name ?? (`${person?.firstName ?? ''} ${person?.lastName ?? ''}`.trim() || undefined);
}

/** Name under which one is remembered that plain rules found, since a model may find a better one. */
const PLAIN_NAME = 'plain name';

/** Renames a meeting with a made-up name, as its owner has chosen. Names that people gave stay. */
export async function replaceMadeUpName(service: Service & Models, { $id }: Meeting): Promise<void> {
  const { store, settings } = service;
  const meeting = store.get(meetings, $id);
  if (!meeting) return;
  const behaviour = preferenceOf(store, meeting, 'meetingTitleBehaviour');
  const contact = behaviour === 'contact_name' ? nameOfContact(store, meeting) : undefined;
  const isPlain = settings.languageModel && isOwnText(store, $id, PLAIN_NAME, meeting.description);
  // It was named for whom it was linked to before.
  const isOfAnother = contact && meeting.isDescriptionGenerated && meeting.description !== contact;
  if (behaviour === 'off' || !(isPlain || isOfAnother || meeting.description.startsWith(MADE_UP))) return;
  const name = contact || (await nameMeeting(service, shareable(teamTextsOf(store, meeting))));
  if (!name) return;
  if (!settings.languageModel) rememberOwnTexts(store, $id, [[PLAIN_NAME, name]]);
  store.update(meetings, $id, ({ description }) =>
    // Somebody may have named it meanwhile.
    description === meeting.description ? { description: name, isDescriptionGenerated: true } : {},
  );
}
