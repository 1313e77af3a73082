/*
 * Runs the service inside the test process, with its database in memory and its files in a Map.
 * serviceInMemory joins them into one app, so a test can act through ask and then look into store
 * and stored for the outcome. Where a call needs a path on disk, bytes are copied between the Map
 * and one temporary folder, which is removed after the tests.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll } from 'vitest';
import { createApp } from '../service/app.ts';
import { soundFolder } from '../service/recordings/recordings.ts';
import type { Files, StoredFile } from '../service/server/files.ts';
import { readSettings, type Settings } from '../service/server/settings.ts';
import { Store } from '../service/server/store.ts';
import { addMember, type Member, makeTeam } from '../service/teams/make-team.ts';
import type { RoleName } from '../service/teams/predefined-roles.ts';

/** Place for what other threads read and write: they know files alone. */
const folder = mkdtempSync(path.join(tmpdir(), 'noterra-files-'));
afterAll(() => rmSync(folder, { recursive: true, force: true }));

/** Sound that was recorded of a meeting, file by file. */
export const soundsOf = (stored: Map<string, Buffer>, meetingId: string): Buffer[] =>
  [...stored.keys()]
    .filter((name) => name.startsWith(soundFolder(meetingId)))
    .sort()
    .map((name) => stored.get(name)!);

/** Files by their names, with the calls of the real storage. */
export function filesInMemory() {
  const stored = new Map<string, Buffer>();
  const files = {
    address: (name: string) => `https://storage.example/${name}?sig=1`,
    exists: async (name: string) => stored.has(name),
    size: async (name: string) => stored.get(name)?.length ?? 0,
    changedAt: async (name: string) => (stored.has(name) ? Date.now() : 0),
    // As from the real storage, each reader has bytes of its own.
    read: async (name: string) => Buffer.from(stored.get(name)!),
    answer: async (name: string, headers: Record<string, string>) =>
      new Response(new Uint8Array(stored.get(name)!), { headers }),
    // The end is exclusive, so 2 to 5 gives three bytes, and an end beyond the file stops at its
    // last byte.
    readPart: async (name: string, start: number, end: number) => stored.get(name)!.subarray(start, end),
    write: async (name: string, content: Uint8Array | Blob) => {
      const bytes = content instanceof Blob ? await content.arrayBuffer() : content;
      // Copies a given array, so that later changes to it don't reach the stored file.
      stored.set(name, Buffer.from(bytes as Uint8Array));
    },
    create: async (name: string) => {
      // Tells whether the name was free. A file that exists keeps its content.
      const isNew = !stored.has(name);
      if (isNew) stored.set(name, Buffer.alloc(0));
      return isNew;
    },
    append: async (name: string, block: Uint8Array, start: number) => {
      const before = stored.get(name)!;
      // The part of the block that is stored already. With 10 bytes stored, a block of 6 starting
      // at 8 finds 2 present; if they are equal, the other 4 are added, which makes 14. A start
      // beyond the end would leave a gap, and differing bytes contradict the file, so both give
      // false and write nothing. A block sent twice adds nothing and still gives true.
      const present = before.subarray(start, start + block.length);
      if (before.length < start || !present.equals(block.subarray(0, present.length))) return false;
      stored.set(name, Buffer.concat([before, block.subarray(present.length)]));
      return true;
    },
    locate: async (name: string) => {
      // A random name for each call keeps copies of the same file apart. A name that isn't stored
      // gives an empty file of size 0.
      const place = path.join(folder, crypto.randomUUID());
      writeFileSync(place, stored.get(name) ?? '');
      return { place, size: stored.get(name)?.length ?? 0 };
    },
    makeBeside: async <Result>(_: number, make: (place: string) => Promise<Result>) => make(folder),
    keep: async (name: string, { place }: StoredFile) => void stored.set(name, readFileSync(place)),
    upload: async (name: string, file: string) => void stored.set(name, readFileSync(file)),
    onceArrived: async (arriving, work) => {
      // Gathers the whole stream before work begins, so work can ask for the bytes more than once.
      const sent = Buffer.from(await new Response(arriving as ReadableStream).arrayBuffer());
      return work(async () => sent);
    },
    namesIn: async (folder: string) => [...stored.keys()].filter((name) => name.startsWith(`${folder}/`)),
    whileStill: async <Result>(_: string[], work: () => Promise<Result>) => work(),
    move: async (name: string, to: string) => {
      stored.set(to, stored.get(name)!);
      stored.delete(name);
    },
    removeFolder: async (folder: string) => {
      // The slash keeps recordings/a from taking recordings/ab with it. A Map allows deleting
      // while its keys are gone through.
      for (const name of stored.keys()) if (name.startsWith(`${folder}/`)) stored.delete(name);
    },
    removeFoldersOf: async (id: string) => {
      // The id is the second part of a name, as in recordings/ID/finished, so files go whatever
      // their first folder is.
      for (const name of stored.keys()) if (name.split('/')[1] === id) stored.delete(name);
    },
    remove: async (name: string) => void stored.delete(name),
  } satisfies Partial<Files>;
  // The calls above are checked against Files, but the cast hides that they are only some of its
  // members: one not listed fails when it is called.
  return { stored, files: files as unknown as Files };
}

/** The whole service with data of its own, called without a socket. */
export function serviceInMemory() {
  const store = new Store(':memory:');
  const { stored, files } = filesInMemory();
  // Only the tests of hearing start the speech model.
  const dataFolder = path.join(tmpdir(), `noterra-${crypto.randomUUID()}`);
  const settings: Settings = { ...readSettings({}), speechModel: undefined, dataFolder };
  const service = { store, files, settings };
  const app = createApp(service);

  /** Sends a request, as a member or as a stranger. */
  async function ask(member: Member | undefined, method: string, address: string, body?: object) {
    const isForm = body instanceof FormData;
    const headers = new Headers(isForm ? {} : { 'content-type': 'application/json' });
    // Without a member no token is sent, which makes the request a stranger's.
    if (member) headers.set('x-access-token', (await member.signIn()).access);
    const answer = await app.request(address, {
      method,
      headers,
      body: isForm ? body : body && JSON.stringify(body),
    });
    const isJson = answer.headers.get('content-type')?.includes('json');
    const content = isJson ? await answer.json() : undefined;
    return {
      status: answer.status,
      headers: answer.headers,
      content,
      data: content?.data,
      code: content?.code,
    };
  }

  /** Adds a member to the team, or to a new one. */
  function add(role: RoleName, teamId = makeTeam(store, 'Team'), name: string = role): Member {
    const email = `${name.toLowerCase()}@${teamId.toLowerCase()}.example`;
    return addMember(store, teamId, { name, email, role });
  }

  return { service, store, stored, app, ask, add };
}
