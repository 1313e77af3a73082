import { hashKey } from '@tanstack/react-query';
import { ChangedMeanwhile } from './changed-meanwhile.ts';

type Entry = Record<string, unknown> | string;
type KeyOf = (entry: never) => unknown;

const isSame = (a: unknown, b: unknown) => hashKey([a]) === hashKey([b]);
const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const nameOf = (entry: Entry) => (typeof entry === 'string' ? entry : entry.name);

/** Each entry's index in the list before, -1 for a new one. Renamed entries are found by their place. */
function placesIn(before: Entry[], list: Entry[], keyOf: KeyOf): number[] {
  const keys: unknown[] = before.map((entry) => keyOf(entry as never));
  const places = list.map((entry) => {
    const place = keys.indexOf(keyOf(entry as never));
    // Each index is used once, so that entries with equal keys stay apart.
    if (place >= 0) keys[place] = null;
    return place;
  });
  const isRenamed = (at: number) => keyOf === nameOf && list.length === before.length && !places.includes(at);
  return places.map((place, at) => (place < 0 && isRenamed(at) ? at : place));
}

function joinLists(before: Entry[], mine: Entry[], theirs: Entry[], keyOf: KeyOf): Entry[] {
  const [my, their] = [mine, theirs].map((entries) => ({
    entries,
    places: placesIn(before, entries, keyOf),
  }));
  // The order of entries is the member's if they have changed it, else the colleague's.
  const known = my!.places.filter((place) => place >= 0);
  const isReordered = known.some((place, at) => at > 0 && place < known[at - 1]!);
  const [first, second] = isReordered ? [my!, their!] : [their!, my!];

  /** Joins both versions of an entry; empty if one side has deleted it and the other left it unchanged. */
  const joinEntry = (entry: Entry, place: number, other: typeof first): Entry[] => {
    const isCounterpart = (one: Entry, at: number) =>
      other.places[at] === place && (place >= 0 || keyOf(one as never) === keyOf(entry as never));
    const counterpart = other.entries.find(isCounterpart);
    if (counterpart === undefined) return isSame(before[place], entry) ? [] : [entry];
    const [own, foreign] = other === my ? [counterpart, entry] : [entry, counterpart];
    return [joinVersions(before[place]!, own, foreign, keyOf)];
  };
  const joined = first.entries.flatMap((entry, at) => joinEntry(entry, first.places[at]!, second));
  // Entries that only the other list has are added at the index that they have there.
  for (const [at, entry] of second.entries.entries()) {
    const place = second.places[at]!;
    const isThere = first.places.includes(place) && place >= 0;
    const isTaken = joined.some((one) => keyOf(one as never) === keyOf(entry as never));
    if (!isThere && !isTaken) joined.splice(at, 0, ...joinEntry(entry, place, first));
  }
  return joined;
}

/** Joins two versions of a record. Where both have changed the same, `mine` wins. */
export function joinVersions<Value>(before: Value, mine: Value, theirs: Value, keyOf: KeyOf = nameOf): Value {
  if (isSame(before, mine)) return theirs;
  if (isSame(before, theirs)) return mine;
  const versions = [before, mine, theirs];
  if (versions.every(Array.isArray)) {
    return joinLists(before as Entry[], mine as Entry[], theirs as Entry[], keyOf) as Value;
  }
  if (!versions.every(isRecord)) return mine;
  const [old, my, their] = versions as Record<string, unknown>[];
  const names = Object.keys({ ...their, ...my });
  return Object.fromEntries(
    names.map((name) => [name, joinVersions(old![name], my![name], their![name], keyOf)]),
  ) as Value;
}

/** A record's content without the order of its lists, for comparisons. */
const contentOf = (value: unknown): unknown =>
  Array.isArray(value)
    ? value.map((entry) => hashKey([contentOf(entry)])).toSorted()
    : isRecord(value)
      ? Object.fromEntries(Object.entries(value).map(([name, part]) => [name, contentOf(part)]))
      : value;

/**
 * Joins a member's changes to a record that is stored as a whole with those that colleagues have stored since the
 * member opened it. Where both have changed the same, it refuses; a second try that passes the refusal back keeps the
 * member's version. Entries of lists are recognised by their names, unless `keyOf` gives something that never changes.
 */
export function joinChanges<Value>(
  before: Value,
  mine: Value,
  theirs: Value,
  refusal?: ChangedMeanwhile,
  keyOf: KeyOf = nameOf,
): Value {
  const joined = joinVersions(before, mine, theirs, keyOf);
  const theirsFirst = joinVersions(before, theirs, mine, keyOf);
  const stored = hashKey([theirs]);
  if (refusal?.stored !== stored && !isSame(contentOf(joined), contentOf(theirsFirst))) {
    throw new ChangedMeanwhile('same_changed', stored);
  }
  return joined;
}
