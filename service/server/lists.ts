import type { DatabaseSync } from 'node:sqlite';
import type { Condition, Kind } from './store.ts';

// Index tables, like materialised views.

/**
 * Fields by which the records of a kind are searched, sorted and counted, kept in a table of their own. SQLite reads
 * whole records to look at one of their fields, which takes seconds where there are 100,000.
 */
export interface List<Content extends object> extends Kind<Content> {
  readonly table: string;
  /** SQL over the record's `data` and `place`, by the name of the column. */
  readonly columns: Record<string, string>;
  /**
   * Columns by which records are mostly counted. They have an index of their own, as a list also holds long texts. Its
   * first column may be left out of a condition.
   */
  readonly counted: string[];
}

const declared = new Map<string, List<object>>();

/** Declares the list of a kind. It is sorted by its first two columns and the id. */
export function list<Content extends object>(
  kind: Kind<Content>,
  columns: List<Content>['columns'],
  counted: string[] = [],
): List<Content> {
  const declaredList = { ...kind, table: `list_of_${kind.name.replaceAll('-', '_')}`, columns, counted };
  declared.set(kind.name, declaredList);
  return declaredList;
}

const indexOf = ({ table }: List<object>) => `${table}_counted`;

/** Source of a count in SQL: the small index where it holds all that the conditions look at. */
export function countedFrom(list: List<object>, conditions: Condition[]): string {
  const { table, columns, counted } = list;
  const isLookedAt = (column: string) => conditions.some(([text]) => text.includes(column));
  const others = Object.keys(columns).filter((column) => !counted.includes(column));
  return counted.length === 0 || others.some(isLookedAt) ? table : `${table} INDEXED BY ${indexOf(list)}`;
}

/** Statistics of the lists' indexes; see those of the records. */
export const statisticsOfLists = () =>
  [...declared.values()].flatMap((list) => [
    [list.table, list.table, '1000000 100000 2 1'],
    ...(list.counted.length > 0 ? [[list.table, indexOf(list), '1000000 10000 8000 4000 2']] : []),
  ]);

/** Has the database keep the lists in step with the records. One whose columns have changed is made anew. */
export function keepLists(database: DatabaseSync): void {
  for (const list of declared.values()) {
    const { name: kind, table, columns, counted } = list;
    const names = [...Object.keys(columns), 'id'];
    const key = [...names.slice(0, 2), 'id'];
    const values = Object.values(columns).map((sql, index) => (index < 2 ? `ifnull(${sql}, '')` : sql));
    const add = (source: string) => `INSERT INTO ${table} SELECT ${[...values, 'id']} FROM ${source};`;
    const record = (version: 'old' | 'new') =>
      `(SELECT ${version}.id AS id, ${version}.data AS data, ${version}.place AS place)`;
    const remove = `DELETE FROM ${table} WHERE (${key}) = (SELECT ${values.slice(0, 2)}, id FROM ${record('old')});`;
    const triggers = Object.entries({
      INSERT: ['new', add(record('new'))],
      UPDATE: ['new', remove + add(record('new'))],
      DELETE: ['old', remove],
    }).map(
      ([event, [version, steps]]) =>
        `CREATE TRIGGER ${table}_${event} AFTER ${event} ON records WHEN ${version}.kind = '${kind}' BEGIN ${steps} END`,
    );
    const indexes = counted.length > 0 ? [`CREATE INDEX ${indexOf(list)} ON ${table} (${counted})`] : [];
    const known = database.prepare('SELECT type, name, sql FROM sqlite_schema').all();
    if ([...triggers, ...indexes].every((wanted) => known.some(({ sql }) => sql === wanted))) continue;
    for (const { type, name } of known) {
      if (type === 'trigger' && String(name).startsWith(table)) database.exec(`DROP TRIGGER ${name}`);
    }
    database.exec(`
      DROP TABLE IF EXISTS ${table};
      CREATE TABLE ${table} (${names}, PRIMARY KEY (${key})) WITHOUT ROWID;
      ${add(`records WHERE kind = '${kind}'`)}
      ${[...indexes, ...triggers].join(';')}`);
  }
}
