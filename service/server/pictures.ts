import type { Files } from './files.ts';

/** A stored picture as raw bytes; an empty answer where there is none. */
export async function answerPicture(files: Files, name: string): Promise<Response> {
  if (!(await files.exists(name))) return new Response('');
  return new Response(new Uint8Array(await files.read(name)), { headers: { 'Content-Type': 'image/png' } });
}
