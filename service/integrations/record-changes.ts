import { isDeepStrictEqual } from 'node:util';
import type { FieldValue, RecordField } from '../../src/fields/fields.ts';

/** Values by the ids of their fields. */
export type Values = Record<string, FieldValue>;

/** What somebody has done to a record at once. */
export interface Change {
  /** Meeting from whose page it came. What people have typed into the record itself has none. */
  meetingId?: string;
  /** Values of the same fields until then, without what the meeting had told before. The first versions kept none. */
  before?: Values;
  values: Values;
  /** What the meeting told of these fields. It replaces what it told before; anything else was typed. */
  told?: Values;
  /** What the record has lost of it again: what the meeting told, or all. */
  takenBack?: 'told' | 'all';
}

/** Whether a field's values have pieces, each of which counts for itself: the options of a list, the lines of comments. */
const hasPieces = ({ type, schema }: RecordField) => type === 'multi-select' || schema.isAddedTo === true;

const toPieces = (value: FieldValue = null): string[] =>
  Array.isArray(value) ? value : value ? String(value).split('\n') : [];

type Pieces = Set<string>;

const toSet = (value?: FieldValue): Pieces => new Set(toPieces(value));

const areIn = (pieces: Pieces, others: Pieces): boolean => [...pieces].every((piece) => others.has(piece));

function toValue({ type }: RecordField, pieces: string[]): FieldValue {
  if (pieces.length === 0) return null;
  return type === 'multi-select' ? pieces : pieces.join('\n');
}

/**
 * Does to a value what was done to another. Of its pieces, those go that were taken out, and those come that were new, or told
 * again. They stand before the piece that followed them, or at the end.
 */
function redo(
  field: RecordField,
  value: FieldValue,
  { before, after, told }: { before: FieldValue; after: FieldValue; told?: FieldValue },
): FieldValue {
  if (isDeepStrictEqual(value, before)) return after;
  if (!hasPieces(field))
    return isDeepStrictEqual(before, after) && !isDeepStrictEqual(after, told) ? value : after;
  const [held, had, has, tells] = [value, before, after, told].map(toSet) as [Pieces, Pieces, Pieces, Pieces];
  const ahead = new Map<string, string[]>();
  let added: string[] = [];
  for (const piece of toPieces(after)) {
    if (!held.has(piece)) {
      if (tells.has(piece) || !had.has(piece)) added.push(piece);
    } else if (added.length > 0) {
      ahead.set(piece, added);
      added = [];
    }
  }
  const kept = toPieces(value).filter((piece) => has.has(piece) || !had.has(piece));
  const merged = kept.flatMap((piece) => {
    const first = ahead.get(piece) ?? [];
    ahead.delete(piece);
    return [...first, piece];
  });
  return toValue(field, [...merged, ...added]);
}

/** Whether a field holds all that a meeting tells. */
export const isHeld = (field: RecordField, value: FieldValue, told: FieldValue): boolean =>
  hasPieces(field) ? areIn(toSet(told), toSet(value)) : isDeepStrictEqual(value, told);

/** Whether any of the others says what a piece does. A line may say what is in another one. */
const isAmong = ({ type }: RecordField, piece: string, others: string[]): boolean =>
  others.some((other) => (type === 'text' ? other.includes(piece) : other === piece));

/** Parts a change: what a field held once the meeting's part was done, and the member's own was not. */
function afterTold(field: RecordField, before: FieldValue, after: FieldValue, told?: FieldValue): FieldValue {
  if (told === undefined) return before;
  const [has, tells] = [toSet(after), toPieces(told)];
  // A meeting takes out only what it says as well.
  const left = toPieces(before).filter((piece) => has.has(piece) || !isAmong(field, piece, tells));
  // Whoever words otherwise what was told corrects it.
  const isCorrected = tells.some((piece) => !has.has(piece) && !isAmong(field, piece, left));
  if (!hasPieces(field) || isCorrected) return after;
  return toValue(field, [...left, ...tells.filter((piece) => has.has(piece) && !left.includes(piece))]);
}

/** What a field held before any change. */
export const startOf = ({ id }: RecordField, changes: Change[]): FieldValue =>
  changes.find(({ values }) => id in values)?.before?.[id] ?? null;

/**
 * Value of a field: what stood there at first, with all that still counts of the changes. However often some of it was taken back
 * and brought again, the same changes make the same value.
 */
export function sumUp(field: RecordField, changes: Change[], start = startOf(field, changes)): FieldValue {
  const { id } = field;
  const latest = new Map(
    changes.filter(({ told = {} }) => id in told).map((change) => [change.meetingId, change]),
  );
  let value = start;
  for (const change of changes) {
    const { meetingId, before: { [id]: before = value } = {}, values, told, takenBack } = change;
    const after = values[id];
    if (after === undefined) continue;
    const isReplaced = (latest.get(meetingId) ?? change) !== change;
    if (!takenBack && !isReplaced) value = redo(field, value, { before, after, told: told?.[id] });
    else if (takenBack !== 'all' && told)
      value = redo(field, value, { before: afterTold(field, before, after, told[id]), after });
  }
  return value;
}

/** What a field that holds `value` would hold without what a meeting has told. */
export function sumWithout(
  field: RecordField,
  { meetingId, changes, value }: { meetingId: string; changes: Change[]; value: FieldValue },
): FieldValue {
  const isOwn = (change: Change) => change.meetingId === meetingId && field.id in change.values;
  if (!changes.some(isOwn)) return value;
  return sumUp(
    field,
    changes.map((change) => (isOwn(change) ? { ...change, takenBack: change.takenBack ?? 'told' } : change)),
  );
}

/** What a field would hold if a meeting told this now. `others` is what it would hold without the meeting. */
export function propose(
  field: RecordField,
  { value, others, told }: { value: FieldValue; others: FieldValue; told: FieldValue },
): FieldValue {
  if (!hasPieces(field)) return told;
  const [rest, tells] = [toSet(others), toPieces(told)];
  const held = toPieces(value);
  const kept = held.filter(
    (piece) => tells.includes(piece) || (rest.has(piece) && !(piece && isAmong(field, piece, tells))),
  );
  const added = tells.filter((piece) => !isAmong(field, piece, kept));
  return kept.length === held.length && added.length === 0 ? value : toValue(field, [...kept, ...added]);
}
