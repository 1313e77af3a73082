/*
 * Runs the storage as a process of its own, with a free port and a temporary folder for each test,
 * and checks that stored files outlive crashes and failed writes. Storage starts the process and
 * replaces it when it dies, while Files writes and reads through it with the same settings and
 * key. The last test starts it from a second Node process instead, to see that it ends together
 * with its service.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, renameSync, rmSync } from 'node:fs';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, test, vi } from 'vitest';
import { Files } from './files.ts';
import { readSettings } from './settings.ts';
import { Storage } from './storage.ts';

async function findFreePort(): Promise<number> {
  // Port 0 has the system pick a free one, which is known only once the server listens.
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const { port } = server.address() as AddressInfo;
  server.close();
  return port;
}

test('storage that dies is started again with what it held', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'noterra-storage-'));
  const settings = { ...readSettings({}), dataFolder, blobPort: await findFreePort() };
  const key = Buffer.from('key').toString('base64');
  const storage = new Storage(settings, key);
  const files = new Files(settings, key);
  try {
    await storage.start();
    await files.write('talk', Buffer.from('Hello'), 'text/plain');
    const first = storage.processId!;
    // SIGKILL leaves no time to save anything. What write has reported as stored must be on the
    // disk already.
    process.kill(first, 'SIGKILL');
    // The next one dies while it is starting.
    await vi.waitFor(() => expect(storage.processId).not.toBe(first));
    process.kill(storage.processId!, 'SIGKILL');
    // Reading fails until the new process answers, so waitFor tries again.
    await vi.waitFor(async () => expect(String(await files.read('talk'))).toBe('Hello'));
    // Of its two indexes, the crash may have left one that doesn't know yet what the other names.
    const second = storage.processId!;
    process.kill(second, 'SIGKILL');
    // Runs in the same turn as the kill, so the file is gone before this process can start the
    // next storage. That one must then register the files it finds in the folder, or the other
    // index would name parts that it doesn't know.
    rmSync(path.join(dataFolder, 'files', '__azurite_db_blob_extent__.json'));
    await vi.waitFor(() => expect(storage.processId).not.toBe(second));
    await vi.waitFor(async () => expect(String(await files.read('talk'))).toBe('Hello'));
  } finally {
    storage.stop();
    rmSync(dataFolder, { recursive: true, force: true });
  }
});

test('storage keeps apart what comes together after it could store nothing for a while', async () => {
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'noterra-storage-'));
  const settings = { ...readSettings({}), dataFolder, blobPort: await findFreePort() };
  const storage = new Storage(settings, 'a2V5');
  const files = new Files(settings, 'a2V5');
  // Each recording is filled with its own number, 0 to 59, so that bytes from another one would
  // show.
  const recorded = Array.from({ length: 60 }, (_, meeting) => Buffer.alloc(200_000, meeting));
  const send = () =>
    Promise.allSettled(recorded.map((sound, meeting) => files.append(`meeting ${meeting}`, sound, 0)));
  try {
    await storage.start();
    const disk = path.join(dataFolder, 'files', '__blobstorage__');
    // Without the folder no new file can be opened, which stands in for a full disk. Each place
    // for writes must become usable again after such a failure.
    renameSync(disk, `${disk}-away`);
    expect((await send()).every(({ status }) => status === 'rejected')).toBe(true);
    renameSync(`${disk}-away`, disk);
    // Results aren't looked at here, since a write that failed or got mixed up shows when it is
    // read back.
    await send();
    for (const [meeting, sound] of recorded.entries()) {
      expect((await files.read(`meeting ${meeting}`)).equals(sound), `meeting ${meeting}`).toBe(true);
    }
  } finally {
    storage.stop();
    rmSync(dataFolder, { recursive: true, force: true });
  }
});

test('storage ends with a service that was killed, so that the next one has its port', async () => {
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'noterra-storage-'));
  const settings = { ...readSettings({}), dataFolder, blobPort: await findFreePort() };
  // The script has no folder of its own from which a relative import could start, so it gets the
  // resolved address of the module.
  const start = `import { Storage } from ${JSON.stringify(import.meta.resolve('./storage.ts'))};
    const storage = new Storage(${JSON.stringify(settings)}, 'a2V5');
    await storage.start();
    console.log(storage.processId);`;
  const service = spawn(process.execPath, ['--input-type=module', '--eval', start]);
  const [processId] = await once(service.stdout, 'data');
  // The service can't stop its storage any more. The storage notices by itself, as its standard
  // input closes.
  service.kill('SIGKILL');
  // Signal 0 only asks whether the process exists, and throws ESRCH once it is gone.
  const isRunning = () => process.kill(Number(processId), 0);
  await vi.waitFor(() => expect(isRunning).toThrow('ESRCH'));
  rmSync(dataFolder, { recursive: true, force: true });
});
