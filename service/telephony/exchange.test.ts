import { rmSync } from 'node:fs';
import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { FromPhone, ToPhone } from '../../src/telephony/local-line/messages.ts';
import { recordInBrowser } from '../../tests/browser-recording.ts';
import { serviceInMemory, soundsOf } from '../../tests/service-in-memory.ts';
import { forgetHeld } from '../meetings/held-meetings.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { makePerson } from '../people/persons.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { settleLeftMeetings } from '../processing/left-meetings.ts';
import { piecesOf } from '../recordings/recorded.ts';
import { recordings, soundFolder, soundName } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { beginningOf } from '../recordings/split-recording.ts';
import { makeRoomFailure } from '../server/disk-full.ts';
import { newId } from '../server/ids.ts';
import { inTurn } from '../server/in-turn.ts';
import { callerIds } from '../server/records.ts';
import { endSessions } from '../server/sessions.ts';
import type { Member } from '../teams/make-team.ts';
import type { RoleName } from '../teams/predefined-roles.ts';
import { noterraNumbers } from './caller-ids.ts';
import { exchangeOf } from './exchange.ts';
import { endLostCalls } from './lost-calls.ts';
import { phoneCalls } from './phone-calls.ts';
import { addSampleCallerIds } from './sample.ts';

const { service, store, stored, app, ask, add } = serviceInMemory();
const exchange = exchangeOf(service);
const { accounts, teams } = endpoints.v1;
const CALLED = '+16175550100';
const OWN = '+12025550143';

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] }));
afterEach(() => void vi.useRealTimers());
afterAll(() => rmSync(service.settings.dataFolder, { recursive: true, force: true }));

/** Adds a member with a number to call from and one to be called under. */
function addCaller(role: RoleName = 'Contributor'): Member {
  const member = add(role);
  addSampleCallerIds(store, member);
  return member;
}

/** Opens a window of the member: with a caller ID it places calls, without one it rings. */
async function openPhone(member: Member, phoneNumberId?: string, phoneId: string = crypto.randomUUID()) {
  const path = phoneNumberId
    ? `${teams.dialer.getDeviceJwt(member.teamId)}?phoneNumberId=${phoneNumberId}`
    : accounts.getDeviceJwt(member.accountId);
  const credentials: string = (await ask(member, 'GET', path)).data;
  const heard: ToPhone[] = [];
  const send = (message: ToPhone) => heard.push(message);
  const phone = await exchange.register({ type: 'register', phoneId, credentials }, send);
  const tell = (message: FromPhone) => void exchange.receive(phone!, message);
  return {
    phoneId,
    credentials,
    heard,
    tell,
    types: () => heard.map(({ type }) => type),
    leave: () => exchange.leave(send),
  };
}

const logOf = async (member: Member) =>
  (await ask(member, 'GET', teams.getPhoneCallLog(member.teamId, member.accountId))).data.phoneCallLogs;

async function ring(member: Member) {
  const number = noterraNumbers(store).find(({ accountId }) => accountId === member.accountId)!;
  exchange.ring(CALLED, number);
  return number;
}

it('rings in every window until one answers, and then makes the meeting that holds the call', async () => {
  const anna = addCaller();
  const [first, second] = [await openPhone(anna), await openPhone(anna)];
  await ring(anna);
  const late = await openPhone(anna);
  for (const { heard } of [first, second, late]) {
    expect(heard[1]).toMatchObject({ type: 'incoming', from: CALLED, parameters: { teamId: anna.teamId } });
  }
  const [, incoming] = first.heard as [ToPhone, Extract<ToPhone, { type: 'incoming' }>];
  const { callSid, parameters } = incoming;
  expect(parameters.originalCallSid).not.toBe(callSid);
  first.tell({ type: 'answer', callSid });
  second.tell({ type: 'answer', callSid });
  expect(first.types().at(-2)).toBe('answered');
  expect(second.types()).not.toContain('answered');
  expect(late.types().at(-1)).toBe('ended');

  const findMeeting = () => store.first(meetings, { externalEventId: parameters.originalCallSid });
  expect(findMeeting()).toBeUndefined();
  expect(await logOf(anna)).toEqual([]);
  vi.advanceTimersByTime(5000);
  expect(findMeeting()).toMatchObject({
    tags: ['inbound_phone', 'phone'],
    phoneNumbers: [CALLED],
    activeSource: { type: 'phone', options: { status: 'recording' } },
  });
  first.tell({ type: 'hang-up', callSid });
  await vi.waitFor(() => expect(findMeeting()).toMatchObject({ status: 'pending', activeSource: null }));
  expect(await logOf(anna)).toMatchObject([
    { callDirection: 'inbound', callStatus: 'completed', callDuration: 5, meetingId: findMeeting()?.$id },
  ]);
});

