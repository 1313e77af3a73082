/*
 * What Safari 17 lacks of the few newer functions that pages use. It is loaded before all else. Others may not be used: a test
 * names them.
 */

// biome-ignore lint/suspicious/noExplicitAny: the compiler takes them for given.
const [Urls, Maps, Promises]: any[] = [URL, Map, Promise];

Urls.parse ??= (url: string | URL, base?: string | URL) =>
  URL.canParse(url, base) ? new URL(url, base) : null;

Maps.groupBy ??= <Key, Item>(items: Iterable<Item>, keyOf: (item: Item, index: number) => Key) => {
  const groups = new Map<Key, Item[]>();
  let index = 0;
  for (const item of items) {
    const key = keyOf(item, index++);
    const group = groups.get(key);
    if (group) group.push(item);
    else groups.set(key, [item]);
  }
  return groups;
};

Promises.withResolvers ??= <Value>() => {
  let settle!: Pick<PromiseWithResolvers<Value>, 'resolve' | 'reject'>;
  const promise = new Promise<Value>((resolve, reject) => {
    settle = { resolve, reject };
  });
  return { promise, ...settle };
};
