/*
 * Checks how a streamed answer is put together, without a server. `piece` makes one chunk, `send`
 * writes chunks as `data:` lines, and `joinPieces` has to turn them into a whole answer, a status
 * or nothing.
 */
import { expect, test } from 'vitest';
import { joinPieces, saysNothing } from './join-pieces.ts';

const send = (...pieces: object[]) => pieces.map((piece) => `data: ${JSON.stringify(piece)}\n\n`).join('');
const piece = (delta: object, finish_reason: string | null = null) => ({
  choices: [{ delta, finish_reason }],
});

test('an answer in pieces is the same as one that came at once', () => {
  const usage = { prompt_tokens: 9 };
  const sent = `: ping\n\n${send(
    piece({ role: 'assistant', content: null }),
    piece({ reasoning: 'Hm' }),
    piece({ reasoning: '.' }),
    piece({ content: 'She wants\u2028' }),
    piece({ content: 'nights.' }),
    piece({}, 'stop'),
    { choices: [], usage },
  )}data: [DONE]\n\n`;
  // JSON leaves U+2028 unescaped, so the stream may be split at \n alone. No piece has
  // reasoning_content or refusal, and joining no parts gives ''.
  const message = { content: 'She wants\u2028nights.', reasoning: 'Hm.', reasoning_content: '', refusal: '' };
  const choices = [{ message, finish_reason: 'stop' }];
  expect(joinPieces(sent)).toEqual({ content: { choices, usage, isInPieces: true } });
});

test('no answer is one that failed, or breaks off', () => {
  const half = piece({ content: 'She wants' });
  expect(joinPieces(send(half, { error: { code: 400, message: 'Too long' } }))).toEqual({ status: 400 });
  // Without a code, Number(undefined) is NaN, which falls back to 500.
  expect(joinPieces(send(half, { error: { message: 'Failed' } }))).toEqual({ status: 500 });
  expect(joinPieces(send(half))).toBeUndefined();
});

test.each([
  [':\n\n', true],
  [': keep-alive\n\n', true],
  ['data: {}\n\n', false],
])('tells whether a server only keeps its line open: %j', (sent, isNothing) =>
  expect(saysNothing(sent)).toBe(isNothing),
);
