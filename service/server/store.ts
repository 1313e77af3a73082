import { randomBytes } from 'node:crypto';
import { mkdirSync } from 'node:fs';
import { open } from 'node:fs/promises';
import path from 'node:path';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';
import { toPlainLetters } from '../../src/ui/text.ts';
import { newId } from './ids.ts';
import { countedFrom, keepLists, type List, statisticsOfLists } from './lists.ts';
import { Refusal } from './refusal.ts';

export interface Stored {
  $id: string;
  $createdAt: string;
  $updatedAt: string;
}

/** Kind of record: its name and the type of its content. */
export interface Kind<Content extends object> {
  readonly name: string;
  readonly content?: Content;
  /** Whether its records are long and found by their ids alone. They are kept where no index reads all of them. */
  readonly isLong?: boolean;
  /** Whether its records are parts of meetings, which they name as `meetingId` or by their own ids. They go with them. */
  readonly isOfMeeting?: boolean;
  /** Most characters that a team's records take together, where lists come with all of them. */
  readonly mostOfTeam?: number;
}

const declared = new Map<string, Kind<object>>();

/** Declares a kind of record, once: two kinds of one name would read each other's records. */
export function kind<Content extends object>(
  name: string,
  options: Omit<Kind<Content>, 'name'> = {},
): Kind<Content> {
  if (declared.has(name)) throw new Error(`Two kinds of record are named "${name}"`);
  const declaredKind = { name, ...options };
  declared.set(name, declaredKind);
  return declaredKind;
}

/** Values of a record for the columns `data`, which indexes read, and `long`. */
const toColumns = ({ isLong }: Kind<object>, record: object): [data: string, long: string | null] =>
  isLong ? ['{}', JSON.stringify(record)] : [JSON.stringify(record), null];

type Match<Content> = { [Key in keyof Content]?: Content[Key] } & { $id?: string };

/**
 * Fields by which records are often looked up, each with the number of records of a kind that may share a value. Each has an
 * index of the records that have it, in the order in which they were made, so that a page is read without the others.
 */
const INDEXED = Object.entries({
  teamId: 1000,
  accountId: 300,
  subscriptionId: 300,
  roleId: 100,
  startTime: 10,
  meetingId: 5,
  email: 2,
  value: 2,
  sidInWindows: 2,
});

/**
 * What SQLite takes for granted of each index: how many records there are, and how many of them share the index's first
 * column, its first two, and so on. Counting takes a second where there are 100,000 meetings, and misleads: most records
 * have no `meetingId`, so that SQLite would rather read a whole kind than look for those of a meeting.
 */
const STATISTICS = [
  ['records', 'records', '1000000 50000 1'],
  ['records', 'by_place', '1000000 1'],
  ...INDEXED.map(([name, sharing]) => ['records', `by_${name}`, `1000000 50000 ${sharing} 2 1`]),
];

/** Condition in SQL with question marks, and the values for them. It's over `field('name')`, or over a list's columns. */
export type Condition = [text: string, ...values: SQLInputValue[]];

/** Field of a record in a condition. */
export const field = (name: string) => `json_extract(data, '$.${name}')`;

/** Condition that a record's field has this value. */
export const isEqual = (name: string, value: SQLInputValue): Condition => [`${field(name)} = ?`, value];

const CREATION = field('"$createdAt"');

/** Orders in which records were made. */
export const OLDEST_FIRST = `${CREATION}, place`;
export const NEWEST_FIRST = `${CREATION} DESC, place DESC`;

/** Condition that a value stands in a list, which is handed over as JSON text. */
export const isOneOf = (value: string) => `${value} IN (SELECT value FROM json_each(?))`;

/** Condition that any entry of a record's own list stands in the one handed over. */
export const holdsOneOf = (entries: string) =>
  `EXISTS (SELECT 1 FROM json_each(${entries}) AS entry WHERE ${isOneOf('entry.value')})`;

/**
 * Condition for the boxes that are ticked in a filter. A record is listed that has a ticked option, whatever else it has, so that
 * a further tick takes nothing away. Of one that has none, no tick says anything: it's listed while most boxes are ticked, unless
 * `isOtherListed` tells more.
 */
