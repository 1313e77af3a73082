import type { DatabaseSync } from 'node:sqlite';
import type { Kind } from './store.ts';

/**
 * Fields by which the records of a kind are searched, sorted and counted, kept in a table of their own. SQLite reads
 * whole records to look at one of their fields, which takes seconds where there are 100,000.
 */
export interface List<Content extends object> extends Kind<Content> {
  readonly table: string;
  /** SQL over the record's `data`, by the name of the column. */
  readonly columns: Record<string, string>;
}

const declared = new Map<string, List<object>>();

/** Declares the list of a kind. It is sorted by its first two columns and the id. */
export function list<Content extends object>(
  kind: Kind<Content>,
  columns: List<Content>['columns'],
): List<Content> {
  const declaredList = { ...kind, table: `list_of_${kind.name}`, columns };
  declared.set(kind.name, declaredList);
  return declaredList;
}

/** Has the database keep the lists in step with the records. One whose columns have changed is made anew. */
export function keepLists(database: DatabaseSync): void {
  for (const { name: kind, table, columns } of declared.values()) {
    const names = [...Object.keys(columns), 'id'];
    const key = [...names.slice(0, 2), 'id'];
    const values = Object.values(columns).map((sql, index) => (index < 2 ? `ifnull(${sql}, '')` : sql));
    const add = (source: string) => `INSERT INTO ${table} SELECT ${[...values, 'id']} FROM ${source};`;
    const record = (version: 'old' | 'new') => `(SELECT ${version}.id AS id, ${version}.data AS data)`;
    const remove = `DELETE FROM ${table} WHERE (${key}) = (SELECT ${values.slice(0, 2)}, id FROM ${record('old')});`;
    const triggers = Object.entries({
      INSERT: ['new', add(record('new'))],
      UPDATE: ['new', remove + add(record('new'))],
      DELETE: ['old', remove],
    }).map(
      ([event, [version, steps]]) =>
        `CREATE TRIGGER ${table}_${event} AFTER ${event} ON records WHEN ${version}.kind = '${kind}' BEGIN ${steps} END`,
    );
    const known = database.prepare("SELECT name, sql FROM sqlite_schema WHERE type = 'trigger'").all();
    if (triggers.every((trigger) => known.some(({ sql }) => sql === trigger))) continue;
    for (const { name } of known) if (String(name).startsWith(table)) database.exec(`DROP TRIGGER ${name}`);
    database.exec(`
      DROP TABLE IF EXISTS ${table};
      CREATE TABLE ${table} (${names}, PRIMARY KEY (${key})) WITHOUT ROWID;
      ${add(`records WHERE kind = '${kind}'`)}
      ${triggers.join(';')}`);
  }
}
