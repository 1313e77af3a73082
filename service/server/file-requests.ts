import { Readable } from 'node:stream';
import { isDiskFull } from './disk-full.ts';
import type { FileAccess, Files, Grant } from './files.ts';
import { inTurn } from './in-turn.ts';

/** Largest block that is added at once. Pages send up to three megabytes. */
const LARGEST_BLOCK = 8 * 1024 * 1024;

/** Headers with which the interface says what it wants; all others that begin like these ask for what nobody offers. */
const KNOWN = ['x-ms-blob-type', 'x-ms-blob-content-type', 'x-ms-blob-condition-appendpos'];

/**
 * What people have uploaded is shown by a player or saved. A browser that opens it as a page runs nothing of it, and lets it
 * see nothing that lies beside it.
 */
const HARMLESS = {
  'Content-Security-Policy': "default-src 'none'; media-src 'self'; style-src 'unsafe-inline'; sandbox",
  'X-Content-Type-Options': 'nosniff',
  'Cache-Control': 'private, no-store',
};

/** Answer in the storage vendor's form, by whose codes the interface knows what to do. */
const refuse = (status: number, code: string) =>
  new Response(null, { status, headers: { 'x-ms-error-code': code } });

const MISSING = () => refuse(404, 'BlobNotFound');
const FORBIDDEN = () => refuse(403, 'AuthenticationFailed');

/** First and last byte that a request asks for; undefined for all of them, and null for what isn't there. */
function readRange(range: string | null, size: number): [first: number, last: number] | null | undefined {
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? [];
  if (!first && !last) return undefined;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  return start <= end ? [start, end] : null;
}

async function read(files: Files, request: Request, { name, contentType, disposition }: Grant) {
  if (!(await files.exists(name))) return MISSING();
  const size = await files.size(name);
  const range = readRange(request.headers.get('range'), size);
  if (range === null) return refuse(416, 'InvalidRange');
  const [first, last] = range ?? [0, size - 1];
  const headers = new Headers({
    ...HARMLESS,
    'Accept-Ranges': 'bytes',
    'Content-Length': String(last - first + 1),
    'Content-Type': contentType ?? 'application/octet-stream',
    'Content-Disposition': disposition ?? 'attachment',
  });
  if (range) headers.set('Content-Range', `bytes ${first}-${last}/${size}`);
  const isEmpty = request.method === 'HEAD' || size === 0;
  return new Response(isEmpty ? null : files.stream(name, first, last + 1), {
    status: range ? 206 : 200,
    headers,
  });
}

/** Length of what is sent. Browsers always tell it. */
const lengthOf = ({ headers }: Request) => Number(headers.get('content-length') ?? Number.NaN);

const bodyOf = ({ body }: Request) => (body ?? Readable.from([])) as AsyncIterable<Uint8Array>;

/** Adds a block where the file ends, as the sender knows it. Of each sender, one block is in memory at a time. */
async function append(
  files: Files,
  request: Request,
  { name, accountId }: Grant,
  may: () => boolean,
): Promise<Response> {
  const position = request.headers.get('x-ms-blob-condition-appendpos');
  if (!position || !/^\d+$/.test(position)) return refuse(400, 'MissingRequiredHeader');
  if (!(lengthOf(request) <= LARGEST_BLOCK)) return refuse(413, 'RequestBodyTooLarge');
  return files.onceArrived(bodyOf(request), (read) =>
    // The others wait on the disk.
    inTurn(`blocks of ${accountId}`, async () => {
      if (!may()) return FORBIDDEN();
      if (!(await files.exists(name))) return MISSING();
      const isThere = await files.append(name, await read(), Number(position));
      return isThere ? new Response(null, { status: 201 }) : refuse(412, 'AppendPositionConditionNotMet');
    }),
  );
}

/** Stores a whole file. Another one that is there stays, if the sender wants that. */
async function store(files: Files, request: Request, name: string, may: () => boolean): Promise<Response> {
  const length = lengthOf(request);
  if (Number.isNaN(length)) return refuse(411, 'MissingContentLengthHeader');
  const isNew = request.headers.get('if-none-match') === '*';
  const isTaken = async () => isNew && (await files.exists(name));
  if (await isTaken()) return refuse(409, 'BlobAlreadyExists');
  if (await files.receive(name, bodyOf(request), { length, isNew, may }))
    return new Response(null, { status: 201 });
  if (!may()) return FORBIDDEN();
  return (await isTaken()) ? refuse(409, 'BlobAlreadyExists') : refuse(400, 'IncompleteBody');
}

const create = async (files: Files, name: string) =>
  (await files.create(name)) ? new Response(null, { status: 201 }) : refuse(409, 'BlobAlreadyExists');

/** What a request wants to do with a file; undefined for what nobody offers. */
function readWish({ method, headers, url }: Request): FileAccess | 'create' | undefined {
  const isStrange = [...headers.keys()].some((name) => name.startsWith('x-ms-') && !KNOWN.includes(name));
  const part = new URL(url).searchParams.get('comp');
  const type = headers.get('x-ms-blob-type');
  if (isStrange) return undefined;
  if ((method === 'GET' || method === 'HEAD') && part === null) return 'read';
  if (method !== 'PUT') return undefined;
  if (part === 'appendblock') return 'append';
  if (part !== null) return undefined;
  return type === 'AppendBlob' ? 'create' : type === 'BlockBlob' ? 'store' : undefined;
}

/**
 * Answers a request to a signed address. What somebody sends needs the right also in the moment in which all of it is there.
 * Whoever writes a file may read it, to compare what has arrived.
 */
export async function answerFile(
  files: Files,
  request: Request,
  { mayStill, mayStillAdd }: Record<'mayStill' | 'mayStillAdd', (grant: Grant) => boolean>,
  onSent: (grant: Grant) => void,
): Promise<Response> {
  const grant = files.readAddress(new URL(request.url));
  const wish = readWish(request);
  if (!wish) return refuse(400, 'UnsupportedOperation');
  const isMeant = wish === 'read' || grant?.access === (wish === 'create' ? 'append' : wish);
  const isAdded = grant?.access === 'append' && request.method !== 'GET';
  const may = () => grant !== undefined && (isAdded ? mayStillAdd : mayStill)(grant);
  if (!grant || !isMeant || !may()) return FORBIDDEN();
  if (wish === 'store' && lengthOf(request) > grant.largest) return refuse(413, 'RequestBodyTooLarge');
  const { name } = grant;
  try {
    if (wish === 'read') return await read(files, request, grant);
    if (wish === 'create') return await create(files, name);
    const answer = await (wish === 'append'
      ? append(files, request, grant, may)
      : store(files, request, name, may));
    if (answer.ok) onSent(grant);
    return answer;
  } catch (error) {
    if (isDiskFull(error)) return refuse(507, 'DiskFull');
    throw error;
  }
}
