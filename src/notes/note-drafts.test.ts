// @vitest-environment happy-dom
import { QueryObserver } from '@tanstack/react-query';
import type { AxiosInstance } from 'axios';
import { expect, it, vi } from 'vitest';
import { instance } from '../core/api/client.ts';
import { queryClient } from '../core/query-client.ts';
import { type MeetingNote, meetingDetailsQuery } from '../meetings/meeting-details.ts';
import { NoteDrafts } from './note-drafts.ts';
import { formatNotesError } from './typed-notes.ts';

it('shows the saved text also where the first read of the meeting began before', async () => {
  const pay = { $id: 'pay', name: 'Pay', manualNote: null, combinedNote: 'old' } as MeetingNote;
  const answers: ((text: string) => void)[] = [];
  vi.spyOn(instance as AxiosInstance, 'post').mockResolvedValue({});
  vi.spyOn(instance as AxiosInstance, 'get').mockImplementation(
    () =>
      new Promise((resolve) =>
        answers.push((combinedNote) =>
          resolve({ data: { data: { meeting: {}, meetingNotes: [{ ...pay, combinedNote }] } } }),
        ),
      ),
  );
  const page = new QueryObserver(queryClient, meetingDetailsQuery('team', 'meeting'));
  const leave = page.subscribe(() => {});
  await expect.poll(() => answers).toHaveLength(1);

  const drafts = new NoteDrafts('ada', { teamId: 'team', meetingId: 'meeting' }, 'combinedNote');
  drafts.keep(pay, 'new');
  await drafts.send();
  answers[0]!('old');
  await expect.poll(() => answers).toHaveLength(2);
  answers[1]!('new');
  await expect.poll(() => page.getCurrentResult().data?.meetingNotes?.[0]?.combinedNote).toBe('new');
  leave();
});

it('asks before the window is closed that alone has a text, since the browser has no room for it', async () => {
  const asksFirst = () => !dispatchEvent(new Event('beforeunload', { cancelable: true }));
  const drafts = new NoteDrafts('ada', { teamId: 'team', meetingId: 'other' }, 'combinedNote');
  expect(asksFirst()).toBe(false);
  drafts.keep({ $id: 'pay', name: 'Pay', combinedNote: '' } as MeetingNote, 'Four weeks');
  await expect.poll(asksFirst).toBe(true);
  expect(formatNotesError(new Error('offline'))).toContain('kept in this window alone');
  drafts.dropAll();
  await expect.poll(asksFirst).toBe(false);
});
