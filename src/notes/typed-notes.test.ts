// @vitest-environment happy-dom

import type { AxiosInstance } from 'axios';
import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import { instance } from '../core/api/client.ts';
import { ServiceError } from '../core/api/errors.ts';
import { setAccessToken } from '../core/session.ts';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { listDraftStores } from './draft-store.ts';
import { finishNotes, resumeNotes, TypedNotes, typedNotesOf } from './typed-notes.ts';

const makeNote = ($id: string, name: string, manualNote: string | null = null) =>
  ({ $id, name, manualNote, combinedNote: null }) as MeetingNote;
const pay = makeNote('pay', 'Pay');

/** The stand-in service: the meeting's notes, the error that it answers with, and the texts sent to it. */
let stored: MeetingNote[];
let failure: Error | undefined;
let sent: string[];
/** Basis sent with the latest text. */
let basis: string[] | undefined;
/** Whether a colleague has changed the same words. */
let isDisputed: boolean;

const signIn = (accountId: string) => setAccessToken(`-.${btoa(JSON.stringify({ accountId }))}.-`);

vi.stubGlobal('navigator', { locks: { request: (_: string, work: () => unknown) => work() } });
afterAll(() => void vi.unstubAllGlobals());
vi.spyOn(console, 'warn').mockReturnValue();

beforeEach(() => {
  vi.useFakeTimers({ shouldAdvanceTime: true });
  signIn('ada');
  stored = [pay];
  failure = undefined;
  isDisputed = false;
  sent = [];
  vi.spyOn(instance as AxiosInstance, 'get').mockImplementation(async () => {
    if (failure) throw failure;
    return { data: { data: { meeting: {}, meetingNotes: stored } } };
  });
  vi.spyOn(instance as AxiosInstance, 'post').mockImplementation(async (path, body) => {
    if (failure) throw failure;
    const { noteCategory, manualNote, ...rest } = body as {
      noteCategory?: MeetingNote;
      manualNote: string;
      basis?: string[];
    };
    if (noteCategory) {
      const made = makeNote(`new-${noteCategory.name}`, noteCategory.name);
      stored = [...stored, made];
      return { data: { data: made } };
    }
    sent.push(manualNote);
    basis = rest.basis;
    const id = path.split('/').at(-1);
    if (!stored.some(({ $id }) => $id === id)) throw new ServiceError('note_not_found', 404);
    stored = stored.map((note) => (note.$id === id ? { ...note, manualNote } : note));
    return { data: isDisputed ? { data: { ...pay, manualNote, isDisputed } } : undefined };
  });
});

const open = (meetingId: string, accountId = 'ada') => typedNotesOf(accountId, 'team', meetingId);
/** Types a text and waits until it is saved. */
function edit(notes: TypedNotes, manualNote: string) {
  notes.keep(pay, manualNote);
  return notes.send();
}
const texts = () => stored.map(({ name, manualNote }) => [name, manualNote]);

it('saves one text of a note at a time, and of those typed meanwhile only the last', async () => {
  const notes = open('one');
  await Promise.all(['a', 'ab', 'abc'].map((manualNote) => edit(notes, manualNote)));
  expect(sent).toEqual(['a', 'abc']);
  expect(notes.drafts.isEmpty).toBe(true);
});

it('sends a text that was shortened after it had been too long, without the long one', async () => {
  const notes = open('long');
  failure = new ServiceError('content_too_large', 413);
  await expect(edit(notes, 'a'.repeat(99))).rejects.toThrow(failure);
  failure = undefined;
  await edit(notes, 'a');
  expect(basis).toEqual(['']);
  expect(notes.drafts.isEmpty).toBe(true);
});

it.each([
  ['no answer', undefined],
  ['an ended session', 401],
  ['a fault of the service', 500],
])('tries again after %s until the text has arrived, and lets no meeting end before', async (_, status) => {
  const notes = open(`retry-${status}`);
  failure = new ServiceError('failed', status);
  await expect(edit(notes, 'last words')).rejects.toThrow();
  await expect(finishNotes(`retry-${status}`)).rejects.toThrow();
  await vi.advanceTimersByTimeAsync(120_000);
  failure = undefined;
  await vi.advanceTimersByTimeAsync(20_000);
  expect(texts()).toEqual([['Pay', 'last words']]);
  await finishNotes(`retry-${status}`);
});

it.each([
  ['brings back', [makeNote('1', 'Skills')], ['Skills', null]],
  ['finds the successor of', [makeNote('1', 'Skills'), makeNote('2', 'Pay')], ['Skills', null]],
  ['overwrites no other', [makeNote('1', 'Pay', 'of a colleague')], ['Pay', 'of a colleague']],
])('%s a category that was deleted while somebody typed', async (_, notesNow, other) => {
  stored = notesNow;
  const notes = open(`gone-${notesNow.length}-${notesNow[0]?.name}`);
  await edit(notes, '90k');
  expect(texts()).toEqual([other, ['Pay', '90k']]);
  // The field still knows the old note for a moment.
  await edit(notes, '90k to 95k');
  expect(texts()).toEqual([other, ['Pay', '90k to 95k']]);
});

it("keeps what a closed page left for its writer's next session", async () => {
  const closed = new TypedNotes('ada', { teamId: 'team', meetingId: 'closed' });
  failure = new ServiceError('offline');
  await expect(edit(closed, 'from the laptop')).rejects.toThrow();
  vi.clearAllTimers();
  failure = undefined;

  signIn('bob');
  resumeNotes('bob');
  await expect(open('closed').send()).rejects.toThrow();
  expect(open('closed', 'bob').drafts.isEmpty).toBe(true);
  expect(sent).toEqual([]);

  signIn('ada');
  resumeNotes('ada');
  await vi.advanceTimersByTimeAsync(100);
  expect(texts()).toEqual([['Pay', 'from the laptop']]);
  expect(listDraftStores()).not.toContain('typed-notes-ada-team-closed');
});

it('tells in whose place a text was typed, so that nobody else is overwritten', async () => {
  const notes = open('basis');
  await edit(notes, 'a');
  expect(basis).toEqual(['']);

  // The answer to one is lost, so the service may have either.
  failure = new ServiceError('offline');
  await expect(edit(notes, 'ab')).rejects.toThrow();
  failure = undefined;
  await edit(notes, 'abc');
  expect(basis).toEqual(['', 'ab']);

  // A text typed while another is being sent is based on that one.
  await Promise.all([edit(notes, 'abcd'), edit(notes, 'abcde')]);
  expect(basis).toEqual(['abcd']);
});

it('tells once when a colleague has changed the same words', async () => {
  const notes = open('disputed');
  isDisputed = true;
  await edit(notes, '90k');
  isDisputed = false;
  await edit(notes, '90k to 95k');
  expect([notes.drafts.takeDispute(), notes.drafts.takeDispute()]).toEqual([true, false]);
});