it('names no caller who has called before without giving a name', async () => {
  const anna = addCaller();
  const phone = await openPhone(anna);
  makePerson(store, anna.teamId, { phoneNumbers: [{ type: 'mobile', value: CALLED }] });
  await ring(anna);
  expect(phone.heard.at(-1)).not.toHaveProperty('parameters.callerName');
});

it('lets a member open some windows, each with a line of its own, and others once these are closed', async () => {
  const anna = addCaller();
  const first = await openPhone(anna);
  const register = (phoneId: string, send = vi.fn()) =>
    exchange.register({ type: 'register', phoneId, credentials: first.credentials }, send);
  expect(await register('x'.repeat(101))).toBeUndefined();
  const send = vi.fn();
  for (let number = 0; number < 60; number++)
    expect(await register(`one-line-${number}`, send)).toBeDefined();
  for (let number = 2; number < 90; number++) expect(await register(`window-${number}`)).toBeDefined();
  await expect(register('too-many')).rejects.toThrow('too_many_requests');
  // Its member can call from there nevertheless.
  const { $id } = noterraNumbers(store).find(({ accountId }) => accountId === anna.accountId)!;
  const calling = await openPhone(anna, $id);
  expect(calling.types()).toEqual(['registered']);
  calling.leave();
  first.leave();
  expect(await register('another')).toBeDefined();
});

it('notes a call as missed when the caller leaves no message after it was refused, or nobody has answered', async () => {
  const anna = addCaller();
  const phone = await openPhone(anna);
  await ring(anna);
  vi.advanceTimersByTime(19_000);
  expect(phone.types()).toEqual(['registered', 'incoming']);
  vi.advanceTimersByTime(1000);
  await ring(anna);
  const { callSid } = phone.heard.at(-1) as Extract<ToPhone, { type: 'incoming' }>;
  phone.tell({ type: 'hang-up', callSid });
  expect(phone.types()).toEqual(['registered', 'incoming', 'ended', 'incoming', 'ended']);
  expect(await logOf(anna)).toEqual([]);
  vi.advanceTimersByTime(45_000);
  const missed = { callDirection: 'inbound', callStatus: 'unknown', callDuration: null, meetingId: null };
  expect(await logOf(anna)).toMatchObject([missed, missed]);
});

