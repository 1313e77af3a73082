/*
 * Makes the event behind each type of notification happen in an in-memory service and reads the
 * mails it puts in the store. EVENTS pairs a type with the subject expected and a function that
 * causes the event and returns the end of the mail's link. The events repeat their last step,
 * because a mail must go out once however often that step runs. Service and store are shared,
 * while owner, colleague and their preferences are new before each test. The tests at the end
 * cover calls cut off by a stop, deleted meetings, type prediction and suspended owners.
 */
import { beforeEach, expect, it, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { type NotificationType, notificationTypeMap } from '../../src/preferences/notification-types.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { breakConnection } from '../integrations/end-connection.ts';
import { connections } from '../integrations/team-integrations.ts';
import { makeMeetingType, meetingTypes } from '../meeting-types/meeting-types.ts';
import { dueTexts, writeLater } from '../meetings/due-texts.ts';
import { openTypes } from '../meetings/meeting-type.ts';
import { makeMeeting, meetingContents, meetings, type NewMeeting } from '../meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { mails } from '../server/mail.ts';
import { memberships } from '../server/records.ts';
import type { Member } from '../teams/make-team.ts';
import { noterraNumbers } from '../telephony/caller-ids.ts';
import { exchangeOf } from '../telephony/exchange.ts';
import { endLostCalls } from '../telephony/lost-calls.ts';
import { phoneCalls } from '../telephony/phone-calls.ts';
import { addSampleCallerIds } from '../telephony/sample.ts';
import { announceMeeting, resumeAnnouncing, tellOnceWritten } from './announce-meeting.ts';
import { predictType } from './predict-type.ts';
import { rememberPromises } from './remember-promises.ts';

const { service, store, ask, add } = serviceInMemory();
const { meetings: meetingPaths } = endpoints.v1.teams;
/**
 * The words matter: the questions resemble those of the type "Reference" below, and the promise in
 * the second entry is what the reminder quotes in its subject.
 */
const TALK = [
  { speaker: '', text: 'Was she calm under pressure? Would you hire her again?', start: 0, end: 900 },
  { speaker: '', text: "Yes. I'll send you the contract by Friday.", start: 900, end: 1800 },
];

let owner: Member;
let colleague: Member;

beforeEach(() => {
  owner = add('Owner');
  colleague = add('Admin', owner.teamId);
  addSampleCallerIds(store, owner);
  savePreferences(store, owner.teamId, { isMeetingTypeAutoAssignPredictionEnabled: 'true' });
  // The colleague wants no mail at all, so one sent to the whole team would show up as an extra.
  choose(colleague, []);
});

/**
 * Writes an entry for each known type, so that those not asked for are switched off explicitly
 * instead of being left to a default.
 */
const choose = (member: Member, types: readonly NotificationType[]) =>
  savePreferences(store, memberPreferencesId(member.teamId, member.accountId), {
    notifications: notificationTypeMap.map((type) => ({ type, email: types.includes(type) })),
  });

const meet = ({ meeting, contents }: NewMeeting = {}) =>
  makeMeeting(store, owner, {
    meeting: { description: 'Talk', status: 'completed', ...meeting },
    contents: { speechData: TALK, meetingNotes: [], ...contents },
  });

/** Announces a meeting as it is at the end of its processing, and once more. */
async function announce(more: NewMeeting = {}): Promise<string> {
  // The owner's mails have to wait for texts that are still due. One is marked as due before the
  // meeting is announced, which must send them nothing; with the mark removed, tellOnceWritten
  // runs twice to show that the second run adds no mail.
  const meeting = meet(more);
  await rememberPromises(service, meeting);
  writeLater(store, meeting.$id, 'transcrpt');
  await announceMeeting(service, meeting.$id);
  expect(store.find(mails, { to: owner.email.toLowerCase() })).toEqual([]);
  store.remove(dueTexts, meeting.$id);
  for (let time = 0; time < 2; time++) await tellOnceWritten(service, meeting.$id);
  return `/meetings/${meeting.$id}/history`;
}

function addType(name: string, question: string, template = {}) {
  const known = store.first(meetingTypes, { teamId: owner.teamId, name });
  // An event happens twice for the same owner in one test, so a type that was added the first time
  // is used again.
  if (known) return known.$id;
  // The template asks for its notes by mail.
  const noteTemplate = { email: true, categories: [makeNote(name, { prompt: question })] };
  return makeMeetingType(store, owner, { name, noteTemplate, ...template }).$id;
}

/** Event behind each type of mail. Gives the end of the address that the mail leads to. */
const EVENTS: Record<NotificationType, { subject: string; happen: () => Promise<string> | string }> = {
  VoipMissedCall: {
    subject: 'Missed call from +16175550100',
    happen: async () => {
      const exchange = exchangeOf(service);
      // The number that rings has to be the owner's, as the missed call is told to whoever it
      // belongs to.
      const number = noterraNumbers(store).find(({ accountId }) => accountId === owner.accountId)!;
      exchange.ring('+16175550100', number);
      // Nobody answers before the caller hangs up. The loop runs over a copy, so it doesn't depend
      // on what hangUp does to the exchange's own collection.
      for (const call of [...exchange.calls]) exchange.hangUp(call);
      await endLostCalls(service);
      return '/app/calls';
    },
  },
  VoipVoicemail: {
    subject: 'Voicemail from +16175550100',
    happen: () => announce({ meeting: { tags: ['voicemail'], phoneNumbers: ['+16175550100'] } }),
  },
  MeetingFollowUpReminder: {
    subject: "Reminder: “I'll send you the contract by Friday.”",
    // The default talk is enough: rememberPromises finds the promise in it.
    happen: () => announce(),
  },
  MeetingDatabaseNotes: {
    subject: 'Notes: Talk',
    happen: () =>
      announce({
        meeting: { meetingTypeId: addType('Any', '') },
        contents: { meetingNotes: [makeNote('Pay', { combinedNote: '<p>150k</p>' })] },
      }),
  },
  MeetingFollowUpMaterial: {
    subject: 'Offer: Talk',
    happen: () => {
      // As with notes, the template decides that this document is mailed; the meeting's document
      // bears the same name.
      const documentTemplates = [{ name: 'Offer', value: '', upload: false, email: true }];
      const document = {
        name: 'Offer',
        type: 'predefined',
        template: '',
        text: '<p>150k</p>',
        updatedAt: '',
      };
      return announce({
        meeting: { meetingTypeId: addType('Any', '', { documentTemplates }) },
        contents: { documents: [{ ...document, type: 'predefined' }] },
      });
    },
  },
  MeetingPrivacyChanged: {
    subject: '“Talk” is now private',
    happen: async () => {
      const { $id } = meet();
      const path = endpoints.v1.teams.meetings.functions.privacySetupForMeetings(owner.teamId, $id);
      // The second press asks for what is already so, and must not send another mail.
      for (let press = 0; press < 2; press++) await ask(owner, 'POST', path, { private: true });
      return `/meetings/${$id}/history`;
    },
  },
  MeetingTypeAutoAssigned: {
    subject: '“Talk” was filed as “Reference”',
    happen: async () => {
      addType('Pay', 'How much do they earn, and which bonus do they get each year?');
      // Its questions share their words with the talk, while those of "Pay" are about earnings, so
      // this type has to win.
      const typeId = addType('Reference', 'Would you hire them again? Are they calm under pressure?');
      const meeting = meet();
      // Marks the type of this meeting as still open, without which none is predicted.
      store.insert(openTypes, { $id: meeting.$id });
      // Predicting again must neither change the type nor tell of it twice.
      for (let time = 0; time < 2; time++) await predictType(service, meeting);
      expect(store.get(meetings, meeting.$id)).toMatchObject({
        meetingTypeId: typeId,
        tags: ['meeting_type_auto'],
      });
      expect(store.get(meetingContents, meeting.$id)?.meetingNotes?.[0]?.name).toBe('Reference');
      await announceMeeting(service, meeting.$id);
      // Takes up announcements as after a restart; this one is already made, so nothing may be
      // added.
      await resumeAnnouncing(service);
      return `/meetings/${meeting.$id}/history`;
    },
  },
  IntegrationValidationFailed: {
    subject: 'Greenhouse has to be connected again',
    happen: () => {
      const { $id } = store.insert(connections, { teamId: owner.teamId, key: 'greenhouse' });
      // A connection that is already broken must not be reported again.
      for (let time = 0; time < 2; time++) breakConnection(service, $id);
      return '/settings/integrations/greenhouse';
    },
  },
};

test.each(notificationTypeMap)('%s is mailed once, to who wants it and nobody else', async (type) => {
  const { subject, happen } = EVENTS[type];
  choose(owner, [type]);
  // The store keeps the mails of earlier tests, so only those added after this count belong to the
  // event.
  const before = store.find(mails).length;
  const address = await happen();
  const sent = store.find(mails).slice(before);
  expect(sent).toMatchObject([{ to: owner.email.toLowerCase(), subject }]);
  expect(sent[0]?.link?.endsWith(address)).toBe(true);

  // Now the owner wants every type but this one, so a mail can't be missing merely because all are
  // switched off.
  choose(
    owner,
    notificationTypeMap.filter((other) => other !== type),
  );
  // announce expects no mail to the owner until the texts are written, so those of the first round
  // have to go before the event happens again.
  store.transaction(() => {
    for (const { $id } of store.find(mails)) store.remove(mails, $id);
  });
  await happen();
  expect(store.find(mails, { subject })).toEqual([]);
});

it('tells of a call that rang when the service stopped', async () => {
  const from = '+16175550100';
  const call = {
    teamId: owner.teamId,
    accountId: owner.accountId,
    fromNumber: from,
    toNumber: '+12025550143',
  };
  // The call is stored as still ringing and not over, the state in which a stop of the service
  // leaves it. endLostCalls has to close it: the second run finds nothing more to tell, and one
  // mail is left.
  const state = { callTimestamp: '', callDuration: null, callStatus: 'ringing', tags: [], isOver: false };
  store.insert(phoneCalls, { ...call, ...state, callDirection: 'inbound', meetingId: null });
  for (let start = 0; start < 2; start++) await endLostCalls(service);
  expect(store.find(mails, { to: owner.email.toLowerCase() })).toMatchObject([
    { subject: `Missed call from ${from}` },
  ]);
});

it('tells of a meeting that was deleted when it completed once somebody restores it', async () => {
  const { $id, teamId } = meet({ meeting: { meetingTypeId: addType('Any', '') } });
  const note = makeNote('Pay', { combinedNote: '<p>150k</p>' });
  store.update(meetingContents, $id, { meetingNotes: [note] });
  await ask(owner, 'DELETE', meetingPaths.deleteMeeting(teamId, $id));
  // The meeting completes while it is deleted, so nothing is told yet, but the announcement must
  // not be lost.
  await announceMeeting(service, $id);
  const told = () => store.find(mails, { to: owner.email.toLowerCase() }).map(({ subject }) => subject);
  expect(told()).toEqual([]);
  await ask(owner, 'POST', meetingPaths.restoreMeeting(teamId, $id));
  // The first run after the restoring makes up for the announcement, and the second finds it done.
  for (let time = 0; time < 2; time++) await resumeAnnouncing(service);
  expect(told()).toEqual(['Notes: Talk']);
});

it('predicts no type where one was chosen, or while that is switched off', async () => {
  addType('Pay', 'How much do they earn?');
  addType('Reference', 'Would you hire them again? Are they calm under pressure?');
  // This meeting has no entry in openTypes, which stands for a type that was chosen, if only
  // "none". Prediction is switched on here, so the missing entry alone has to stop it.
  const chosen = meet();
  await predictType(service, chosen);
  savePreferences(store, owner.teamId, { isMeetingTypeAutoAssignPredictionEnabled: 'false' });
  const open = meet();
  // The reverse case: the type is open and the talk would fit "Reference", but the team has
  // switched prediction off.
  store.insert(openTypes, { $id: open.$id });
  await predictType(service, open);
  for (const { $id } of [chosen, open]) expect(store.get(meetings, $id)?.meetingTypeId).toBeNull();
});

it('tells nothing to an owner who was suspended', async () => {
  const { $id } = store.first(memberships, { accountId: owner.accountId })!;
  store.update(memberships, $id, { inactive: true });
  // The meeting has both a note and a promise to tell of, so it is the suspension that keeps the
  // mails back.
  await announce({ contents: { meetingNotes: [makeNote('Pay', { combinedNote: '<p>150k</p>' })] } });
  expect(store.find(mails, { to: owner.email.toLowerCase() })).toEqual([]);
});
