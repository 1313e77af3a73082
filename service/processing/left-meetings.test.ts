/*
 * Drives an in-memory service through its own routes and checks when a live meeting ends after its
 * holders have gone. Requests for a status or an upload address, and calls of noteSent, put holds
 * on a meeting; entries in `stored` stand for sound that has arrived. The tests then move the
 * clock and call settleLeftMeetings, which settles what is no longer held. It returns before the
 * settling is done, so results are awaited. Service, store and holds are shared between the tests,
 * which is why they make their own teams, look meetings up by id and put the clock back at the
 * end.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { Scope } from '../../src/core/scope-catalogue.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { forgetHeld, holdMeeting, SENDING_MS } from '../meetings/held-meetings.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { noteSent } from '../recordings/sources.ts';
import { callerIds, memberships, roles } from '../server/records.ts';
import { addSampleCallerIds } from '../telephony/sample.ts';
import { LOST_UPLOAD } from '../transcripts/notices.ts';
import { awaitHolders, settleLeftMeetings } from './left-meetings.ts';

const { service, store, stored, ask, add } = serviceInMemory();
const { members, meetings: paths, roles: rolePaths } = endpoints.v1.teams;

/** Looks for meetings that nobody holds any more as it's done in some seconds. */
function settleIn(seconds: number): void {
  // The spy still passes through to the real clock while its argument is worked out, so the frozen
  // time is the present plus the given seconds. It covers only the synchronous pass over the
  // holds. What settles later runs on the real clock, and still finds the meeting left because
  // forgetHeld has dropped its hold by then.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + seconds * 1000);
  settleLeftMeetings(service);
  clock.mockRestore();
}

// Carl's meetings differ in what feeds them: a microphone, typed notes, a bot, a conference call,
// or nothing yet. His suspension has to end those of which something has arrived or whose call he
// started, while a planned one, an empty one and one that the owner also holds stay live.
it('ends the meetings that a suspended member was holding, and no others', async () => {
  const owner = add('Owner');
  const carl = add('Contributor', owner.teamId);
  const { teamId } = carl;
  const begin = (more: Partial<Meeting> = {}, manualNote: string | null = null) =>
    makeMeeting(store, carl, {
      meeting: more,
      contents: { meetingNotes: [makeNote('General', { manualNote })] },
    }).$id;
  // The request for the address makes Carl a holder; the stored bytes are the sound. They must not
  // be empty, since heardAt skips files of size 0 and the meeting would then count as one of which
  // nothing has arrived.
  const record = async (meetingId: string) => {
    await ask(carl, 'GET', paths.sources.getUploadSourceUrl(teamId, meetingId, 'local', true));
    stored.set(`recordings/${meetingId}/local`, Buffer.from('sound'));
    return meetingId;
  };
  const recorded = await record(begin());
  // typedAt counts notes only if they were saved strictly after the start. Beginning one second
  // before the contents are stored makes this note count as typed during the meeting.
  const justNow = new Date(Date.now() - 1000).toISOString();
  const typed = begin({ startTime: justNow }, '<p>Knows Ada</p>');
  const withBot = begin();
  const bot = { joinUrl: 'https://zoom.us/j/1', botName: 'Bot', finishOnTermination: false };
  // Connecting gives the meeting an active source of type bot under Carl's account. That is what
  // endForbiddenMeetings looks for when it disconnects a source and settles the meeting at once,
  // without waiting for a hold to run out.
  await ask(carl, 'POST', paths.sources.connectMeetingBot(teamId, withBot), bot);
  addSampleCallerIds(store, carl);
  const inConference = begin();
  // The conference call is placed from a caller id of Carl's own account, so the samples have to
  // be added first.
  const phoneNumberId = store.first(callerIds, { accountId: carl.accountId })!.$id;
  await ask(carl, 'POST', paths.sources.connectConferenceCall(teamId, inConference), { phoneNumberId });
  // This start lies far ahead of the time at which the note is saved, so the note only prepares
  // the meeting and typedAt gives an empty string for it.
  const planned = begin({ startTime: '2100-01-01T09:00:00.000Z' }, '<p>Ask about Ada</p>');
  const empty = begin();
  const shared = await record(begin());
  // Asking for the status makes Carl a holder of these three; the recorded ones are held already
  // through their upload address.
  for (const id of [typed, planned, empty]) await ask(carl, 'GET', paths.status.getStatus(teamId, id));
  // A second holder, who stays a member: letting go of Carl's hold alone must not end this
  // meeting.
  await ask(owner, 'GET', paths.status.getStatus(teamId, shared));
  // Somebody who only looks on doesn't keep a meeting open.
  await ask(add('Viewer', teamId), 'GET', paths.status.getStatus(teamId, recorded));

  await ask(owner, 'PATCH', members.updateTeamMember(teamId, carl.accountId), { inactive: true });
  const statuses = (ids: string[]) => ids.map((id) => store.get(meetings, id)?.status);
  // The rest of what was said is still on its way.
  expect(statuses([recorded, typed])).toEqual(['created', 'created']);
  // After 31 seconds what letGo left of Carl's hold has run out, while the owner's hold on the
  // shared meeting still lasts.
  settleIn(31);
  await vi.waitFor(() => {
    for (const status of statuses([recorded, typed, withBot, inConference]))
      expect(status).not.toBe('created');
  });
  // The planned and the empty meeting are settled too, but endLeft finds no sound, no words typed
  // since the start and no call, so it leaves their status alone.
  expect(statuses([planned, empty, shared])).toEqual(['created', 'created', 'created']);
});