it('calls out from the own number into an own meeting alone, and keeps a call over a lost connection', async () => {
  const anna = addCaller();
  const stranger = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  const phone = await openPhone(anna, numberId);
  const place = (change: Partial<Extract<FromPhone, { type: 'call' }>> = {}) => {
    const callSid = `CA${crypto.randomUUID().replaceAll('-', '')}`;
    const meetingId = makeMeeting(store, anna).$id;
    const call = { callSid, from: OWN, to: CALLED, teamId: anna.teamId, meetingId, isRecorded: true };
    phone.tell({ type: 'call', ...call, ...change });
    return { callSid, meetingId };
  };
  const notAllowed = [
    { from: '+12025550177' },
    { meetingId: makeMeeting(store, stranger).$id },
    { to: 5 as unknown as string },
  ];
  for (const change of notAllowed) {
    place(change);
    expect(phone.types().at(-1)).toBe('ended');
  }
  const busy = place({ to: '+16175550199' });
  vi.advanceTimersByTime(2000);
  expect(phone.types().slice(-2)).toEqual(['ringing', 'ended']);
  const unheld = { status: 'cancelled', endTime: expect.stringMatching(/./) };
  await vi.waitFor(() => expect(store.get(meetings, busy.meetingId)).toMatchObject(unheld));
  const { callSid, meetingId } = place();
  phone.leave();
  vi.advanceTimersByTime(50_000);
  const again = await openPhone(anna, numberId, phone.phoneId);
  expect(again.heard).toMatchObject([
    { type: 'registered', calls: [{ callSid, isAnswered: true }] },
    { type: 'recording', isRecorded: true },
  ]);
  expect(store.get(meetings, meetingId)?.activeSource).toMatchObject({ sourceId: callSid });

  const { setRecordingState } = teams.meetings.functions;
  const record = (member: Member, id = callSid) =>
    ask(member, 'POST', setRecordingState(anna.teamId, meetingId), { callSid: id, recording: false });
  expect((await record(anna, 'another')).data.status).toBe('failed');
  expect((await record(anna)).data.status).toBe('success');
  expect((await record(add('Viewer', anna.teamId))).status).toBe(403);
  expect(store.get(meetings, meetingId)?.activeSource?.options?.status).toBe('paused');

  again.leave();
  await vi.advanceTimersByTimeAsync(3 * 60_000);
  // The window may still go on with the meeting.
  settleLeftMeetings(service);
  expect(store.get(meetings, meetingId)).toMatchObject({ status: 'created', activeSource: null });
  await vi.advanceTimersByTimeAsync(2 * 60_000);
  settleLeftMeetings(service);
  await vi.waitFor(() => expect(store.get(meetings, meetingId)?.status).toBe('pending'));
  // It was over when its window was lost.
  expect(await logOf(anna)).toMatchObject([
    { callStatus: 'completed', callDuration: 48 },
    { callStatus: 'busy' },
  ]);
});

it('lets members who may edit no meetings pause the recording of their own calls', async () => {
  const vera = addCaller('Viewer');
  const phone = await openPhone(vera);
  await ring(vera);
  const { callSid } = phone.heard.at(-1) as Extract<ToPhone, { type: 'incoming' }>;
  phone.tell({ type: 'answer', callSid });
  vi.advanceTimersByTime(3000);
  const { $id } = store.first(meetings, { teamId: vera.teamId })!;
  const path = teams.meetings.functions.setRecordingState(vera.teamId, $id);
  expect((await ask(vera, 'POST', path, { recording: false })).data.status).toBe('success');
  expect(phone.heard.at(-1)).toMatchObject({ type: 'recording', isRecorded: false });
});

it('rings nobody whose access is suspended', async () => {
  const anna = addCaller();
  const owner = add('Owner', anna.teamId);
  const isReached = () => noterraNumbers(store).some(({ accountId }) => accountId === anna.accountId);
  const path = teams.members.updateTeamMember(anna.teamId, anna.accountId);
  const phone = await openPhone(anna);
  await ring(anna);
  const { callSid } = phone.heard.at(-1) as Extract<ToPhone, { type: 'incoming' }>;
  for (const inactive of [true, false]) {
    expect((await ask(owner, 'PATCH', path, { inactive })).status).toBe(200);
    expect(isReached()).toBe(!inactive);
    // Also where it rang before.
    phone.tell({ type: 'answer', callSid });
    expect(phone.types().includes('answered')).toBe(!inactive);
  }
});

