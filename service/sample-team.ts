import { writeSampleDocuments } from './documents/sample.ts';
import { connectSampleSystems } from './integrations/sample.ts';
import { makeSampleMeetingTypes } from './meeting-types/sample.ts';
import { meetings } from './meetings/meetings.ts';
import { setPersonsMet } from './meetings/persons-met.ts';
import { makeSampleMeetings } from './meetings/sample.ts';
import { addSampleColleagues, addSampleNewcomer, daysAgo } from './members/sample.ts';
import { makeSamplePeople } from './people/sample.ts';
import { makeSampleTalks } from './recordings/sample.ts';
import { hashAtStart, isPassword, passwords } from './server/passwords.ts';
import { accounts } from './server/records.ts';
import type { Service } from './server/routing.ts';
import { kind, type Store } from './server/store.ts';
import { makeSampleSubmittal } from './sharable-pages/sample.ts';
import { addMember, makeTeam } from './teams/make-team.ts';
import { addSampleCallerIds, addSampleCalls } from './telephony/sample.ts';
import { addSampleWords } from './vocabulary/sample.ts';
import { addSampleVoip } from './voip/sample.ts';
import { addSampleWebhooks } from './webhooks/sample.ts';

export const SAMPLE_OWNER = 'owner@noterra.example';

/** The team while it is being made. A start can break off, as on a full disk. */
const unfinishedTeam = kind<object>('unfinished-sample-team');

/** Password of the sample owner: the one from the settings, else one made at first start. */
function samplePassword(store: Store): string {
  const made = Buffer.from(store.secret('sample-password'), 'base64').toString('base64url').slice(0, 12);
  return process.env.NOTERRA_SAMPLE_PASSWORD || made;
}

/**
 * Makes the team that a fresh installation shows, once. Returns the owner's password, or nothing when the owner has
 * chosen another one since.
 */
export async function makeSampleTeam(service: Service): Promise<string | undefined> {
  const { store } = service;
  const password = samplePassword(store);
  // Nobody has worked with it: the service answers once the team is whole.
  store.removeSince(unfinishedTeam, SAMPLE_OWNER);
  const owner = store.first(accounts, { email: SAMPLE_OWNER });
  if (owner) {
    if (process.env.NOTERRA_SAMPLE_PASSWORD) store.update(passwords, owner.$id, hashAtStart(password));
    const stored = store.get(passwords, owner.$id);
    return stored && (await isPassword(password, stored)) ? password : undefined;
  }
  store.insert(unfinishedTeam, { $id: SAMPLE_OWNER });
  const teamId = makeTeam(store, 'Harbour Talent');
  const newOwner = addMember(store, teamId, {
    name: 'Olivia Hart',
    email: SAMPLE_OWNER,
    role: 'Owner',
    password,
    since: daysAgo(903),
  });
  const colleagues = addSampleColleagues(store, teamId);
  const records = connectSampleSystems(store, newOwner);
  await makeSamplePeople(service, teamId, records);
  const types = makeSampleMeetingTypes(store, newOwner, colleagues[0]!);
  makeSampleMeetings(store, newOwner, { colleagues, types, records });
  await makeSampleTalks(service, newOwner);
  for (const { $id } of store.find(meetings, { teamId })) setPersonsMet(store, $id);
  await writeSampleDocuments(store, teamId);
  await makeSampleSubmittal(service, newOwner);
  addSampleCallerIds(store, newOwner);
  addSampleVoip(store, newOwner, colleagues);
  addSampleCalls(store, newOwner);
  await addSampleWebhooks(service, teamId);
  addSampleWords(store, teamId);
  const newTeamId = makeTeam(store, 'Harbour Executive Search');
  addMember(store, newTeamId, {
    name: 'Olivia Hart',
    email: SAMPLE_OWNER,
    role: 'Owner',
  });
  addSampleNewcomer(store, newTeamId);
  store.remove(unfinishedTeam, SAMPLE_OWNER);
  return password;
}
