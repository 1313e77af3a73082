import { beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { callerOf } from '../../tests/service-calls.ts';
import { createApp } from '../app.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { VIDEO } from '../meetings/sample.ts';
import type { Files } from '../server/files.ts';
import { readSettings } from '../server/settings.ts';
import { Store } from '../server/store.ts';
import { addMember, type Member, makeTeam } from '../teams/make-team.ts';

const store = new Store(':memory:');
const stored = new Map<string, Uint8Array>();
const files = {
  address: (name: string) => `https://storage.example/${name}?sig=1`,
  exists: async (name: string) => stored.has(name),
  read: async (name: string) => Buffer.from(stored.get(name)!),
  size: async (name: string) => stored.get(name)?.length ?? 0,
  write: async (name: string, content: Uint8Array) => void stored.set(name, content),
  remove: async (name: string) => void stored.delete(name),
} as unknown as Files;
const ask = callerOf(createApp({ store, files, settings: readSettings({}) }));
const team = endpoints.v1.teams;
const paths = team.meetings;

let teamId: string;
let anna: Member;

beforeEach(() => {
  teamId = makeTeam(store, 'Team');
  anna = addMember(store, teamId, { name: 'Anna', email: `anna@${teamId}.example`, role: 'Contributor' });
});

it('makes a meeting of the usual type, unless another or none is wished for', async () => {
  const usual = makeMeetingType(store, anna, { name: 'Usual', default: true });
  const other = makeMeetingType(store, anna, { name: 'Other' });
  const create = async (body: object) => ask(anna, 'POST', team.createMeeting(teamId), body);
  const typeOf = async (body: object) =>
    (await create({ description: 'Call', ...body })).data.meeting.meetingTypeId;
  expect(await typeOf({})).toBe(usual.$id);
  expect(await typeOf({ meetingTypeId: other.$id })).toBe(other.$id);
  expect(await typeOf({ meetingTypeId: '' })).toBeNull();
  expect((await create({ description: '\u200b ' })).status).toBe(400);
  const viewer = addMember(store, teamId, { name: 'Vic', email: `vic@${teamId}.example`, role: 'Viewer' });
  expect((await ask(viewer, 'POST', team.createMeeting(teamId), { description: 'Call' })).status).toBe(403);
});

it('ends a meeting once, and takes only sound that was recorded before', async () => {
  const { $id } = makeMeeting(store, anna);
  const address = paths.sources.getUploadSourceUrl(teamId, $id, 'local', true);
  expect((await ask(anna, 'GET', address)).data).toContain(`recordings/${$id}/local`);
  // The second request is that of someone whose first answer was lost.
  for (const _ of [1, 2])
    expect((await ask(anna, 'POST', paths.finishMeeting(teamId, $id))).status).toBe(204);
  expect(store.get(meetings, $id)?.status).toBe('pending');
  expect(await ask(anna, 'GET', address)).toMatchObject({ status: 409, code: 'meeting_not_live' });
  const lateSound = paths.sources.getUploadSourceUrl(teamId, $id, 'local', false);
  expect((await ask(anna, 'GET', lateSound)).data).toContain(`recordings/${$id}/local`);
  const lateFile = paths.sources.getUploadSourceUrl(teamId, $id, 'upload', false);
  expect((await ask(anna, 'GET', lateFile)).status).toBe(409);
});

it('does not end a meeting with a file that is no recording', async () => {
  const { $id } = makeMeeting(store, anna);
  stored.set(`recordings/${$id}/upload`, Buffer.from('no recording'));
  const finish = () => ask(anna, 'POST', paths.finishMeeting(teamId, $id));
  expect(await finish()).toMatchObject({ status: 422, code: 'recording_unreadable' });
  expect(store.get(meetings, $id)?.status).toBe('created');
  expect((await finish()).status).toBe(204);
});

it('sends a bot to video meetings alone, which can be paused once it records', async () => {
  const { $id } = makeMeeting(store, anna);
  const send = (joinUrl: string) =>
    ask(anna, 'POST', paths.sources.connectMeetingBot(teamId, $id), { joinUrl, botName: 'Bot' });
  const control = async (action: string) =>
    (await ask(anna, 'POST', paths.sources.controlMeetingBot(teamId, $id), { action })).status;
  const status = async () =>
    (await ask(anna, 'GET', paths.sources.getActiveSource(teamId, $id))).data?.options.status;

  expect((await send('https://example.com/zoom.us')).code).toBe('invalid_meeting_platform');
  expect((await send('https://us02web.zoom.us/j/1')).status).toBe(204);
  expect((await send(VIDEO.meetingUrl)).status).toBe(204);
  expect(await status()).toBe('connecting');
  expect(await control('pause')).toBe(409);
  const now = Date.now();
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now + 4000);
  expect(await status()).toBe('waitingRoom');
  clock.mockReturnValue(now + 9000);
  expect(await status()).toBe('recording');
  expect(await control('pause')).toBe(204);
  expect(await status()).toBe('paused');
  clock.mockRestore();
  await ask(anna, 'DELETE', paths.sources.getActiveSource(teamId, $id));
  expect(await status()).toBeUndefined();
});

