import type { PathArguments } from './api/paths.ts';

/** Text in which a path's parameters are filled; the compiler still knows the path. */
export type FilledPath<Path extends string> = string & { readonly path: Path };

/** Paths of a table by name: each a text, or a function of the path's parameters in their order. */
type PathBuilders<Table> = {
  readonly [Key in keyof Table]: Table[Key] extends string
    ? PathArguments<Table[Key]> extends []
      ? Table[Key]
      : (...values: PathArguments<Table[Key]>) => FilledPath<Table[Key]>
    : PathBuilders<Table[Key]>;
};

/** Fills a path's parameters. Each value stays within its own segment or query value. */
function fillPath(template: string, values: readonly (string | boolean)[]): string {
  let next = 0;
  return template.replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = String(values[next++]);
    // Browsers resolve these two to another path, encoded or not.
    if (value === '.' || value === '..') throw new Error(`"${value}" can't stand for ${name} in a path`);
    return encodeURIComponent(value);
  });
}

export function toPathBuilders<Table extends object>(table: Table): PathBuilders<Table> {
  const builders = Object.entries(table).map(([key, entry]) => {
    if (typeof entry !== 'string') return [key, toPathBuilders(entry)];
    if (!entry.includes('{')) return [key, entry];
    return [key, (...values: (string | boolean)[]) => fillPath(entry, values)];
  });
  return Object.fromEntries(builders);
}
