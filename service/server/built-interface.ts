import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { getMimeType } from 'hono/utils/mime';
import { Refusal } from './refusal.ts';

/** Folder of the files that have a digest of their content in their names. */
const UNCHANGING = '/assets/';

/** Answers with a file of the built interface, or with the page that shows the screen of this address. */
export type BuiltInterface = (address: string) => Response;

/** Reads the built interface. It is kept in memory, so that a later build takes nothing away from open pages. */
export function readInterface(folder: string): BuiltInterface {
  const files = new Map(
    readdirSync(folder, { recursive: true, withFileTypes: true })
      // Other names are for whoever builds it.
      .filter((entry) => entry.isFile() && !entry.name.startsWith('.'))
      .map((entry) => path.join(entry.parentPath, entry.name))
      .map((file) => [`/${path.relative(folder, file).replaceAll(path.sep, '/')}`, readFileSync(file)]),
  );
  return (address) => {
    const name = files.has(address) || address.startsWith(UNCHANGING) ? address : '/index.html';
    const content = files.get(name);
    // A page from before the last start asks for its code.
    if (!content) throw new Refusal(404, 'not_found');
    return new Response(content, {
      headers: {
        'Content-Type': getMimeType(name) ?? 'application/octet-stream',
        'Cache-Control': name.startsWith(UNCHANGING) ? 'public, max-age=31536000, immutable' : 'no-cache',
      },
    });
  };
}