it('changes only the text of a note that was sent', async () => {
  const note = { $id: 'n1', name: 'General', manualNote: 'a', combinedNote: 'b' };
  const { $id } = makeMeeting(store, anna, { contents: { meetingNotes: [note as never] } });
  await ask(anna, 'POST', paths.notes.updateNote(teamId, $id, 'n1'), { manualNote: '' });
  expect(store.get(meetingContents, $id)?.meetingNotes).toEqual([{ ...note, manualNote: '' }]);
  expect((await ask(anna, 'POST', paths.notes.updateNote(teamId, $id, 'n2'), {})).status).toBe(404);
});

it('adds typed words that arrive after the notes were written', async () => {
  const note = { name: 'General', manualNote: '<p>a</p>', detailLevel: 1 };
  const { $id } = makeMeeting(store, anna, {
    meeting: { status: 'completed' },
    contents: {
      meetingNotes: [
        { ...note, $id: 'untouched', combinedNote: '<p>a</p>' },
        { ...note, $id: 'extended', combinedNote: '<p>a</p><p>Z</p>' },
        { ...note, $id: 'edited', combinedNote: '<p>A.</p>' },
      ] as never,
    },
  });
  for (const manualNote of ['<p>a b</p>', '<p>a b</p>', '<p>a b c</p>']) {
    for (const noteId of ['untouched', 'extended', 'edited']) {
      await ask(anna, 'POST', paths.notes.updateNote(teamId, $id, noteId), { manualNote });
    }
  }
  const notes = store.get(meetingContents, $id)?.meetingNotes;
  expect(notes?.map(({ combinedNote }) => combinedNote)).toEqual([
    '<p>a b c</p>',
    '<p>a b c</p><p>Z</p>',
    '<p>A.</p><p>a b c</p>',
  ]);
});

it('holds five attachments and no more', async () => {
  const { $id } = makeMeeting(store, anna);
  const upload = () => {
    const form = new FormData();
    form.append('file', new File(['text'], 'upload.txt', { type: 'text/plain' }));
    form.append('filename', 'Résumé.txt');
    return ask(anna, 'POST', paths.uploadContext(teamId, $id), form);
  };
  for (let count = 0; count < 5; count++) expect((await upload()).status).toBe(204);
  expect((await upload()).status).toBe(409);
  const [first] = store.get(meetings, $id)!.documents;
  expect(first).toMatchObject({ filename: 'Résumé.txt', filetype: 'text/plain', uploadedBy: anna.accountId });
  await ask(anna, 'DELETE', paths.deleteAttachment(teamId, $id, first!.$id));
  expect(store.get(meetings, $id)?.documents).toHaveLength(4);
  expect(stored.size).toBe(4);
});
