/*
 * Runs the script and template writers without a model, so that what comes back is a ready text,
 * or a frame where none fits, and compares its plain text. The tables go through three outcomes in
 * turn: a text that fits the prompt, a text under a line that names the differences, and a bare
 * frame. The last test follows an uploaded letter from its bytes to a template, and on to a filled
 * document.
 */
import { expect, test } from 'vitest';
import { plainText } from '../texts/html.ts';
import { readDocument } from '../texts/read-document.ts';
import { fillTemplate } from './documents/fill-template.ts';
import { templateFromDocument } from './documents/template-from-document.ts';
import { writeTemplate } from './documents/write-template.ts';
import { writeScript } from './meeting-types/write-script.ts';

/** No model is set. */
const RULES = { settings: {} };
/**
 * A writer that gives nothing yields an empty text here, so a row fails on its pattern instead of
 * throwing.
 */
const script = async (prompt: string) => plainText((await writeScript(RULES, prompt)) ?? '');
const template = async (prompt: string) => plainText((await writeTemplate(RULES, prompt)) ?? '');

// Most patterns begin with the text's own first line, so they also prove that no bracketed note
// was put above it. Listed things that the text already holds are not added again: of "shift
// pattern, salary", only the first comes under "Your Topics".
test.each([
  [script, 'A script for a software engineer interview with headings', /^Welcome\n.+Which languages/s],
  [script, 'Interview: shift pattern, salary', /^Welcome\n.+\nYour Topics\n• Shift pattern\nBackground/s],
  [script, 'Reference check about punctuality', /^Opening\n.+• Punctuality\n.+Would you hire them/s],
  [template, 'Candidate submittal', /^\[Name of the candidate\]\n/],
  [template, 'Thank-you e-mail after an interview', /^Hi \[First name\],\nThank you for taking/],
  [
    template,
    'Job ad: canteen, place of work',
    /\[About the company\]\nCanteen: \[Canteen\]\nWhat You Will Do\n/,
  ],
  [script, 'First call with a candidate', /^Welcome\n/],
  [script, 'Intro call with a new client', /^The Position\n/],
  [script, 'Call to reject a candidate', /^The Decision\n/],
  [script, 'Weekly call with a client', /^Candidates\n/],
  [script, 'Salary negotiation with a candidate', /^The Offer\n/],
  [template, 'Email to reject a candidate', /other candidates/],
  [template, 'Weekly update to the client', /^Hi .+\nHere is where we stand/],
  [template, 'Submit a candidate to a client', /^Hi .+\nI would like to introduce/],
  [template, 'Interview notes', /^Conversation on/],
  [template, 'Email to ask for a reference', /^Hi \[First name of the referee\]/],
])('%o gives the text that a prompt names, with what it lists: %s', async (write, prompt, text) =>
  expect(await write(prompt)).toMatch(text),
);

// One word that is neither a filler nor in the ready text brings the note. In the second row "for
// a nurse" is dropped as a mere job, and "Thirty questions" is what differs.
test.each([
  [script, 'Call to cancel an interview', 'script for an interview with a candidate'],
  [script, 'Reference check for a nurse. Thirty questions', 'script for a reference check on a candidate'],
  [script, 'Interview about 45 minutes long', 'script for an interview with a candidate'],
  [template, 'Rejection mail to a client', 'rejection letter to a candidate after an interview'],
])('%o says which text it gives for a prompt with other words: %s', async (write, prompt, name) =>
  expect((await write(prompt)).split('\n')[0]).toBe(
    `[This is Noterra’s ${name}. You asked for “${prompt}”. Please change what differs, and delete this line]`,
  ),
);

// The prompt loses its own brackets, as in "[references]", because it is quoted within a pair.
test.each([
  [
    script,
    'Ask about motivation and salary',
    /^Opening\n.+\n\[Ask about motivation and salary\]\nNext Steps\n/,
  ],
  [template, 'Send an email to a candidate', /^Hi .+\n\[Send an email to a candidate\]\nKind regards,/],
  [
    template,
    'A letter to the candidate that explains the offer',
    /^Hi .+\n\[A letter .+ offer\]\nKind regards,/,
  ],
  [
    template,
    'A list of documents that we need: passport, [references]',
    /^\[A list .+: passport, references\]$/,
  ],
])('%o gives a frame for a prompt that names no ready text, and says so: %s', async (write, prompt, text) => {
  const [line, ...frame] = (await write(prompt)).split('\n');
  expect(line).toBe(
    '[Noterra has no ready text for this. Please write what stands in brackets, and delete this line]',
  );
  // Joined again without the note, so that "^" stands for the frame's first line.
  expect(frame.join('\n')).toMatch(text);
});

test('an uploaded letter stays as it is, and each document of it waits for a look', async () => {
  const letter = 'Dear Ada,\n\nthis is what we offer:\n- 52,000 a year\n- a phone\n\nKind regards,\nEva';
  const found = await readDocument(new TextEncoder().encode(letter));
  const html = 'lines' in found ? await templateFromDocument(RULES, found.lines) : '';
  expect(plainText(html)).toMatch(/^\[This text .+ delete this line\]\nDear Ada,\n/);
  // Plain text has no empty lines and shows list items with "•", so the letter is brought to that
  // form before comparing.
  expect(plainText(html).split('\n').slice(1).join('\n')).toBe(
    letter.replaceAll('\n\n', '\n').replaceAll('- ', '• '),
  );
  const facts = { speechData: [], meetingNotes: [], teamNames: [], hostName: 'Eva', startTime: '2026-03-05' };
  const filled = await fillTemplate(RULES, html.replace('Ada', '[First name]'), {
    ...facts,
    guestName: 'Dan Moss',
  });
  // The note stands in brackets like a placeholder, yet filling must leave it, while "[First
  // name]" becomes the first word of the guest's name.
  expect(plainText(filled)).toContain(plainText(html).split('\n')[0]);
  expect(plainText(filled)).toContain('Dear Dan,');
});
