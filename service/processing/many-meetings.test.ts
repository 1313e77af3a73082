/*
 * Resumes thirteen waiting meetings of two owners and checks that one owner's many meetings don't
 * delay the other's.
 */
import { expect, it, vi } from 'vitest';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { resumeProcessing } from './processing.ts';
import { writeTexts } from './write-texts.ts';

// Replaces writeTexts alone; the module's other exports stay real.
vi.mock('./write-texts.ts', async (original) => ({ ...(await original<object>()), writeTexts: vi.fn() }));

it('writes the texts of some of a member’s meetings at once, and holds up nobody else', async () => {
  const { service, store, add } = serviceInMemory();
  const [anna, ben] = [add('Owner'), add('Owner')];
  const status = 'doc-gen';
  for (let count = 0; count < 12; count++) makeMeeting(store, anna, { meeting: { status } });
  makeMeeting(store, ben, { meeting: { status } });
  // Keeps the writing unfinished, so that the calls seen are those running at once.
  const written = Promise.withResolvers<void>();
  vi.mocked(writeTexts).mockReturnValue(written.promise);
  resumeProcessing(service);
  const { calls } = vi.mocked(writeTexts).mock;
  // Ten of Anna's and Ben's one make eleven; her other two wait until a place is free.
  await vi.waitFor(() => expect(calls.length).toBeGreaterThan(10));
  const owners = calls.map(([, { accountId }]) => accountId);
  expect(owners.filter((one) => one === anna.accountId)).toHaveLength(10);
  written.resolve();
  await vi.waitFor(() => expect(store.find(meetings, { status: 'completed' })).toHaveLength(13));
});