it.each(['assigned', 'changed', 'deleted'])(
  'ends the meeting of a member whose role no longer allows it, once that is %s',
  async (change) => {
    const owner = add('Owner');
    const carl = add('Contributor', owner.teamId);
    const { teamId, accountId } = carl;
    // The two scopes are told apart by two meetings: the first is needed for Carl's own, the
    // second for the owner's, which he holds as well. Taking away only the first must end just his
    // own.
    const scopes: Scope[] = ['meetings.edit', 'meetings.edit_team'];
    const role = { name: 'Holder', description: '', scopes };
    const { $id: roleId } = store.insert(roles, { ...role, teamId, type: 'custom', status: 'published' });
    // Written straight to the store, so that Carl has the custom role before he holds anything.
    store.update(memberships, store.first(memberships, { accountId })!.$id, { roleId });
    const [{ $id }, shared] = [makeMeeting(store, carl), makeMeeting(store, owner)];
    for (const one of [$id, shared.$id]) {
      await ask(carl, 'GET', paths.sources.getUploadSourceUrl(teamId, one, 'local', true));
      stored.set(`recordings/${one}/local`, Buffer.from('sound'));
    }

    // The role is patched with the same scopes under another name. Nothing is taken from Carl, so
    // his meeting stays live.
    const rename = { ...role, name: 'Speaker' };
    await ask(owner, 'PATCH', rolePaths.updateRole(teamId, roleId), rename);
    expect(store.get(meetings, $id)?.status).toBe('created');
    const viewer = store.first(roles, { teamId, name: 'Viewer' })!;
    if (change === 'assigned')
      await ask(owner, 'PATCH', members.assignRole(teamId, accountId), { roleId: viewer.$id });
    // Carl keeps the scope for meetings of the team but loses the one for his own.
    if (change === 'changed')
      await ask(owner, 'PATCH', rolePaths.updateRole(teamId, roleId), {
        ...role,
        scopes: ['meetings.view', 'meetings.edit_team'],
      });
    if (change === 'deleted') await ask(owner, 'DELETE', rolePaths.deleteRole(teamId, roleId));
    settleIn(31);
    await vi.waitFor(() => expect(store.get(meetings, $id)?.status).not.toBe('created'));
    // Their page reports the rest of the recording.
    expect((await ask(carl, 'POST', paths.finishMeeting(teamId, $id))).status).toBe(204);
    // Carl is the only holder of the owner's meeting. It stays live where he may still edit it, as
    // after "changed", and ends after "assigned" and "deleted", which leave him neither scope.
    expect(store.get(meetings, shared.$id)?.status === 'created').toBe(change === 'changed');
  },
);

