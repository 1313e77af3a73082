import { chmodSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { isDiskFull } from './disk-full.ts';

// The lock on the data folder.

const SQLITE_BUSY = 5;

/** Claims of this process. Each is held by an open file, which must not be collected as garbage. */
const claims: DatabaseSync[] = [];

/** What Noterra keeps in its folder, which may hold other things, too. */
const OWN = /^(?:noterra\.sqlite|in-use|(?:unfinished-)?files$|calls$)/;

/** Closes the data to the machine's other users. The folder may have been there before, and be open to them. */
function closeToOthers(folder: string): void {
  // SQLite would make it readable.
  writeFileSync(path.join(folder, 'noterra.sqlite'), '', { flag: 'a', mode: 0o600 });
  for (const entry of readdirSync(folder, { withFileTypes: true })) {
    if (!OWN.test(entry.name)) continue;
    const place = path.join(folder, entry.name);
    try {
      chmodSync(place, entry.isDirectory() ? 0o700 : 0o600);
    } catch {
      // Some disks know no rights.
      console.warn(`Other users of this computer may be able to read ${place}.`);
    }
  }
}

/**
 * Claims a folder for this process and says whether it was free. Two services would write over each other's files. The
 * claim ends with the process, however it ends.
 */
export function claimFolder(folder: string): boolean {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const claim = new DatabaseSync(path.join(folder, 'in-use'));
  try {
    claim.exec('BEGIN EXCLUSIVE');
  } catch (error) {
    claim.close();
    if ((error as { errcode?: number }).errcode === SQLITE_BUSY) return false;
    throw error;
  }
  claims.push(claim);
  closeToOthers(folder);
  return true;
}

/** Room that a start needs at least. */
const LEAST_BYTES = 2 ** 20;

/** Says why nothing can be stored in a folder, and what to do about it. Undefined where `failure` has another reason. */
export function findFolderFault(folder: string, failure?: unknown): string | undefined {
  const probe = path.join(folder, 'probe');
  try {
    mkdirSync(folder, { recursive: true, mode: 0o700 });
    writeFileSync(probe, new Uint8Array(LEAST_BYTES));
    rmSync(probe);
    if (!isDiskFull(failure)) return undefined;
  } catch (error) {
    if (!isDiskFull(error)) {
      return `Noterra may not write into ${folder}, where its data is: allow it, or set NOTERRA_DATA to another folder.`;
    }
    rmSync(probe, { force: true });
  }
  return `There is no room left for the data in ${folder}: make some, or set NOTERRA_DATA to a folder on another disk.`;
}
