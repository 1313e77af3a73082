import { createHmac, timingSafeEqual } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { type FileHandle, mkdir, open, readdir, rename, rm, stat, statfs } from 'node:fs/promises';
import path from 'node:path';
import { Readable } from 'node:stream';
import { toOneLine } from '../../src/ui/text.ts';
import { currentAsker } from './beside.ts';
import { makeRoomFailure } from './disk-full.ts';
import { inTurn } from './in-turn.ts';
import type { Settings } from './settings.ts';
import type { Store } from './store.ts';

/**
 * Time for which an address works. It is short, since a meeting may be made private or be deleted. Pages ask for another
 * one; what was begun with an address is ended also later.
 */
export const ADDRESS_MS = 10 * 60_000;

/** What an address is good for: reading a file, adding to its end, or storing a whole one. */
export type FileAccess = 'read' | 'append' | 'store';

/** What an address allows, to whom, and how the file is to be shown. */
export interface Grant {
  name: string;
  access: FileAccess;
  /** Account that asked for it. Nobody has signed in who reads a shared page. */
  accountId?: string;
  contentType?: string;
  /** "Content-Disposition" of the answer. */
  disposition?: string;
  /** Most bytes that may be stored. */
  largest: number;
}

/** File on the disk, and how many bytes of it count: more may be added. */
export interface StoredFile {
  place: string;
  size: number;
}

/** Path below which the service answers requests to files. */
export const FILES_PATH = '/files/';

/** File endings that differ from the second half of the type. */
const ENDINGS: Record<string, string> = { 'audio/mp4': 'm4a', 'audio/mpeg': 'mp3' };

/** Ending for the name of a file of this type. */
export function fileEnding(contentType: string): string {
  const [type = ''] = contentType.split(';');
  return `.${ENDINGS[type] ?? type.split('/')[1]}`;
}

/** "Content-Disposition" with which a browser saves a file under this name, whatever its letters are. */
export const savedAs = (name: string) =>
  `attachment; filename*=UTF-8''${encodeURIComponent(toOneLine(name))}`;

/** Names are made of ids and plain words, so that each is a path within the folder on any system. */
const NAME = /^[\w-][\w.-]*(?:\/[\w-][\w.-]*)*$/;

/** Room that files leave on the disk, so that notes, states and the end of a recording can still be stored. */
const SPARED_BYTES = 64 * 1024 * 1024;

/** Most bytes of a file that is sent as a whole. Recordings that people upload have up to 256 MB. */
const LARGEST_STORED = 300 * 1024 * 1024;

/** Bytes that are read at once. More than two gigabytes can't be. */
const MOST_AT_ONCE = 2 ** 30;

const isMissing = (error: unknown) =>
  ['ENOENT', 'ENOTDIR'].includes((error as NodeJS.ErrnoException).code ?? '');

/** Has the files of a folder found under their names also after a power cut. Not every system lets folders be opened. */
async function keepNames(folder: string): Promise<void> {
  const opened = await open(folder).catch(() => undefined);
  await opened?.sync().catch(() => {});
  await opened?.close();
}

/** Names in a folder, which may be missing. */
async function listFolder(folder: string): Promise<string[]> {
  try {
    return await readdir(folder);
  } catch (error) {
    if (isMissing(error)) return [];
    throw error;
  }
}

async function makeFolder(folder: string): Promise<void> {
  const first = await mkdir(folder, { recursive: true, mode: 0o700 });
  if (!first) return;
  for (let made = folder; made.length >= first.length; made = path.dirname(made)) {
    await keepNames(path.dirname(made));
  }
}

async function fill(file: FileHandle, start: number, length: number): Promise<Buffer<ArrayBuffer>> {
  const bytes = Buffer.allocUnsafeSlow(length);
  let size = 0;
  while (size < length) {
    const { bytesRead } = await file.read(bytes, size, Math.min(length - size, MOST_AT_ONCE), start + size);
    if (bytesRead === 0) break;
    size += bytesRead;
  }
  return bytes.subarray(0, size);
}

async function writeAll(file: FileHandle, bytes: Uint8Array, start: number): Promise<void> {
  for (let size = 0; size < bytes.length; ) {
    size += (await file.write(bytes, size, bytes.length - size, start + size)).bytesWritten;
  }
}