export function passesTicks(
  options: string[],
  ticked: string[],
  holdsOne: (values: string[]) => Condition,
  isOtherListed = ticked.length > options.length / 2,
): Condition {
  const unticked = options.filter((option) => !ticked.includes(option));
  if (unticked.length === 0) return ['TRUE'];
  const isTicked = holdsOne(ticked);
  if (!isOtherListed) return isTicked;
  const [isUnticked, ...values] = holdsOne(unticked);
  return [`(${isTicked[0]}) IS TRUE OR (${isUnticked}) IS NOT TRUE`, ...isTicked.slice(1), ...values];
}

const secrets = kind<{ value: string }>('secrets');

interface Page {
  orderBy: string | Condition;
  limit: number;
  offset?: number;
}

function endOfPage({ orderBy, limit, offset = 0 }: Page): Condition {
  const [order, ...values] = typeof orderBy === 'string' ? [orderBy] : orderBy;
  return [`ORDER BY ${order} LIMIT ${Math.trunc(limit)} OFFSET ${Math.trunc(offset)}`, ...values];
}

/** Most characters of a page's records, which are read and answered at once. */
const LARGEST_PAGE = 3_000_000;

/** Most statements that are kept prepared. */
const MOST_STATEMENTS = 500;

/**
 * Data of the service: JSON records by kind in one SQLite file. Nothing is cached, so that several
 * processes (the service, a test that prepares a team) can work on the same file.
 */
export class Store {
  #database: DatabaseSync;
  readonly #statements = new Map<string, StatementSync>();
  #depth = 0;
  /** File in which SQLite notes each change at first. */
  readonly #log: string;
  #lastWrite: Promise<unknown> = Promise.resolve();
  /** Write to the disk that hasn't begun yet, and will hold all that is stored until then. */
  #nextWrite?: Promise<void>;

  constructor(file: string) {
    this.#log = `${file}-wal`;
    if (file !== ':memory:') mkdirSync(path.dirname(file), { recursive: true, mode: 0o700 });
    this.#database = new DatabaseSync(file, { timeout: 10_000 });
    this.#database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;');
    // Reads go by way of memory: one that passes over thousands of records is twice as fast.
    this.#database.exec(`PRAGMA mmap_size = ${2 ** 30}`);
    // Data may be larger than that. What lists are searched by stays in memory all the same.
    this.#database.exec('PRAGMA cache_size = -100000');
    this.#database.exec(
      'CREATE TABLE IF NOT EXISTS records (kind TEXT, id TEXT, data TEXT, PRIMARY KEY (kind, id)) WITHOUT ROWID',
    );
    this.#addPlaces();
    this.#addColumn('long', 'TEXT');
    this.transaction(() => this.#keepIndexes());
    // SQLite's own functions know only the letters from A to Z.
    this.#database.function('plain_letters', { deterministic: true }, (text) => toPlainLetters(String(text)));
    this.transaction(() => keepLists(this.#database));
    this.#setStatistics();
  }

  /** Without statistics SQLite passes over the indexes and reads all records of a kind. */
  #setStatistics(): void {
    const wanted = JSON.stringify([...STATISTICS, ...statisticsOfLists()]);
    this.transaction(() => {
      // Makes the table of statistics where there is none.
      this.#database.exec('ANALYZE sqlite_schema');
      const known = this.#database.prepare('SELECT tbl, idx, stat FROM sqlite_stat1 ORDER BY rowid').all();
      if (JSON.stringify(known.map((row) => Object.values(row))) === wanted) return;
      this.#database.exec('DELETE FROM sqlite_stat1');
      this.#database
        .prepare('INSERT INTO sqlite_stat1 SELECT value ->> 0, value ->> 1, value ->> 2 FROM json_each(?)')
        .run(wanted);
    });
    // Has SQLite read them.
    this.#database.exec('ANALYZE sqlite_schema');
  }

  /**
   * Places number the records as they are made, since several can be made within one millisecond. Those of earlier
   * versions have none and come first.
   */
  #addPlaces(): void {
    this.#addColumn('place', 'INTEGER');
    this.#database.exec('CREATE UNIQUE INDEX IF NOT EXISTS by_place ON records (place)');
  }