it('lets windows ring, answer and call as long as the session lasts in which they were let in', async () => {
  const anna = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  const { data: sip } = await ask(anna, 'GET', accounts.telnyxSipCredentials(anna.accountId));
  const [ringing, calling] = [await openPhone(anna), await openPhone(anna, numberId)];
  await ring(anna);
  const { callSid } = ringing.heard.at(-1) as Extract<ToPhone, { type: 'incoming' }>;

  endSessions(store, anna.accountId);
  ringing.tell({ type: 'answer', callSid });
  expect(ringing.heard.at(-1)).toEqual({ type: 'ended', callSid });
  await ring(anna);
  expect(ringing.heard.at(-1)).toEqual({ type: 'ended', callSid });
  const { $id: meetingId, teamId } = makeMeeting(store, anna);
  const call = { type: 'call', from: OWN, to: CALLED, teamId, meetingId, isRecorded: true } as const;
  calling.tell({ ...call, callSid: 'C'.repeat(24) });
  expect(calling.heard.at(-1)?.type).toBe('ended');
  const credentials = `${sip.sipUsername}:${sip.sipPassword}`;
  const heard: ToPhone[] = [];
  const again = await exchange.register({ type: 'register', phoneId: 'sip', credentials }, (message) =>
    heard.push(message),
  );
  void exchange.receive(again!, { ...call, callSid: 'D'.repeat(24) });
  expect(heard.at(-1)?.type).toBe('ended');
});

it.each(['was suspended', 'was signed out', 'may no longer see the meeting'])(
  'ends a call at once whose member %s, and takes only its last words',
  async (what) => {
    const anna = addCaller('Admin');
    const owner = add('Owner', anna.teamId);
    const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
    const phone = await openPhone(anna, numberId);
    const { $id: meetingId, teamId } = makeMeeting(store, owner);
    const callSid = newId();
    phone.tell({ type: 'call', callSid, from: OWN, to: CALLED, teamId, meetingId, isRecorded: true });
    vi.advanceTimersByTime(12_000);
    exchange.endForbidden();
    expect(phone.types().at(-1)).toBe('recording');

    if (what === 'was suspended') {
      const path = teams.members.updateTeamMember(teamId, anna.accountId);
      await ask(owner, 'PATCH', path, { inactive: true });
    } else if (what === 'was signed out') endSessions(store, anna.accountId);
    else store.update(meetings, meetingId, { private: true });
    exchange.endForbidden();
    expect(phone.heard.at(-1)).toEqual({ type: 'ended', callSid });
    expect(store.get(phoneCalls, callSid)).toMatchObject({ callStatus: 'completed', callDuration: 10 });
    const say = async (start: number, words: string) => {
      phone.tell({ type: 'sound', callSid, start, sound: btoa(words) });
      await vi.waitFor(() => expect(phone.heard.at(-1)).toEqual({ type: 'kept', callSid, start }));
    };
    await vi.advanceTimersByTimeAsync(60_000);
    await say(0, 'Bye.');
    await vi.advanceTimersByTimeAsync(5 * 60_000);
    await say(4, 'More');
    const isTaken = what === 'was signed out';
    expect(soundsOf(stored, meetingId).join('')).toBe(isTaken ? 'Bye.More' : 'Bye.');
  },
);

it('takes only the last words from whoever has left the team', async () => {
  const anna = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  const phone = await openPhone(anna, numberId);
  const { $id: meetingId, teamId } = makeMeeting(store, anna);
  const callSid = `CA${'B'.repeat(32)}`;
  phone.tell({ type: 'call', callSid, from: OWN, to: CALLED, teamId, meetingId, isRecorded: true });
  vi.advanceTimersByTime(2000);
  phone.leave();
  await vi.advanceTimersByTimeAsync(60_000);
  await ask(add('Owner', teamId), 'PATCH', teams.members.updateTeamMember(teamId, anna.accountId), {
    inactive: true,
  });
  for (const [start, words] of [
    [0, 'Bye.'],
    [4, 'Made up'],
  ] as const) {
    const late = await openPhone(anna, undefined, phone.phoneId);
    late.tell({ type: 'sound', callSid, start, sound: btoa(words) });
    await vi.waitFor(() => expect(late.heard.at(-1)).toEqual({ type: 'kept', callSid, start }));
    store.update(phoneCalls, callSid, { callTimestamp: new Date(Date.now() - 12 * 60_000).toISOString() });
  }
  expect(soundsOf(stored, meetingId).join('')).toBe('Bye.');
});

