import { afterAll, expect, it, vi } from 'vitest';
import { makeNote } from '../../../tests/make-note.ts';
import { startModels } from '../../../tests/model-stand-in.ts';
import { hasGaps } from '../../texts/brackets.ts';
import { fillTemplate } from '../documents/fill-template.ts';
import { writeNote } from '../notes/write-note.ts';
import { keepMark, ownText } from '../reading/kept-parts.ts';
import { heedRequests } from './heed-requests.ts';

const write = vi.fn(() => '<p>Leads payroll, and had a burnout.</p>');
const models = await startModels({ hear: vi.fn(), write });
afterAll(models.stop);

/**
 * Times are in milliseconds: a line from 60_000 ends at 69_000, before the next begins at 70_000.
 */
const say = (speaker: string, text: string, start: number) => ({ speaker, text, start, end: start + 9000 });
const MEETING = {
  speechData: [
    say('Gail [HR]', 'I lead payroll, and I had a burnout.', 60_000),
    say('Gail [HR]', 'Could you leave that off?', 70_000),
  ],
  meetingNotes: [],
  teamNames: [],
};

it('has what a model writes wait for a look, too', async () => {
  const note = makeNote('Current job', { manualNote: '<p>Payroll</p>' });
  const written = await writeNote(models, note, MEETING);
  // The mark names the line with the request, not the one it is about: 70_000 ms is 01:10.
  expect(written).toMatch(/^<p>Gail \[HR\] \(at 01:10\) said, .*:<\/p>.*burnout/);
  // While the mark stands, the combined note doesn't count, and the manual one is used instead.
  expect(ownText({ ...note, combinedNote: written })).toBe('<p>Payroll</p>');
  // Rewritten, it waits still.
  expect(keepMark(written, '<p>Payroll lead.</p>')).toMatch(/^<p>Gail .*:<\/p><p>Payroll lead\.<\/p>$/);
  const facts = { ...MEETING, hostName: 'Rita', startTime: '2026-03-05' };
  expect(hasGaps(await fillTemplate(models, '<p>[Current job]</p>', facts))).toBe(true);
  // The mock takes no parameters, so its calls need a cast before their second argument can be
  // read.
  for (const [, material] of write.mock.calls as unknown as [string, string][])
    expect(material).not.toContain('leave that off');
});

it('knows a request in words that were only guessed, and none in a sample', async () => {
  // Misheard words: between "not" and "that", toPlain turns "right" into "write".
  const guesses = [say('', 'please don’t right that down', 80_000)];
  // Only the first spoken line stays, so the guess is the one request left to find.
  const meeting = { ...MEETING, speechData: MEETING.speechData.slice(0, 1), guesses };
  expect(await heedRequests(meeting)).toEqual({ meeting: { ...meeting, guesses: [] }, asked: guesses });
  // The spoken request is still in this talk, but a sample is returned before anything is
  // searched.
  expect((await heedRequests({ ...MEETING, isSample: true })).asked).toEqual([]);
});

it('has notes of an earlier version wait as before', () => {
  const line =
    '<p>Something was left out that was not to be written down, and Noterra isn’t sure that it was all. What was asked for stands in the transcript at 00:36. Please check this note, which stays in Noterra until you delete this line:</p>';
  // The older mark has no speaker's name, yet must still hold back the text after it.
  expect(ownText(makeNote('Pay', { combinedNote: `${line}<p>Earns 62k.</p>` }))).toBe('');
  expect(ownText(makeNote('Pay', { combinedNote: '<p>Earns 62k.</p>' }))).toBe('<p>Earns 62k.</p>');
});
