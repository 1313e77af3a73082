/** An entry of a list without ids. Its key is made of its content and a number among equal ones. */
export interface Known<Entry> {
  key: string;
  entry: Entry;
  /** The entry as JSON; equal entries share it. */
  content: string;
}

export function knowEntries<Entry>(entries: readonly Entry[]): Known<Entry>[] {
  const counts = new Map<string, number>();
  return entries.map((entry) => {
    const content = JSON.stringify(entry);
    const number = (counts.get(content) ?? 0) + 1;
    counts.set(content, number);
    return { key: `${number} ${content}`, entry, content };
  });
}

/** Finds entries in a newer list. It may hold fewer of several equal ones, so the number needn't match. */
function findAgain<Entry>(entries: readonly Entry[], wanted: readonly Known<Entry>[]): Set<Entry> {
  const equal = Map.groupBy(knowEntries(entries), ({ content }) => content);
  const found = new Set<Entry>();
  for (const { key, content } of wanted) {
    const left = (equal.get(content) ?? []).filter(({ entry }) => !found.has(entry));
    const match = left.find((one) => one.key === key) ?? left.at(-1);
    if (match) found.add(match.entry);
  }
  return found;
}

/** The list without these entries; one that a colleague has deleted already is no error. */
export function removeEntries<Entry>(entries: readonly Entry[], doomed: readonly Known<Entry>[]): Entry[] {
  const found = findAgain(entries, doomed);
  return entries.filter((entry) => !found.has(entry));
}

export function replaceEntry<Entry>(entries: readonly Entry[], old: Known<Entry>, next: Entry): Entry[] {
  const [found] = findAgain(entries, [old]);
  if (!found) throw new Error('entry_changed');
  return entries.map((entry) => (entry === found ? next : entry));
}

const collator = new Intl.Collator();

/** Sorts entries by a text; equal ones keep their order in both directions. */
export function sortEntries<Entry>(
  entries: readonly Known<Entry>[],
  textOf: (entry: Entry) => string,
  order: 'asc' | 'desc',
): Known<Entry>[] {
  const sign = order === 'asc' ? 1 : -1;
  return entries.toSorted((a, b) => sign * collator.compare(textOf(a.entry), textOf(b.entry)));
}