it.each(['caller', 'colleague'])(
  'leaves a meeting open after its call only for those who go on with it: its page is open for the %s',
  async (reader) => {
    const anna = addCaller();
    const ben = add('Admin', anna.teamId);
    const phone = await openPhone(anna);
    await ring(anna);
    const { callSid } = phone.heard.at(-1) as Extract<ToPhone, { type: 'incoming' }>;
    phone.tell({ type: 'answer', callSid });
    vi.advanceTimersByTime(3000);
    const { $id } = store.first(meetings, { teamId: anna.teamId })!;
    const status = teams.meetings.status.getStatus(anna.teamId, $id);
    const readStatus = () => ask(reader === 'caller' ? anna : ben, 'GET', status);
    await readStatus();
    phone.tell({ type: 'hang-up', callSid });
    vi.advanceTimersByTime(30_000);
    await readStatus();
    await vi.advanceTimersByTimeAsync(10_000);
    settleLeftMeetings(service);
    await vi.waitFor(() => expect(store.get(meetings, $id)?.status === 'created').toBe(reader === 'caller'));
  },
);

it('keeps what was recorded in a meeting before a call that nobody answers', async () => {
  const anna = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  const phone = await openPhone(anna, numberId);
  const { $id: meetingId, teamId } = makeMeeting(store, anna);
  const microphone = teams.meetings.sources.getUploadSourceUrl(teamId, meetingId, 'local', true);
  expect((await ask(anna, 'GET', microphone)).status).toBe(200);
  stored.set(`recordings/${meetingId}/local`, Buffer.from('sound'));
  forgetHeld(meetingId);
  const callSid = `CA${'1'.repeat(32)}`;
  phone.tell({ type: 'call', callSid, from: OWN, to: '+16175550199', teamId, meetingId, isRecorded: true });
  vi.advanceTimersByTime(2000);
  await vi.waitFor(() => expect(store.get(meetings, meetingId)?.status).toBe('pending'));
});

it('records what is said from the first second on, and tells the other side in the chosen language', async () => {
  const anna = addCaller();
  savePreferences(store, memberPreferencesId(anna.teamId, anna.accountId), {
    recordingConsentLanguageCode: 'de-DE',
  });
  const phone = await openPhone(anna);
  await ring(anna);
  const { callSid } = phone.heard.at(-1) as Extract<ToPhone, { type: 'incoming' }>;
  phone.tell({ type: 'answer', callSid });
  const announcement = '/recording-consents/recording-consent-de_DE.wav';
  expect(phone.heard.at(-1)).toEqual({ type: 'recording', callSid, isRecorded: true, announcement });
  expect((await app.request(announcement)).headers.get('content-type')).toBe('audio/webm');

  let start = 0;
  const say = (words?: string) => {
    phone.tell({ type: 'sound', callSid, start, sound: words && btoa(words) });
    start += words?.length ?? 0;
  };
  say('Hel');
  // So does a page that was opened before an update.
  phone.tell({ type: 'sound', callSid, sound: btoa('lo, ') } as FromPhone);
  start += 4;
  vi.advanceTimersByTime(1000);
  phone.tell({ type: 'hang-up', callSid });
  // The call is over before it has a meeting, and its last second comes afterwards.
  say('Anna.');
  say();
  vi.advanceTimersByTime(3000);
  const { $id, duration } = store.first(meetings, { teamId: anna.teamId })!;
  expect(duration).toBe(1);
  await vi.waitFor(() => expect(soundsOf(stored, $id).join('')).toBe('Hello, Anna.'));
});