it('ends a recorded meeting once its page is closed and nothing arrives, and says of others that nobody held them', async () => {
  // Only Date is faked. The setImmediate in each pass still runs by itself and lets pending work
  // go on.
  vi.useFakeTimers({ toFake: ['Date'] });
  const owner = add('Owner');
  const colleague = add('Admin', owner.teamId);
  const { teamId } = owner;
  const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString();
  const record = async () => {
    // It began without a network, so that no request told of it.
    const { $id } = makeMeeting(store, owner);
    stored.set(`recordings/${$id}/local`, Buffer.from('sound'));
    noteSent(service, { name: `recordings/${$id}/local` }, true);
    return $id;
  };
  const [closed, open, heard] = [await record(), await record(), await record()];
  const opened = makeMeeting(store, owner).$id;
  const plan = (from: number, to: number) =>
    makeMeeting(store, owner, { meeting: { startTime: minutesAgo(from), endTime: minutesAgo(to) } }).$id;
  // The first was planned from 40 to 10 minutes ago, so its time is over and it is told as missed.
  // The second began 10 minutes ago and ends in 20, as a negative number lies ahead, so nothing is
  // told of it yet.
  const [missed, planned] = [plan(40, 10), plan(10, -20)];
  const lastHeard = minutesAgo(0);
  // heardAt takes the latest change of the files as the time of the last sound. Fixing it here
  // lets the test foresee the end time exactly.
  vi.spyOn(service.files, 'changedAt').mockResolvedValue(Date.parse(lastHeard));

  // The clock moves first, so that the status request and the arriving sound renew their holds at
  // the new time, before the pass looks for holds that have run out.
  const pass = async (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * 60_000);
    await ask(owner, 'GET', paths.status.getStatus(teamId, open));
    // A colleague only looks on.
    await ask(colleague, 'GET', paths.status.getStatus(teamId, closed));
    // Its page is closed, but its sound goes on arriving.
    noteSent(service, { name: `recordings/${heard}/local` }, true);
    settleLeftMeetings(service);
    await new Promise(setImmediate);
  };
  const live = () => [closed, open, heard].map((id) => store.get(meetings, id)?.status === 'created');
  // The sound of the closed meeting is 3 minutes old here and 5 after the next pass. Its hold
  // lasts beyond the first and not beyond the second; the other two are renewed in between.
  await pass(3);
  expect(live()).toEqual([true, true, true]);
  await pass(2);
  expect(live()).toEqual([false, true, true]);
  // The meeting ends when its last sound arrived, not minutes later when the service noticed that
  // it was left.
  expect(store.get(meetings, closed)?.endTime).toBe(lastHeard);
  await pass(2);
  expect(live()).toEqual([false, true, true]);

  const list = (await ask(owner, 'GET', `${paths.getMeetings(teamId)}status=["created"]`)).data.meetings;
  const told = new Map(list.map(({ $id, neverHeld }: Meeting) => [$id, neverHeld]));
  expect([missed, opened, planned, heard].map((id) => told.get(id))).toEqual([
    'missed',
    'opened',
    undefined,
    undefined,
  ]);
  // The service is shared with the tests below, which would otherwise get the fixed time for their
  // files too.
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it('ends a meeting in which somebody only typed, also when the service was started anew meanwhile', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const owner = add('Owner');
  const { teamId } = owner;
  const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();
  const make = (startTime: string) =>
    makeMeeting(store, owner, { meeting: { startTime }, contents: { meetingNotes: [makeNote('General')] } })
      .$id;
  // One is typed in after it began, one before its start in 10 minutes, and one is only looked at.
  // Just the first has a sign that it took place.
  const [typed, prepared, looked] = [make(inMinutes(0)), make(inMinutes(10)), make(inMinutes(0))];
  const pass = async (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * 60_000);
    settleLeftMeetings(service);
    await new Promise(setImmediate);
  };
  // Moves on past the start of the first meeting, so that its note is saved later than it began.
  await pass(2);
  const typedAt = inMinutes(0);
  for (const id of [typed, prepared, looked]) {
    await ask(owner, 'GET', paths.status.getStatus(teamId, id));
    const path = paths.notes.updateNote(teamId, id, 'General');
    if (id !== looked) await ask(owner, 'POST', path, { manualNote: '<p>Knows Ada</p>' });
  }
  // Dropping the hold stands for a restart, which loses what is kept in memory. awaitHolders finds
  // the meeting again by its stored manual note and holds it anew, giving its page time to come
  // back.
  forgetHeld(typed);
  await awaitHolders(service);
  const statuses = () => [typed, prepared, looked].map((id) => store.get(meetings, id)?.status);
  await pass(1);
  expect(statuses()).toEqual(['created', 'created', 'created']);
  // 13 minutes after the typing the holds have run out. The prepared meeting's start has passed as
  // well, yet its note dates from minute 2 and the start from minute 10, so it still doesn't
  // count.
  await pass(12);
  expect(statuses()).toEqual(['pending', 'created', 'created']);
  expect(store.get(meetings, typed)?.endTime).toBe(typedAt);
  vi.useRealTimers();
});

it('waits for minutes for somebody who has typed and is away, as with a closed laptop', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const owner = add('Owner');
  const { teamId } = owner;
  const { $id } = makeMeeting(store, owner, { contents: { meetingNotes: [makeNote('General')] } });
  // The note has to be saved later than the start, or typedAt wouldn't count it.
  vi.setSystemTime(Date.now() + 1000);
  await ask(owner, 'POST', paths.notes.updateNote(teamId, $id, 'General'), {
    manualNote: '<p>Knows Ada</p>',
  });
  const pass = async (minutes: number) => {
    vi.setSystemTime(Date.now() + minutes * 60_000);
    settleLeftMeetings(service);
    await new Promise(setImmediate);
  };
  const statusNow = () => store.get(meetings, $id)?.status;
  // They listen for longer than the service waits.
  for (let minute = 0; minute < 6; minute++) {
    await ask(owner, 'GET', paths.status.getStatus(teamId, $id));
    await pass(1);
  }
  // The last status request came a minute before the loop ended, so the member has been away for 3
  // minutes here, which the hold outlasts, and for 5 after the next pass, when the meeting ends.
  await pass(2);
  expect(statusNow()).toBe('created');
  await pass(2);
  await vi.waitFor(() => expect(statusNow()).toBe('pending'));
  vi.useRealTimers();
});

