import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeNote } from '../../tests/make-note.ts';
import { startSharedContext } from '../../tests/shared-context.ts';
import { answerQuestion } from '../writing/chat/answer-question.ts';
import { writeNote } from '../writing/notes/write-note.ts';

type Server = Awaited<ReturnType<typeof startSharedContext>>;

const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
let server: Server;
beforeEach(async () => {
  // Only the time that silence takes is played, not that of the server's own work.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'] });
  const answer = (content: string) => `${/<transcript>\n00:00 (\w+)/.exec(content)?.[1]} wants nights.`;
  server = await startSharedContext({ readingMs: 2, answer });
});
afterEach(() => {
  vi.useRealTimers();
  server.stop();
  warn.mockClear();
});

const modelsOf = ({ address }: Server) => ({
  settings: { languageModel: { address, model: 'default', setting: 'NOTERRA_MODEL' as const } },
});

/** An hour of talk, of which the server's context holds one, but not two. */
const talkOf = (name: string) => ({
  meetingNotes: [],
  teamNames: [],
  speechData: Array.from({ length: 1500 }, (_, line) => ({
    speaker: name,
    text: 'I want nights, and no weekends at all.',
    start: line * 2000,
    end: line * 2000 + 1900,
  })),
});
const notesOn = (name: string, count = 3) =>
  Array.from({ length: count }, (_, number) =>
    writeNote(modelsOf(server), makeNote(`Note ${number}`), talkOf(name)),
  );
const ask = (name: string) =>
  answerQuestion({ ...modelsOf(server), isAwaited: true }, talkOf(name), { question: 'Is it?', history: [] });

const textOn = (name: string) => `<p>${name} wants nights.</p>`;

it('gives everybody their texts on long talks that a server can’t take at once', async () => {
  const notes = Promise.all([...notesOn('Ada'), ...notesOn('Ben')]);
  expect(await ask('Cleo')).toBe('Cleo wants nights.');
  expect(await notes).toEqual([...Array(3).fill(textOn('Ada')), ...Array(3).fill(textOn('Ben'))]);
  // From then on, it's asked for one text at a time.
  expect(server.statuses).toEqual([500, 500, 500, ...Array(7).fill(200)]);
  expect(warn).not.toHaveBeenCalledWith(expect.stringContaining('too long'));
});

const [SECOND, MINUTE] = [1000, 60_000];

/** Has time fly until something is done. Tells how long that took. */
async function timeOf(work: Promise<unknown>): Promise<number> {
  const start = Date.now();
  const flying = setTimeout(function fly() {
    vi.advanceTimersByTime(SECOND);
    flying.refresh();
  }, 5);
  await work.finally(() => clearTimeout(flying));
  return Date.now() - start;
}

it('asks a server again that was ended while it worked, first for what somebody waits for', async () => {
  const notes = Promise.all([...notesOn('Ada', 2), ...notesOn('Ben', 1)]);
  await server.isReading(2);
  server.restart();
  const answer = ask('Ada');
  expect(await timeOf(answer)).toBeLessThan(MINUTE);
  expect(await answer).toBe('Ada wants nights.');
  expect(await timeOf(notes)).toBeLessThan(6 * MINUTE);
  expect(await notes).toEqual([textOn('Ada'), textOn('Ada'), textOn('Ben')]);
});

it('leaves a slow server its time', async () => {
  const [note] = notesOn('Ada', 1);
  await server.isReading(1);
  vi.advanceTimersByTime(4.9 * MINUTE);
  expect(await note).toBe(textOn('Ada'));
  expect(server.statuses).toEqual([200]);
});