it('has all sound of a call in its meeting, however late its window is back', async () => {
  const anna = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  for (const [digit, before] of [
    ['6', ''],
    ['7', 'Hello, '],
  ] as const) {
    const phone = await openPhone(anna, numberId);
    const { $id: meetingId, teamId } = makeMeeting(store, anna);
    const callSid = `CA${digit.repeat(32)}`;
    phone.tell({ type: 'call', callSid, from: OWN, to: CALLED, teamId, meetingId, isRecorded: true });
    vi.advanceTimersByTime(2000);
    const piece = (start: number, words: string) =>
      ({ type: 'sound', callSid, start, sound: btoa(words) }) as const;
    if (before) phone.tell(piece(0, before));
    phone.leave();
    // The meeting's recording is being worked on when what has arrived should join it.
    const { promise: isDone, resolve: finish } = Promise.withResolvers<void>();
    const work = inTurn(meetingId, () => isDone);
    await vi.advanceTimersByTimeAsync(2 * 60_000);

    const again = await openPhone(anna, numberId, phone.phoneId);
    if (!before) again.tell(piece(0, 'Hello, '));
    again.tell(piece(7, 'Anna.'));
    await vi.advanceTimersByTimeAsync(1000);
    finish();
    await work;
    await vi.waitFor(() => expect(again.heard.at(-1)).toEqual({ type: 'kept', callSid, start: 7 }));
    await vi.waitFor(() => expect(stored.has(`calls/${callSid}`)).toBe(false));
    expect(soundsOf(stored, meetingId).join('')).toBe('Hello, Anna.');
  }
});

it('takes the last sound of a call from a window whose token has expired since, and lets it do nothing else', async () => {
  const anna = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  const now = Date.now();
  vi.setSystemTime(now - 2 * 60 * 60_000);
  const { credentials } = await openPhone(anna, numberId);
  vi.setSystemTime(now);
  const phone = await openPhone(anna, numberId);
  const { $id: meetingId, teamId } = makeMeeting(store, anna);
  const call = { type: 'call', from: OWN, to: CALLED, teamId, meetingId, isRecorded: true } as const;
  const callSid = `CA${'E'.repeat(32)}`;
  phone.tell({ ...call, callSid });
  vi.advanceTimersByTime(2000);
  phone.leave();
  await vi.advanceTimersByTimeAsync(2 * 60_000);

  const heard: ToPhone[] = [];
  const expired = { type: 'register', phoneId: phone.phoneId, credentials } as const;
  const late = await exchange.register(expired, (message) => heard.push(message));
  void exchange.receive(late!, { type: 'sound', callSid, start: 0, sound: btoa('Hello') });
  await vi.waitFor(() => expect(heard.at(-1)).toEqual({ type: 'kept', callSid, start: 0 }));
  expect(soundsOf(stored, meetingId).join('')).toBe('Hello');
  const another = `CA${'F'.repeat(32)}`;
  void exchange.receive(late!, { ...call, callSid: another, meetingId: makeMeeting(store, anna).$id });
  expect(heard.at(-1)).toEqual({ type: 'ended', callSid: another });
});

it('has late sound of a call heard, also where its recording was discarded or has gone on meanwhile', async () => {
  const anna = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  const [call, microphone] = [recordInBrowser(1, 60), recordInBrowser(2, 20)];
  const half = Math.floor(call.length / 2);
  const head = beginningOf(piecesOf(call));
  for (const [digit, isDiscarded, expected] of [
    ['8', true, [Buffer.concat([head, call.subarray(half)])]],
    ['9', false, [call, microphone]],
  ] as const) {
    const phone = await openPhone(anna, numberId);
    const { $id: meetingId, teamId } = makeMeeting(store, anna);
    const callSid = `CA${digit.repeat(32)}`;
    phone.tell({ type: 'call', callSid, from: OWN, to: CALLED, teamId, meetingId, isRecorded: true });
    vi.advanceTimersByTime(2000);
    const piece = (start: number, end: number) =>
      ({ type: 'sound', callSid, start, sound: call.toString('base64', start, end) }) as const;
    phone.tell(piece(0, half));
    phone.leave();
    await vi.advanceTimersByTimeAsync(5 * 60_000);
    settleLeftMeetings(service);
    await vi.waitFor(() => expect(store.get(recordings, meetingId)).toBeDefined());
    if (isDiscarded) await service.files.removeFolder(soundFolder(meetingId));
    else stored.set(soundName(meetingId, Date.now(), 'microphone'), microphone);

    const again = await openPhone(anna, numberId, phone.phoneId);
    const rest = [piece(half, half + 100), piece(half + 100, call.length)];
    // Its answers are lost the first time.
    for (const one of [...rest, ...rest]) again.tell(one);
    await vi.waitFor(() => expect(again.types().filter((type) => type === 'kept')).toHaveLength(4));
    const hex = (parts: readonly Buffer[]) => parts.map((part) => part.toString('hex'));
    expect(hex(soundsOf(stored, meetingId))).toEqual(hex(expected));
  }
});

