import { type PathArguments, paths } from './paths.ts';

type Endpoints<Table> = {
  readonly [Key in keyof Table]: Table[Key] extends string
    ? PathArguments<Table[Key]> extends []
      ? Table[Key]
      : (...values: PathArguments<Table[Key]>) => string
    : Endpoints<Table[Key]>;
};

/** Fills a path's parameters. Each value stays within its own segment or query value. */
export function fillPath(template: string, values: readonly (string | boolean)[]): string {
  let next = 0;
  return template.replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = String(values[next++]);
    // Browsers resolve these two to another path, encoded or not.
    if (value === '.' || value === '..') throw new Error(`"${value}" can't stand for ${name} in a path`);
    return encodeURIComponent(value);
  });
}

function toEndpoints(table: object): object {
  return Object.fromEntries(
    Object.entries(table).map(([key, entry]) => {
      if (typeof entry !== 'string') return [key, toEndpoints(entry)];
      if (!entry.includes('{')) return [key, entry];
      return [key, (...values: (string | boolean)[]) => fillPath(entry, values)];
    }),
  );
}

/** The service's paths by name: a text, or a function of the path's parameters in their order. */
export const endpoints = toEndpoints(paths) as Endpoints<typeof paths>;
