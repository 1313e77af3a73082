/*
 * Sends requests through the whole app, routing and access checks included, and then looks in the
 * store for what they left there. One store in memory serves all tests and is not emptied between
 * them; instead, the setup makes a new team, owner, candidate record and meeting before each test.
 * Lookups are therefore narrowed to the current meeting or to an address that contains the team's
 * id. Requests go through one helper, which signs the member in and joins status and answer into
 * one object.
 */
import { beforeEach, expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { createApp } from '../app.ts';
import { integrationFlags } from '../integrations/integration-flags.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { pushedNotes } from '../meetings/notes-push.ts';
import type { Files } from '../server/files.ts';
import { mails } from '../server/mail.ts';
import { readSettings } from '../server/settings.ts';
import { Store } from '../server/store.ts';
import { addMember, type Member, makeTeam } from '../teams/make-team.ts';

const store = new Store(':memory:');
/**
 * An empty object stands in for the file storage, so a test that came to call one of its methods
 * would throw.
 */
const app = createApp({ store, files: {} as Files, settings: readSettings({}) });
const { meetings: calls, members } = endpoints.v1.teams;

let teamId: string;
let owner: Member;
let meetingId: string;

const note: MeetingNote = {
  $id: 'pay',
  name: 'Pay',
  manualNote: null,
  combinedNote: '<p>Earns 155k. Wants 170k.</p>',
  prompt: '',
  detailLevel: 1,
  manualOnly: false,
  externalFieldIds: [],
};

beforeEach(() => {
  teamId = makeTeam(store, 'Team');
  // With the team's id in it, the address stays unique in the shared store. The mail test relies
  // on this when it looks for a mail by its receiver.
  owner = addMember(store, teamId, { name: 'Anna', email: `anna@${teamId}.example`, role: 'Contributor' });
  const candidate = { teamId, number: '7', type: 'candidate', name: 'Ada' } as const;
  store.insert(trackingRecords, { ...candidate, emails: [], phoneNumbers: [] });
  const meeting = {
    description: 'Screening',
    status: 'completed',
    externalContactId: contactIdOf(candidate),
  };
  // Apart from id and name, the two notes differ just in manualOnly, so a different outcome for
  // them can only come from that flag.
  meetingId = makeMeeting(store, owner, {
    meeting: meeting as object,
    contents: { meetingNotes: [note, { ...note, $id: 'own', name: 'Own', manualOnly: true }] },
  }).$id;
});

async function ask(member: Member, method: string, path: string, body?: object) {
  const { access } = await member.signIn();
  const headers = { 'x-access-token': access, 'content-type': 'application/json' };
  const answer = await app.request(path, { method, headers, body: body && JSON.stringify(body) });
  const text = await answer.text();
  // An answer without a body yields the status alone, so toEqual({ status: 204 }) also shows that
  // no data came back.
  return { status: answer.status, ...(text ? JSON.parse(text) : {}) };
}

const notes = () => store.get(meetingContents, meetingId)?.meetingNotes;

it('gives the notes another style, and leaves those written by hand', async () => {
  const path = calls.functions.changeNoteDetailLevel(teamId, meetingId);
  expect(await ask(owner, 'POST', path, { detailLevel: 0.5 })).toEqual({ status: 204 });
  // Going from level 1 to 0.5 turns the two sentences of the first note into two list items, while
  // styled returns the second note before touching its text.
  expect(notes()?.map(({ combinedNote }) => combinedNote)).toEqual([
    '<ul><li><p>Earns 155k.</p></li><li><p>Wants 170k.</p></li></ul>',
    note.combinedNote,
  ]);
});

it('pushes notes to the linked record, and says when that is gone', async () => {
  const path = calls.functions.pushDealNotes(teamId, meetingId);
  await ask(owner, 'POST', path);
  // As after an answer that was lost: the record has these notes.
  await ask(owner, 'POST', path);
  const [pushed, ...more] = store.find(pushedNotes, { meetingId });
  expect(more).toEqual([]);
  expect(pushed?.notes[0]).toEqual({ name: 'Pay', text: note.combinedNote });

  // No tracking record has this number. The push is refused, and the failure is also kept on the
  // meeting.
  store.update(meetings, meetingId, { externalContactId: 'bullhorn-candidate-404' });
  expect(await ask(owner, 'POST', path)).toMatchObject({ status: 400, code: 'contact_not_found' });
  expect(store.get(meetings, meetingId)?.statusNotesPush).toBe('failed');
});

it('sends what a record lacks once the meeting is linked to it or made public', async () => {
  const { linkContact, privacySetupForMeetings } = calls.functions;
  const grace = { teamId, number: '8', type: 'candidate', name: 'Grace' } as const;
  store.insert(trackingRecords, { ...grace, emails: [], phoneNumbers: [] });
  const link = (contactId: string) =>
    ask(owner, 'POST', linkContact(teamId, meetingId), { contactId, noteLinks: [] });
  const setPrivate = (isPrivate: boolean) =>
    ask(owner, 'POST', privacySetupForMeetings(teamId, meetingId), { private: isPrivate });
  // The last digit of the contact's id tells the records apart: 8 is Grace, 7 is Ada.
  const received = () => store.find(pushedNotes, { meetingId }).map(({ contactId }) => contactId.slice(-1));
  const state = async () => {
    const { data } = await ask(owner, 'GET', calls.meetingDetails(teamId, meetingId));
    return [Boolean(data.meeting.notesPushedAt), data.isPushDue];
  };

  // The first value says whether the record linked at present has received notes, the second
  // whether a push to it is still due.
  expect(await state()).toEqual([false, true]);
  await link('candidate-8');
  expect(received()).toEqual(['8']);
  expect(await state()).toEqual([true, false]);
  await setPrivate(true);
  await link('candidate-7');
  expect(received()).toEqual(['8']);
  // While the meeting is private, linking it to Ada sends nothing, and nothing counts as due
  // either.
  expect(await state()).toEqual([false, false]);
  await setPrivate(false);
  expect(received()).toEqual(['8', '7']);
  // Grace's record got these same notes earlier, so linking back to it adds no third push.
  await link('candidate-8');
  expect(received()).toEqual(['8', '7']);

  // Where a member presses the button, the notes are due until then.
  store.insert(integrationFlags, { teamId, integration: 'bullhorn', values: { notesPushMode: 'manual' } });
  // With one of the two notes gone, what Ada's record received no longer matches. In manual mode
  // the link doesn't send the difference, hence pushed before and due again, both true.
  store.update(meetingContents, meetingId, { meetingNotes: [note] });
  await link('candidate-7');
  expect(received()).toEqual(['8', '7']);
  expect(await state()).toEqual([true, true]);
});

it('mails the notes to whoever asks, unless the meeting is private', async () => {
  const path = calls.notes.emailNote(teamId, meetingId);
  await ask(owner, 'POST', path);
  expect(store.first(mails, { to: owner.email.toLowerCase() })).toMatchObject({
    subject: 'Notes: Screening',
    text: 'Pay\nEarns 155k. Wants 170k.\n\nOwn\nEarns 155k. Wants 170k.',
  });
  // The same owner could mail a moment ago, so the 403 comes from the private flag and not from
  // missing rights.
  store.update(meetings, meetingId, { private: true });
  expect(await ask(owner, 'POST', path)).toMatchObject({ status: 403 });
});

it('marks a meeting that was given feedback', async () => {
  const body = { meetingId, value: 'GOOD', sources: ['ATS Sync'], justification: '', contactMe: false };
  await ask(owner, 'POST', members.postFeedback(teamId, owner.accountId), body);
  expect(store.get(meetings, meetingId)?.tags).toEqual(['feedbackSubmitted']);
});

it('lets members who may only look change nothing', async () => {
  const viewer = addMember(store, teamId, { name: 'Vi', email: `vi@${teamId}.example`, role: 'Viewer' });
  const category = calls.noteCategories.updateNoteCategory(teamId, meetingId, 'pay');
  // The first two routes ask for mayEdit and the last for mayDelete, so both checks are tried.
  for (const [method, path] of [
    ['POST', calls.functions.pushDealNotes(teamId, meetingId)],
    ['POST', calls.notes.emailNote(teamId, meetingId)],
    ['DELETE', category],
  ] as const) {
    expect(await ask(viewer, method, path)).toMatchObject({ status: 403 });
  }
  expect(notes()).toHaveLength(2);
});
