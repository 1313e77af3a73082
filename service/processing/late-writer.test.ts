import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dueTexts, writeLater } from '../meetings/due-texts.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { ModelFailure } from '../models/model-server.ts';
import { Store } from '../server/store.ts';
import { LateWriter, TurnOver } from './late-writer.ts';

const MINUTE = 60_000;
const away = new ModelFailure(503, 'model_away');
const refused = new ModelFailure(422, 'model_refused');

const store = new Store(':memory:');
const done = async (meetingId: string) => void store.remove(dueTexts, meetingId);
const work = { store, texts: ['transcrpt'] as const, write: vi.fn(done), giveUp: vi.fn(done) };
let writer: LateWriter;

const addDue = (status: 'completed' | 'summarize') => {
  const { $id } = makeMeeting(store, { teamId: 't', accountId: 'a', name: 'Anna' }, { meeting: { status } });
  writeLater(store, $id, 'transcrpt');
  return $id;
};

beforeEach(() => {
  vi.useFakeTimers();
  work.write.mockClear();
  writer = new LateWriter(work);
});
afterEach(() => {
  writer.stop();
  vi.useRealTimers();
  for (const { $id } of store.find(dueTexts)) store.remove(dueTexts, $id);
});

it('leaves a model alone that is away, then writes all that is due', async () => {
  const ids = [addDue('completed'), addDue('completed')];
  // These wait for the meeting's end, and for the one who writes notes.
  addDue('summarize');
  store.update(dueTexts, addDue('completed'), { from: 'summarize' });
  work.write.mockRejectedValueOnce(away).mockRejectedValueOnce(away);
  // The first try comes later than the texts became due, so that it tells who was tried last.
  vi.advanceTimersByTime(1);
  writer.start();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(work.write.mock.calls).toEqual([[ids[0]]]);
  await vi.advanceTimersByTimeAsync(MINUTE);
  // Each time another one is tried first, in case that only one of them can't be written.
  expect(work.write.mock.calls).toEqual([...ids, ...ids].map((id) => [id]));
  // One that is asked for later comes soon.
  const next = addDue('completed');
  await vi.advanceTimersByTimeAsync(5000);
  expect(work.write).toHaveBeenLastCalledWith(next);
});

it('does without what a model refuses again and again, and holds nobody else up', async () => {
  const [bad, good] = [addDue('completed'), addDue('completed')];
  work.write.mockImplementation(async (id) => (id === bad ? Promise.reject(refused) : done(id)));
  writer.start();
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(work.write.mock.calls).toEqual([[bad], [good]]);
  expect(work.giveUp).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(60 * MINUTE);
  expect(work.giveUp.mock.calls).toEqual([[bad, true]]);
  expect(work.write).toHaveBeenCalledTimes(4);
});

it('gives the others their turn while one takes long', async () => {
  const [long, short] = [addDue('completed'), addDue('completed')];
  let turns = 0;
  work.write.mockImplementation(async (id) => {
    if (id === long && turns++ < 2) throw new TurnOver();
    return done(id);
  });
  writer.start();
  await vi.advanceTimersByTimeAsync(MINUTE);
  expect(work.write.mock.calls).toEqual([[long], [short], [long], [long]]);
});
