// Servers that are asked for an answer in pieces send lines such as `data: {"choices":[{"delta":{"content":"She"}}]}`.

interface Piece {
  choices?: { delta?: Record<string, unknown>; finish_reason?: string | null }[];
  usage?: object | null;
  error?: { code?: unknown };
}

/** Whether a server only keeps its line open, as with ": ping". Some do so when they are already ended. */
export const saysNothing = (sent: string): boolean =>
  sent.split('\n').every((line) => /^(?::|\s*$)/.test(line));

function parse(text: string): Piece[] {
  try {
    return [Object(JSON.parse(text))];
  } catch {
    return [];
  }
}

/** A part of the message, from all pieces that have some of it: a text, unless a server sends it as a list. */
function joinPart(deltas: Record<string, unknown>[], name: string): unknown {
  const parts = deltas.flatMap((delta) => delta[name] ?? []);
  return parts.every((part) => typeof part === 'string') ? parts.join('') : parts;
}

/** An answer in pieces as if it had come at once, or the status of a failure. Nothing for one that breaks off. */
export function joinPieces(sent: string): { content: object } | { status: number } | undefined {
  const lines = sent.split('\n').filter((line) => line.startsWith('data:'));
  const data = lines.map((line) => line.slice('data:'.length).trim());
  const pieces = data.flatMap(parse);
  const { error } = pieces.find((piece) => piece.error) ?? {};
  if (error) return { status: Number(error.code) || 500 };
  const choices = pieces.flatMap((piece) => piece.choices?.[0] ?? []);
  const end = choices.find((choice) => choice.finish_reason);
  if (!end && !data.includes('[DONE]')) return undefined;
  const deltas = choices.map(({ delta }) => delta ?? {});
  const names = ['content', 'reasoning_content', 'reasoning', 'refusal'];
  const message = Object.fromEntries(names.map((name) => [name, joinPart(deltas, name)]));
  const { usage } = pieces.findLast((piece) => piece.usage) ?? {};
  return { content: { choices: [{ message, finish_reason: end?.finish_reason }], usage, isInPieces: true } };
}
