import { expect, it, vi } from 'vitest';
import { instance } from '../core/api/client.ts';
import { ServiceError } from '../core/api/errors.ts';
import { finishNotes, getUnsavedText, saveTypedNote } from './note-saving.ts';

const post = vi.spyOn(instance, 'post');
const note = { teamId: 't', meetingId: 'm', meetingNoteId: 'n' };
const sentTexts = () => post.mock.calls.map(([, body]) => (body as { manualNote: string }).manualNote);

it('saves one text at a time, and of those typed meanwhile only the last', async () => {
  const answers: (() => void)[] = [];
  post.mockImplementation(() => new Promise((resolve) => answers.push(() => resolve(undefined))));
  const saves = ['a', 'ab', 'abc'].map((manualNote) => saveTypedNote({ ...note, manualNote }));
  expect(sentTexts()).toEqual(['a']);
  answers[0]!();
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  answers[1]!();
  await Promise.all(saves);
  expect(sentTexts()).toEqual(['a', 'abc']);
});

it('keeps a text that could not be saved until the meeting ends', async () => {
  post.mockReset().mockRejectedValueOnce(new ServiceError('offline')).mockResolvedValueOnce(undefined);
  await expect(saveTypedNote({ ...note, manualNote: 'last words' })).rejects.toThrow();
  expect(getUnsavedText('n')).toBe('last words');
  await finishNotes('m');
  expect(sentTexts()).toEqual(['last words', 'last words']);
  expect(getUnsavedText('n')).toBeUndefined();
});

it('lets a meeting end whose category is gone', async () => {
  post.mockReset().mockRejectedValue(new ServiceError('note_not_found', 404));
  await expect(saveTypedNote({ ...note, manualNote: 'x' })).rejects.toThrow();
  await finishNotes('m');
});