  /** Makes the indexes that are missing, and anew those that an earlier version made otherwise. */
  #keepIndexes(): void {
    const known = this.#database.prepare("SELECT sql FROM sqlite_schema WHERE type = 'index'").all();
    for (const [name] of INDEXED) {
      const columns = `kind, ${field(name)}, ${OLDEST_FIRST}`;
      const wanted = `CREATE INDEX by_${name} ON records (${columns}) WHERE ${field(name)} IS NOT NULL`;
      if (known.some(({ sql }) => sql === wanted)) continue;
      this.#database.exec(`DROP INDEX IF EXISTS by_${name}; ${wanted}`);
    }
  }

  /** Adds a column that the data of an earlier version lacks. */
  #addColumn(column: string, type: string): void {
    this.transaction(() => {
      const columns = this.#database.prepare("SELECT name FROM pragma_table_info('records')").all();
      if (columns.some(({ name }) => name === column)) return;
      this.#database.exec(`ALTER TABLE records ADD COLUMN ${column} ${type}`);
    });
  }

  /** Statement that was prepared before, where there is one: most take longer to read than to run. */
  #prepare(text: string): StatementSync {
    const statement = this.#statements.get(text) ?? this.#database.prepare(text);
    if (this.#statements.size === MOST_STATEMENTS) this.#statements.clear();
    this.#statements.set(text, statement);
    return statement;
  }

  get<Content extends object>(kind: Kind<Content>, id: string): (Content & Stored) | undefined {
    const row = this.#prepare('SELECT ifnull(long, data) AS data FROM records WHERE kind = ? AND id = ?').get(
      kind.name,
      id,
    );
    return row && JSON.parse(row.data as string);
  }

  /** Finds the records whose fields equal the given ones, in the order of their creation. */
  find<Content extends object>(
    kind: Kind<Content>,
    match: Match<Content> = {},
    limit = -1,
  ): (Content & Stored)[] {
    const fields = Object.entries(match).filter(([, value]) => value !== undefined);
    const conditions = fields.map(([field]) => {
      if (!/^[$\w]+$/.test(field)) throw new Error(`"${field}" is no field name`);
      // The text must equal that of the index, hence the field's name in its place.
      return ` AND json_extract(data, '$.${field.startsWith('$') ? `"${field}"` : field}') = ?`;
    });
    const values = fields.map(
      ([, value]) => (typeof value === 'boolean' ? Number(value) : value) as SQLInputValue,
    );
    return this.#prepare(
      `SELECT data FROM records WHERE kind = ?${conditions.join('')} ORDER BY ${OLDEST_FIRST} LIMIT ?`,
    )
      .all(kind.name, ...values, limit)
      .map((row) => JSON.parse(row.data as string));
  }

  first<Content extends object>(kind: Kind<Content>, match: Match<Content>): (Content & Stored) | undefined {
    return this.find(kind, match, 1)[0];
  }

  /** Reads the records with these ids at once. Those that are gone are left out. */
  getAll<Content extends object>(kind: Kind<Content>, ids: Iterable<string>): Map<string, Content & Stored> {
    const rows = this.#prepare(
      `SELECT id, ifnull(long, data) AS data FROM records
         WHERE kind = ? AND id IN (SELECT value FROM json_each(?))`,
    ).all(kind.name, JSON.stringify([...ids]));
    return new Map(rows.map(({ id, data }) => [id as string, JSON.parse(data as string)]));
  }

  #select(
    columns: string,
    kind: Kind<object> | List<object>,
    conditions: Condition[],
    [end, ...endValues]: Condition = [''],
    source = 'table' in kind ? kind.table : 'records',
  ) {
    const isList = 'table' in kind;
    const all: Condition[] = isList ? conditions : [['kind = ?', kind.name], ...conditions];
    const where = all.map(([text]) => `(${text})`).join(' AND ') || 'TRUE';
    return this.#prepare(`SELECT ${columns} FROM ${source} WHERE ${where} ${end}`).all(
      ...all.flatMap(([, ...values]) => values),
      ...endValues,
    );
  }

  /** Finds the ids alone, which is quick where records are many. */
  findIds(kind: Kind<object> | List<object>, conditions: Condition[], orderBy: string): string[] {
    const [found] = this.#select(`json_group_array(id ORDER BY ${orderBy}) AS ids`, kind, conditions);
    return JSON.parse(found!.ids as string);
  }

  /** Finds one page of the records, which may be too many to be read at once. */
  findPage<Content extends object>(
    kind: Kind<Content> | List<Content>,
    conditions: Condition[],
    page: Page,
  ): (Content & Stored)[] {
    const end = endOfPage(page);
    if ('table' in kind) {
      const ids = this.#select('id', kind, conditions, end).map(({ id }) => id as string);
      const found = this.getAll(kind, ids);
      return ids.map((id) => found.get(id)!);
    }
    return this.#select('data', kind, conditions, end).map((row) => JSON.parse(row.data as string));
  }

  /**
   * Finds one page for an answer, and whether others follow. Where records are long, it ends earlier. `beside` is the number of
   * characters that the answer has for each record, beside what is stored.
   */
  findPart<Content extends object>(
    list: List<Content>,
    conditions: Condition[],
    page: Page & { beside?: number },
  ): { found: (Content & Stored)[]; isLast: boolean } {
    const { limit, beside = 0 } = page;
    // One more than asked for tells whether there is a next page.
    const ids = this.#select('id', list, conditions, endOfPage({ ...page, limit: limit + 1 })).map(
      ({ id }) => id as string,
    );
    const read = this.#prepare('SELECT data FROM records WHERE kind = ? AND id = ?');
    const found: (Content & Stored)[] = [];
    let left = LARGEST_PAGE;
    for (const id of ids.slice(0, limit)) {
      const data = read.get(list.name, id)!.data as string;
      left -= data.length + beside;
      if (left < 0 && found.length > 0) break;
      found.push(JSON.parse(data));
    }
    return { found, isLast: found.length === ids.length };
  }

  /** Finds the records that were made last, the newest first, without reading any others. */
  findNewest<Content extends object>(kind: Kind<Content>, limit: number): (Content & Stored)[] {
    return this.#prepare('SELECT id FROM records WHERE kind = ? ORDER BY place DESC LIMIT ?')
      .all(kind.name, limit)
      .map(({ id }) => this.get(kind, id as string)!);
  }

  count(kind: Kind<object> | List<object>, conditions: Condition[]): number {
    const source = 'table' in kind ? countedFrom(kind, conditions) : undefined;
    return Number(this.#select('count(*) AS total', kind, conditions, undefined, source)[0]?.total);
  }

  /** Adds up what is too much to be read record by record: SQL over the table `records` (kind, id, data) or that of a list. */
  query<Row extends object>(text: string, ...values: SQLInputValue[]): Row[] {
    return this.#prepare(text).all(...values) as Row[];
  }

  /** Refuses what would make a team's list too long, for whoever reads it and for everybody else meanwhile. */
  #checkTeam({ name, mostOfTeam }: Kind<object>, record: object, before?: object): void {
    if (!mostOfTeam || !('teamId' in record)) return;
    const more = JSON.stringify(record).length - (before ? JSON.stringify(before).length : 0);
    if (more <= 0) return;
    const [row] = this.query<{ total: number }>(
      `SELECT total(length(data)) AS total FROM records WHERE kind = ? AND ${field('teamId')} = ?`,
      ...[name, record.teamId as string],
    );
    if (row && row.total + more > mostOfTeam) throw new Refusal(413, 'content_too_large');
  }

  /** Stores a new record. `$id` and the times may be given, otherwise they are made. */
  insert<Content extends object>(kind: Kind<Content>, content: Content & Partial<Stored>): Content & Stored {
    const now = new Date().toISOString();
    const record = { $id: newId(), $createdAt: now, $updatedAt: now, ...content };
    this.#checkTeam(kind, record);
    this.#prepare(
      `INSERT INTO records (kind, id, data, long, place)
         VALUES (?, ?, ?, ?, (SELECT ifnull(max(place), 0) + 1 FROM records))`,
    ).run(kind.name, record.$id, ...toColumns(kind, record));
    return record;
  }

  /** Changes some fields, or all that a function of the stored record returns. Undefined when the record is gone. */
  update<Content extends object>(
    kind: Kind<Content>,
    id: string,
    change: Partial<Content> | ((record: Content & Stored) => Partial<Content>),
  ): (Content & Stored) | undefined {
    return this.transaction(() => {
      const record = this.get(kind, id);
      if (!record) return undefined;
      const fields = typeof change === 'function' ? change(record) : change;
      const changed = { ...record, ...fields, $updatedAt: new Date().toISOString() };
      this.#checkTeam(kind, changed, record);
      this.#prepare('UPDATE records SET data = ?, long = ? WHERE kind = ? AND id = ?').run(
        ...toColumns(kind, changed),
        kind.name,
        id,
      );
      return changed;
    });
  }

  /** Changes the record with this id, or makes it. */
  save<Content extends object>(kind: Kind<Content>, id: string, content: Content): Content & Stored {
    return this.transaction(
      () => this.update(kind, id, content) ?? this.insert(kind, { ...content, $id: id }),
    );
  }

  remove(kind: Kind<object>, id: string): boolean {
    return this.#prepare('DELETE FROM records WHERE kind = ? AND id = ?').run(kind.name, id).changes > 0;
  }

  /** Removes a record and all that were made after it. */
  removeSince(kind: Kind<object>, id: string): void {
    this.#prepare(
      'DELETE FROM records WHERE place >= (SELECT place FROM records WHERE kind = ? AND id = ?)',
    ).run(kind.name, id);
  }

  /** Removes a meeting with all records that are parts of it. */
  removeMeeting(meetingId: string): void {
    this.transaction(() => {
      for (const part of declared.values()) {
        if (!part.isOfMeeting) continue;
        const named = this.find(part as Kind<{ meetingId: string }>, { meetingId });
        for (const $id of [meetingId, ...named.map((record) => record.$id)]) this.remove(part, $id);
      }
    });
  }

  /** Does all of the work's writes or none. A transaction within another joins it. */
  transaction<Result>(work: () => Result): Result {
    if (this.#depth > 0) return work();
    this.#database.exec('BEGIN IMMEDIATE');
    this.#depth++;
    try {
      const result = work();
      this.#database.exec('COMMIT');
      return result;
    } catch (error) {
      // On a full disk, SQLite has done so already.
      if (this.#database.isTransaction) this.#database.exec('ROLLBACK');
      throw error;
    } finally {
      this.#depth--;
    }
  }

  /**
   * Settles once all that was stored so far stays also after a power cut, which otherwise takes back the last half minute. Ask
   * for it before another copy goes, here or elsewhere. All who ask at the same time share one write to the disk, and the
   * process goes on meanwhile.
   */
  lasts(): Promise<void> {
    if (!this.#nextWrite) {
      this.#nextWrite = this.#lastWrite.then(() => {
        this.#nextWrite = undefined;
        return this.#writeThrough();
      });
      this.#lastWrite = this.#nextWrite.catch(() => {});
    }
    return this.#nextWrite;
  }

  async #writeThrough(): Promise<void> {
    const log = await open(this.#log, 'r+').catch((error) => {
      // Data in memory has none, and SQLite does without where it writes each change through by itself.
      if (error.code !== 'ENOENT') throw error;
    });
    await log?.datasync().finally(() => log.close());
  }

  /** Random secret of this installation, made when it is first asked for. */
  secret(name: string): string {
    return this.transaction(() => {
      const known = this.get(secrets, name);
      return (known ?? this.insert(secrets, { $id: name, value: randomBytes(32).toString('base64') })).value;
    });
  }

  close(): void {
    this.#database.close();
  }
}
