import axios, { isAxiosError } from 'axios';

/** Failure of a request to blob storage. Its message is the storage's error code, or "offline" without an answer. */
export class StorageError extends Error {
  readonly status?: number;

  constructor(code: string, status?: number) {
    super(code);
    this.name = 'StorageError';
    this.status = status;
  }
}

/** Longest time for a request: half a minute, and more for data on a slow line. */
const timeLimit = (bytes = 0) => AbortSignal.timeout(30_000 + bytes / 8);

async function ask(address: string, request: RequestInit): Promise<Response> {
  let answer: Response;
  try {
    answer = await fetch(address, { cache: 'no-store', ...request });
  } catch {
    // The browser's error may name the address, with which anybody can write to the recording.
    throw new StorageError('offline');
  }
  if (answer.ok) return answer;
  throw new StorageError(answer.headers.get('x-ms-error-code') ?? `http_${answer.status}`, answer.status);
}

export async function getBlobLength(address: string): Promise<number> {
  const answer = await ask(address, { method: 'HEAD', signal: timeLimit() });
  return Number(answer.headers.get('content-length'));
}

/**
 * Largest append that goes on when its page is closed. Browsers let a page leave 64 kB behind, and a second of sound takes eight.
 */
const LARGEST_LEFT_BEHIND = 30_000;

/** Appends data if the blob is exactly `position` bytes long, so that nothing is ever written twice. */
export async function appendBlock(address: string, data: Blob, position: number): Promise<void> {
  await ask(`${address}&comp=appendblock`, {
    method: 'PUT',
    headers: { 'x-ms-blob-condition-appendpos': String(position) },
    body: data,
    keepalive: data.size <= LARGEST_LEFT_BEHIND,
    signal: timeLimit(data.size),
  });
}

const LAST_BYTES = 1024;

/** Whether the blob ends as the file does, so that it was stored although the answer was lost. */
async function isStored(address: string, file: File): Promise<boolean> {
  const start = Math.max(file.size - LAST_BYTES, 0);
  const headers = { Range: `bytes=${start}-${file.size - 1}` };
  try {
    const answer = await ask(address, { headers, signal: timeLimit(LAST_BYTES) });
    // Some proxies answer with the whole blob.
    const stored = new Uint8Array(await answer.arrayBuffer()).subarray(answer.status === 206 ? 0 : start);
    const end = new Uint8Array(await file.slice(start).arrayBuffer());
    return end.every((byte, index) => stored[index] === byte);
  } catch (error) {
    // The blob ends before that.
    if (error instanceof StorageError && error.status === 416) return false;
    throw error;
  }
}

/**
 * Stores a whole file or nothing, and never replaces another one. The file is read from disk while it is sent;
 * `onProgress` receives the sent share, from 0 to 1.
 */
export async function storeFile(
  address: string,
  file: File,
  signal: AbortSignal,
  onProgress?: (share: number) => void,
): Promise<void> {
  const headers = {
    'x-ms-blob-type': 'BlockBlob',
    'Content-Type': file.type || 'application/octet-stream',
    'If-None-Match': '*',
  };
  try {
    await axios.put(address, file, {
      headers,
      signal,
      onUploadProgress: ({ loaded }) => onProgress?.(loaded / file.size),
    });
  } catch (error) {
    const answer = isAxiosError(error) ? error.response : undefined;
    if (!answer) throw new StorageError('offline');
    if (answer.status === 409 && (await isStored(address, file))) return;
    throw new StorageError(
      String(answer.headers['x-ms-error-code'] ?? `http_${answer.status}`),
      answer.status,
    );
  }
}
