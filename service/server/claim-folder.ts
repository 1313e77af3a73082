import { mkdirSync } from 'node:fs';
import path from 'node:path';
import { DatabaseSync } from 'node:sqlite';

/** Claims of this process. Each is held by an open file, which must not be collected as garbage. */
const claims: DatabaseSync[] = [];

/**
 * Claims a folder for this process and says whether it was free. Two services would write over each other's files. The
 * claim ends with the process, however it ends.
 */
export function claimFolder(folder: string): boolean {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const claim = new DatabaseSync(path.join(folder, 'in-use'));
  try {
    claim.exec('BEGIN EXCLUSIVE');
  } catch {
    claim.close();
    return false;
  }
  claims.push(claim);
  return true;
}