it('has a window forget a piece of a call only once the data knows that call for good', async () => {
  const anna = addCaller();
  const phone = await openPhone(anna);
  await ring(anna);
  const { callSid } = phone.heard.at(-1) as Extract<ToPhone, { type: 'incoming' }>;
  phone.tell({ type: 'answer', callSid });
  const { promise: isWritten, resolve: write } = Promise.withResolvers<void>();
  const lasts = vi.spyOn(store, 'lasts').mockReturnValueOnce(isWritten);
  phone.tell({ type: 'sound', callSid, start: 0, sound: btoa('Hello') });
  await vi.waitFor(() => expect(lasts).toHaveBeenCalled());
  expect(phone.types()).not.toContain('kept');
  write();
  await vi.waitFor(() => expect(phone.types()).toContain('kept'));
  phone.tell({ type: 'hang-up', callSid });
});

it('ends a call at once on a full disk, and notes it once there is room', async () => {
  const anna = addCaller();
  const phone = await openPhone(anna);
  await ring(anna);
  const { callSid } = phone.heard.at(-1) as Extract<ToPhone, { type: 'incoming' }>;
  phone.tell({ type: 'answer', callSid });
  vi.advanceTimersByTime(5000);
  vi.spyOn(store, 'transaction').mockImplementationOnce(() => {
    throw makeRoomFailure();
  });
  phone.tell({ type: 'hang-up', callSid });
  expect(phone.types().at(-1)).toBe('ended');
  expect(await logOf(anna)).toEqual([]);
  vi.advanceTimersByTime(5000);
  await vi.waitFor(async () => expect(await logOf(anna)).toMatchObject([{ callDuration: 5 }]), 9000);
});

it('leaves a meeting open whose call was lost with the service, while somebody has its page open', async () => {
  const anna = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  const phone = await openPhone(anna, numberId);
  const call = { from: OWN, to: CALLED, teamId: anna.teamId, isRecorded: true };
  const held = ['3', '4'].map((digit) => {
    const { $id: meetingId } = makeMeeting(store, anna);
    phone.tell({ type: 'call', ...call, callSid: `CA${digit.repeat(32)}`, meetingId });
    return meetingId;
  });
  vi.advanceTimersByTime(2000);
  await endLostCalls(service);
  // The page asks for the first time since the start, late on a busy computer.
  await vi.advanceTimersByTimeAsync(40_000);
  await ask(anna, 'GET', teams.meetings.status.getStatus(anna.teamId, held[0]!));
  // Until then, the rest of what was said could have come.
  await vi.advanceTimersByTimeAsync(40_000);
  settleLeftMeetings(service);
  await vi.waitFor(() =>
    expect(held.map((id) => store.get(meetings, id)?.status)).toEqual(['created', 'pending']),
  );
});

it.each([
  ['service stopped', 160, 157],
  ['window was away', 120, 157],
  // Its sound claims more than there was time for.
  ['window had gone', 10, 72],
])('knows how long people had talked when the %s during their call', async (how, seconds, callDuration) => {
  const anna = addCaller();
  const { $id: numberId } = store.first(callerIds, { accountId: anna.accountId, value: OWN })!;
  const phone = await openPhone(anna, numberId);
  const { $id: meetingId, teamId } = makeMeeting(store, anna);
  const callSid = newId();
  phone.tell({ type: 'call', callSid, from: OWN, to: CALLED, teamId, meetingId, isRecorded: true });
  vi.advanceTimersByTime(2000 + seconds * 1000);
  const sound = Buffer.from(readTalk(BROUGHT_TALK)).toString('base64');
  phone.tell({ type: 'sound', callSid, start: 0, sound });
  await vi.waitFor(() => expect(phone.types().at(-1)).toBe('kept'));
  phone.leave();
  if (how === 'service stopped') await endLostCalls(service);
  else await vi.advanceTimersByTimeAsync(60_000);
  await vi.advanceTimersByTimeAsync(30_000);
  await vi.waitFor(async () =>
    expect(await logOf(anna)).toMatchObject([{ callStatus: 'completed', callDuration }]),
  );
});

