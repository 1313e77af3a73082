import { constants } from 'node:fs';
import { mkdir, open, readdir, readFile, rm, stat } from 'node:fs/promises';
import path from 'node:path';

/**
 * File on this computer's own disk that grows piece by piece. What was written is there for good, also after a power cut:
 * storage notes only seconds later what was appended to a file.
 */
export class DiskFile {
  readonly #path: string;

  constructor(...place: string[]) {
    this.#path = path.join(...place);
  }

  /** Size in bytes; 0 when there is no such file. */
  async size(): Promise<number> {
    return (await stat(this.#path).catch(() => undefined))?.size ?? 0;
  }

  read = (): Promise<Buffer> => readFile(this.#path);

  /** Bytes from `start` up to, but without, `end`. */
  async readPart(start: number, end: number): Promise<Buffer> {
    const file = await open(this.#path);
    try {
      const { buffer, bytesRead } = await file.read(Buffer.alloc(end - start), 0, end - start, start);
      return buffer.subarray(0, bytesRead);
    } finally {
      await file.close();
    }
  }

  /** Writes a piece in its place; once more changes nothing. Fails while something before it is missing. */
  async write(piece: Uint8Array, start: number): Promise<void> {
    await mkdir(path.dirname(this.#path), { recursive: true });
    const file = await open(this.#path, constants.O_RDWR | constants.O_CREAT);
    try {
      if ((await file.stat()).size < start) throw new Error(`A piece before byte ${start} is missing.`);
      const { bytesWritten } = await file.write(piece, 0, piece.length, start);
      if (bytesWritten < piece.length) throw new Error('The disk is full.');
      await file.sync();
    } finally {
      await file.close();
    }
  }

  remove = (): Promise<void> => rm(this.#path, { force: true });
}

/** Names of the files in a folder of this computer, which may be missing, with the times of their last changes. */
export async function changesIn(folder: string): Promise<Map<string, Date>> {
  const names = await readdir(folder).catch(() => []);
  const changes = new Map<string, Date>();
  for (const name of names) {
    // A file may be done with, and gone, since the folder was read.
    const file = await stat(path.join(folder, name)).catch(() => undefined);
    if (file) changes.set(name, file.mtime);
  }
  return changes;
}
