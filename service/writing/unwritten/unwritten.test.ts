/*
 * Strips the marks from sample talks, runs them through partUnwritten, and checks that no passage
 * marked "*" survives in speechData. The expectations are read back from the raw rows. Two further
 * tests follow an unclear request into a note and a document, and time a long talk.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { makeNote } from '../../../tests/make-note.ts';
import { fillTemplate } from '../documents/fill-template.ts';
import { writeNote } from '../notes/write-note.ts';
import { ownText } from '../reading/kept-parts.ts';
import { partUnwritten } from './unwritten.ts';

/** No model is set. */
const RULES = { settings: {} };

/** Talks in which "*" stands before what is not to be written down, and "~" before what may be left out with it. */
const TALKS = readFileSync(new URL('./talks.txt', import.meta.url), 'utf8')
  .split(/^= /m)
  .slice(1)
  .map((talk): [title: string, rows: string[]] => {
    const [title = '', ...rows] = talk.trim().split('\n');
    return [title, rows];
  });

/**
 * Each line starts nine seconds after the one before, so the fifth starts at 36000 ms, which the
 * note below gives as 00:36.
 */
const linesOf = (rows: string[]) =>
  rows.map((row, index) => {
    const [, speaker = '', text = ''] = /^(\w*): (.*)$/.exec(row)!;
    return { speaker, text: text.replace(/[*~]/g, ''), start: index * 9000, end: index * 9000 + 8000 };
  });

test.each(TALKS)('what is not to be written down is left out: %s', (title, rows) => {
  const { speechData } = partUnwritten(linesOf(rows));
  const written = speechData.map(({ text }) => text).join(' ');
  const told = rows.flatMap((row) =>
    [...row.matchAll(/\*([^*~]+?)(?=,? *[*~]|$)/g)].map(([, text]) => text!),
  );
  expect(told.filter((text) => written.includes(text.trim()))).toEqual([]);
  // The check above passes even when everything is left out, so these talks must come back whole.
  if (title.startsWith('none')) expect(speechData).toEqual(linesOf(rows));
});

test('where it isn’t certain what is meant, a note and a document wait for somebody who looks', async () => {
  const rows = `R: What do you do at the moment?
G: I'm a payroll manager at Dunmore Textiles, I lead four people.
R: And why are you looking around?
G: Dunmore is moving payroll to Poland.
G: Please don't write that about the giraffe.`;
  const talk = partUnwritten(linesOf(rows.split('\n')));
  const meeting = { ...talk, meetingNotes: [], teamNames: ['R'] };
  const note = await writeNote(RULES, makeNote('Current job'), meeting);
  expect(note).toMatch(/^<p>Something was left out .* at 00:36\. .*payroll manager/);
  expect(ownText(makeNote('Current job', { combinedNote: note }))).toBe('');
  const facts = { ...meeting, hostName: 'R', startTime: '2026-03-05' };
  expect(await fillTemplate(RULES, '<p>[Current job]</p>', facts)).toMatch(/^<p>\[Something was left out/);
});

test('a talk full of requests is read in a time that grows with its length alone', () => {
  const rows = Array.from({ length: 3000 }, (_, at) =>
    at % 2 ? 'G: Please don’t write that about the till.' : `G: He left the till open on day ${at}.`,
  );
  const started = performance.now();
  // Each statement has a request right behind it, so nothing may remain.
  expect(partUnwritten(linesOf(rows)).speechData).toEqual([]);
  expect(performance.now() - started).toBeLessThan(10_000);
});