it('names a colleague as talking while their sound arrives or their line is away, but not once they only look on', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const owner = add('Owner');
  const { teamId, accountId } = add('Admin', owner.teamId);
  const { $id } = makeMeeting(store, owner);
  // Moves the clock before asking, and counts those whom the owner sees talking.
  const othersTalking = async (seconds: number) => {
    vi.setSystemTime(Date.now() + seconds * 1000);
    return (await ask(owner, 'GET', paths.meetingDetails(teamId, $id))).data.talking.length;
  };
  noteSent(service, { name: `recordings/${$id}/local`, accountId }, true);
  expect(await othersTalking(1)).toBe(1);
  // The last sound is 101 seconds old, which may be just a line that is away for a while.
  expect(await othersTalking(100)).toBe(1);
  // A hold of SENDING_MS in place of the longer one that sound gives: the colleague counts as
  // looking on a second later, though their sound is recent.
  holdMeeting($id, accountId, SENDING_MS);
  expect(await othersTalking(1)).toBe(0);
  noteSent(service, { name: `recordings/${$id}/local`, accountId }, true);
  expect(await othersTalking(1)).toBe(1);
  // 301 seconds without sound are too long for a line that is away.
  expect(await othersTalking(300)).toBe(0);
  vi.useRealTimers();
});

it('ends a meeting with a recording that was uploaded before its page was closed, and tells where none has arrived', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  const owner = add('Owner');
  const { teamId } = owner;
  // Without a file the upload is only begun: its address was asked for, but nothing is stored
  // under it.
  const upload = async (file?: Buffer) => {
    const { $id } = makeMeeting(store, owner, { contents: { meetingNotes: [makeNote('General')] } });
    await ask(owner, 'GET', paths.sources.getUploadSourceUrl(teamId, $id, 'upload', false));
    if (file) stored.set(`recordings/${$id}/upload`, file);
    return $id;
  };
  const whole = await upload(readTalk(BROUGHT_TALK));
  const [damaged, missing] = [await upload(Buffer.from('no recording')), await upload()];
  const typed = await upload();
  vi.setSystemTime(Date.now() + 1000);
  const note = { manualNote: '<p>Knows Ada</p>' };
  await ask(owner, 'POST', paths.notes.updateNote(teamId, typed, 'General'), note);
  // None of the holds survives the restart. awaitHolders restores them only where something is
  // stored, be it a recording, a feeding source or a note.
  for (const id of [whole, damaged, missing, typed]) forgetHeld(id);
  // The service was started anew meanwhile.
  await awaitHolders(service);
  // Six minutes are longer than the holds that awaitHolders has just given.
  vi.setSystemTime(Date.now() + 6 * 60_000);
  settleLeftMeetings(service);
  await vi.waitFor(() => {
    const statuses = [whole, typed].map((id) => store.get(meetings, id)?.status);
    expect(statuses).toEqual(['completed', 'completed']);
  });
  const transcriptOf = async (id: string) =>
    (await ask(owner, 'GET', paths.meetingDetails(teamId, id))).data.speechData;
  expect(store.get(meetings, whole)?.duration).toBeGreaterThan(100);
  expect(JSON.stringify(await transcriptOf(whole))).not.toContain(LOST_UPLOAD);
  // The note alone ended this meeting, so its transcript holds a notice in place of the sound that
  // never came.
  expect(await transcriptOf(typed)).toMatchObject([{ text: LOST_UPLOAD }]);
  const player = await ask(owner, 'GET', paths.recordings.getRecordingUrl(teamId, typed));
  expect(player.code).toBe('recording_not_uploaded');
  const list = (await ask(owner, 'GET', `${paths.getMeetings(teamId)}status=["created"]`)).data.meetings;
  const told = list.map(({ $id, neverHeld }: Meeting) => [$id, neverHeld]);
  // Neither a file that is no recording nor a missing one ends a meeting. Both stay live and tell
  // why; as maps they are compared whatever the order of the list.
  expect(new Map(told)).toEqual(new Map([damaged, missing].map((id) => [id, 'not uploaded'])));
  vi.useRealTimers();
});