/** Writes pieces one after the other. Gives their length together. */
async function writeEach(file: FileHandle, pieces: AsyncIterable<Uint8Array>): Promise<number> {
  let size = 0;
  for await (const piece of pieces) {
    await writeAll(file, piece, size);
    size += piece.length;
  }
  return size;
}

/**
 * Stored recordings, attachments and pictures: one plain file for each, in `files` in the data folder, found by its name alone.
 * What was stored is there for good, also after a power cut. The interface reads and writes them through signed addresses.
 */
export class Files {
  readonly #folder: string;
  /** Place, on the same disk, for what isn't whole yet. */
  readonly #unfinished: string;
  readonly #origin: string;
  readonly #key: string;
  readonly #data: Store;

  constructor({ dataFolder, port }: Pick<Settings, 'dataFolder' | 'port'>, data: Store) {
    this.#folder = path.join(dataFolder, 'files');
    this.#unfinished = path.join(dataFolder, 'unfinished-files');
    this.#origin = `http://127.0.0.1:${port}`;
    this.#key = data.secret('storage');
    this.#data = data;
  }

  #pathOf(name: string): string {
    if (!NAME.test(name)) throw new Error(`No file can be named "${name}".`);
    return path.join(this.#folder, name);
  }

  /** Removes what was being stored when the service last stopped. */
  async removeUnfinished(): Promise<void> {
    await rm(this.#unfinished, { recursive: true, force: true });
  }

  #sign(query: URLSearchParams, name: string): Buffer {
    return createHmac('sha256', this.#key).update(`${name}\n${query}`).digest();
  }

  /**
   * Address that lets its holder do one thing with one file until it expires. `download` is the file name under which a
   * browser saves it.
   */
  address(
    name: string,
    access: FileAccess,
    options: { lifetimeMs?: number; download?: string; contentType?: string; largest?: number } = {},
  ): string {
    const ends = Date.now() + (options.lifetimeMs ?? ADDRESS_MS);
    const query = new URLSearchParams({ access, ends: String(Math.round(ends)) });
    const accountId = currentAsker();
    if (accountId) query.set('for', accountId);
    if (options.contentType) query.set('type', options.contentType);
    if (options.download) query.set('shown', savedAs(options.download));
    if (options.largest) query.set('most', String(options.largest));
    query.set('sig', this.#sign(query, name).toString('base64url'));
    return `${this.#origin}${FILES_PATH}${name}?${query}`;
  }

  /** What a signed address allows now; undefined for any other address. */
  readAddress(address: URL): Grant | undefined {
    const name = address.pathname.slice(FILES_PATH.length);
    const signed = new URLSearchParams(address.search);
    const signature = Buffer.from(signed.get('sig') ?? '', 'base64url');
    // What the holder of the address has added comes after the signature.
    const names = [...signed.keys()];
    for (const added of names.slice(names.indexOf('sig'))) signed.delete(added);
    const expected = this.#sign(signed, name);
    if (signature.length !== expected.length || !timingSafeEqual(signature, expected)) return undefined;
    if (Number(signed.get('ends')) < Date.now()) return undefined;
    return {
      name,
      access: signed.get('access') as FileAccess,
      accountId: signed.get('for') ?? undefined,
      contentType: signed.get('type') ?? undefined,
      disposition: signed.get('shown') ?? undefined,
      largest: Number(signed.get('most') ?? LARGEST_STORED),
    };
  }

  /** Fails while there is no room for so many bytes. */
  async #checkRoom(bytes: number, place = this.#folder): Promise<void> {
    const { bavail, bsize } = await statfs(place);
    if (bavail * bsize - bytes < SPARED_BYTES) throw makeRoomFailure();
  }

  /**
   * Has a file written beside its place, and moves it there once it is whole and on the disk. `mayReplace` is asked at the last
   * moment. Says whether the file stands there.
   */
  async #store(
    name: string,
    bytes: number,
    write: (unfinished: FileHandle) => Promise<void>,
    mayReplace = async () => true,
  ): Promise<boolean> {
    await makeFolder(this.#unfinished);
    await this.#checkRoom(bytes, this.#unfinished);
    const unfinished = path.join(this.#unfinished, crypto.randomUUID());
    try {
      const file = await open(unfinished, 'wx');
      try {
        await write(file);
        await file.sync();
      } finally {
        await file.close();
      }
      return await inTurn(`file ${name}`, async () => {
        if (!(await mayReplace())) return false;
        await this.take(name, unfinished);
        return true;
      });
    } finally {
      await rm(unfinished, { force: true });
    }
  }

  /** Stores bytes, or a file that somebody has sent, of which no copy is made in memory. */
  async write(name: string, content: Uint8Array | Blob): Promise<void> {
    if (content instanceof Blob) {
      await this.#store(name, content.size, async (file) => void (await writeEach(file, content.stream())));
    } else await this.#store(name, content.length, (file) => writeAll(file, content, 0));
  }

  /** Stores a file of this computer, however large it is. */
  async upload(name: string, from: string): Promise<void> {
    const { size } = await stat(from);
    await this.#store(name, size, async (file) => void (await writeEach(file, createReadStream(from))));
  }

  /** Gives what arrives while there is room for it. What was only announced takes room from nobody. */
  async *#whileThereIsRoom(arriving: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
    for await (const piece of arriving) {
      await this.#checkRoom(piece.length, this.#unfinished);
      yield piece;
    }
  }

  /**
   * Lets what somebody sends wait on the disk until all of it has arrived, and then gives it to some work. Many may send at
   * once and never come to an end, for which there is no room in memory.
   */
  async onceArrived<Result>(
    arriving: AsyncIterable<Uint8Array>,
    work: (read: () => Promise<Buffer<ArrayBuffer>>) => Promise<Result>,
  ): Promise<Result> {
    await makeFolder(this.#unfinished);
    const place = path.join(this.#unfinished, crypto.randomUUID());
    const file = await open(place, 'wx+');
    try {
      const size = await writeEach(file, this.#whileThereIsRoom(arriving));
      return await work(() => fill(file, 0, size));
    } finally {
      await file.close();
      await rm(place, { force: true });
    }
  }

  /**
   * Stores what arrives, if it is as long as it should be, if its sender still `may` by then, and, for a `new` file, if there is
   * none. Says whether it did.
   */
  receive(
    name: string,
    arriving: AsyncIterable<Uint8Array>,
    { length, isNew, may = () => true }: { length: number; isNew: boolean; may?: () => boolean },
  ): Promise<boolean> {
    let size = 0;
    const write = async (file: FileHandle) => {
      size = await writeEach(file, this.#whileThereIsRoom(arriving));
    };
    const mayStay = async () => size === length && !(isNew && (await this.exists(name))) && may();
    return this.#store(name, length, write, mayStay);
  }

  /**
   * Has files made beside the stored ones, in a folder that goes afterwards, if there is room for so many bytes. `keep` stores
   * them.
   */
  async makeBeside<Result>(bytes: number, make: (folder: string) => Promise<Result>): Promise<Result> {
    const folder = path.join(this.#unfinished, crypto.randomUUID());
    await makeFolder(folder);
    try {
      await this.#checkRoom(bytes, folder);
      return await make(folder);
    } finally {
      await rm(folder, { recursive: true, force: true });
    }
  }

  /** Stores what was made beside the stored files. One of these is copied. */
  async keep(name: string, { place }: StoredFile): Promise<void> {
    if (!place.startsWith(this.#unfinished)) return this.upload(name, place);
    const file = await open(place, 'r+');
    await file.sync().finally(() => file.close());
    await this.take(name, place);
  }

  /** Makes a file of this disk a stored one. It needs no room. */
  async take(name: string, from: string): Promise<void> {
    const place = this.#pathOf(name);
    await makeFolder(path.dirname(place));
    await rename(from, place);
    await keepNames(path.dirname(place));
  }

  /** Gives a file another name. Nobody finds it under both, nor under none. */
  move(name: string, to: string): Promise<void> {
    return inTurn(`file ${name}`, () => this.take(to, this.#pathOf(name)));
  }

  /** Makes an empty file to add to, unless there is one. Says whether it did. */
  async create(name: string): Promise<boolean> {
    const place = this.#pathOf(name);
    await makeFolder(path.dirname(place));
    try {
      const file = await open(place, 'wx');
      await file.close();
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'EEXIST') return false;
      throw error;
    }
    await keepNames(path.dirname(place));
    return true;
  }

  /**
   * Writes a block at its place in a file that is there, up to which the file must reach. Once more changes nothing, also
   * where only the beginning had been written. Says whether the block stands there now: others may have written there.
   */
  append(name: string, block: Uint8Array, start: number): Promise<boolean> {
    return inTurn(`file ${name}`, async () => {
      const file = await open(this.#pathOf(name), 'r+');
      try {
        const { size } = await file.stat();
        if (size < start) return false;
        const present = await fill(file, start, Math.min(size - start, block.length));
        if (!present.equals(block.subarray(0, present.length))) return false;
        if (present.length === block.length) {
          // The system may not have written it to the disk yet.
          await file.sync();
          return true;
        }
        await this.#checkRoom(block.length);
        try {
          await writeAll(file, block.subarray(present.length), size);
          await file.sync();
        } catch (error) {
          await file.truncate(size);
          throw error;
        }
        return true;
      } finally {
        await file.close();
      }
    });
  }

  async read(name: string): Promise<Buffer> {
    return this.readPart(name, 0, Number.POSITIVE_INFINITY);
  }

  /** Bytes from `start` up to, but without, `end`. */
  async readPart(name: string, start: number, end: number): Promise<Buffer> {
    const file = await open(this.#pathOf(name));
    try {
      const { size } = await file.stat();
      return await fill(file, start, Math.max(0, Math.min(end, size) - start));
    } finally {
      await file.close();
    }
  }

  /** Answers with a whole file, of which only a little is in memory at any time. */
  async answer(name: string, headers: Record<string, string>): Promise<Response> {
    const size = await this.size(name);
    return new Response(size > 0 ? this.stream(name, 0, size) : '', {
      headers: { ...headers, 'Content-Length': String(size) },
    });
  }

  /** The same bytes one after the other, for whoever asked from elsewhere. */
  stream(name: string, start: number, end: number): ReadableStream<Uint8Array> {
    const file = createReadStream(this.#pathOf(name), { start, end: end - 1, flags: 'r' });
    return Readable.toWeb(file) as ReadableStream<Uint8Array>;
  }

  async #look(name: string) {
    try {
      return await stat(this.#pathOf(name));
    } catch (error) {
      if (isMissing(error)) return undefined;
      throw error;
    }
  }

  /** Where a file lies, for who reads it in pieces in another thread. */
  async locate(name: string): Promise<StoredFile> {
    return { place: this.#pathOf(name), size: await this.size(name) };
  }

  async exists(name: string): Promise<boolean> {
    return (await this.#look(name)) !== undefined;
  }

  /** Size in bytes; 0 when there is no such file. */
  async size(name: string): Promise<number> {
    return (await this.#look(name))?.size ?? 0;
  }

  /** Time of a file's last change, in milliseconds; 0 when there is no such file. */
  async changedAt(name: string): Promise<number> {
    return (await this.#look(name))?.mtimeMs ?? 0;
  }

  /** Names of all files in a folder, which begin with its name. */
  async namesIn(folder: string): Promise<string[]> {
    return (await listFolder(this.#pathOf(folder))).map((name) => `${folder}/${name}`);
  }

  /** Does some work while nothing is added to these files, nor takes their places. */
  whileStill<Result>([name, ...others]: string[], work: () => Promise<Result>): Promise<Result> {
    return name ? inTurn(`file ${name}`, () => this.whileStill(others, work)) : work();
  }

  /** Removes a folder with all of its files, or none. */
  async removeFolder(folder: string): Promise<void> {
    const place = this.#pathOf(folder);
    const away = path.join(this.#unfinished, crypto.randomUUID());
    await this.#data.lasts();
    await makeFolder(this.#unfinished);
    try {
      await rename(place, away);
    } catch (error) {
      if (!isMissing(error)) throw error;
    }
    await keepNames(path.dirname(place));
    await rm(away, { recursive: true, force: true });
  }

  /** Removes the folders that have this id as their name, whichever area keeps them. */
  async removeFoldersOf(id: string): Promise<void> {
    for (const area of await listFolder(this.#folder)) await this.remove(`${area}/${id}`);
  }

  /**
   * Removes a file or folder, once what the data says by now can't be lost any more: that something else has taken its place, or
   * that nobody wants it.
   */
  async remove(name: string): Promise<void> {
    const place = this.#pathOf(name);
    await this.#data.lasts();
    await rm(place, { recursive: true, force: true });
    await keepNames(path.dirname(place));
  }
}