it('gives a completed meeting the sound of its call, which an earlier version has forgotten', async () => {
  const anna = addCaller();
  const { $id: meetingId, teamId } = makeMeeting(store, anna, {
    meeting: { status: 'completed', duration: 158 },
  });
  const { $id } = store.insert(phoneCalls, {
    accountId: anna.accountId,
    teamId,
    meetingId,
    isOver: true,
    fromNumber: OWN,
    toNumber: CALLED,
    callTimestamp: '',
    callDirection: 'outbound',
    callStatus: 'completed',
    callDuration: 158,
    tags: [],
  });
  stored.set(`calls/${$id}`, readTalk(BROUGHT_TALK));
  await endLostCalls(service);
  await vi.advanceTimersByTimeAsync(30_000);
  await vi.waitFor(() => expect(store.get(recordings, meetingId)?.duration).toBeGreaterThan(157));
  expect(store.get(meetings, meetingId)?.duration).toBe(158);
  expect(stored.has(`calls/${$id}`)).toBe(false);
});

it('keeps a message that was stored when the service stopped, before anybody was told', async () => {
  const anna = addCaller();
  await ring(anna);
  const { $id } = store.first(phoneCalls, { accountId: anna.accountId })!;
  stored.set(`calls/${$id}`, readTalk(BROUGHT_TALK));
  vi.setSystemTime(Date.now() + 3 * 60_000);
  await endLostCalls(service);
  await vi.advanceTimersByTimeAsync(60_000);
  await vi.waitFor(async () =>
    expect(await logOf(anna)).toMatchObject([{ callStatus: 'completed', tags: ['voicemail'] }]),
  );
  const { meetingId } = store.get(phoneCalls, $id)!;
  expect(store.get(meetings, meetingId!)).toMatchObject({ tags: ['voicemail', 'phone'] });
});

it('keeps the message of a caller whom nobody answers as a meeting, however short it is', async () => {
  const anna = addCaller();
  savePreferences(store, memberPreferencesId(anna.teamId, anna.accountId), { shortMeetingDuration: 300 });
  await ring(anna);
  vi.advanceTimersByTime(20_000);
  const page = await (await app.request('/outbox')).text();
  const [greeting = '', callId = ''] = page.match(/\/outbox\/greeting\/(\w+)/) ?? [];
  expect((await app.request(greeting)).headers.get('content-type')).toBe('audio/webm');
  const send = (sound: Uint8Array<ArrayBuffer>) => {
    const body = new FormData();
    body.append('sound', new File([sound], 'message.webm'));
    return app.request(`/outbox/message/${callId}`, {
      method: 'POST',
      headers: { origin: 'http://localhost:5000' },
      body,
    });
  };
  expect((await send(new Uint8Array(9))).status).toBe(422);
  const { append } = service.files;
  const isStored = vi.spyOn(service.files, 'append').mockImplementationOnce(async (...piece) => {
    // Until it is stored, the service could stop and forget it.
    expect(await logOf(anna)).toEqual([]);
    return append(...piece);
  });
  expect((await send(new Uint8Array(readTalk(BROUGHT_TALK)))).status).toBe(204);
  expect(isStored).toHaveBeenCalled();
  const [{ meetingId, ...call }] = await logOf(anna);
  expect(call).toMatchObject({ tags: ['voicemail'], callStatus: 'completed', callDuration: 158 });
  vi.useRealTimers();
  await vi.waitFor(() => expect(store.get(meetings, meetingId)?.status).toBe('completed'), 90_000);
  expect(store.get(meetings, meetingId)).toMatchObject({
    tags: ['voicemail', 'phone', 'audio'],
    duration: 158,
    deletionId: null,
    hasSampleTalk: false,
  });
});
