import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { ShellStorage } from './shell-storage.ts';

const folder = mkdtempSync(path.join(tmpdir(), 'noterra-store-'));
const file = path.join(folder, 'store.json');

vi.mock('electron', () => ({ app: { getPath: () => folder } }));
afterEach(() => rmSync(folder, { recursive: true, force: true }));

test('keeps its values over a restart, whatever the file held before', () => {
  for (const damaged of ['{"launchAtS', '[true]', 'null', '"launchAtStartup"']) {
    writeFileSync(file, damaged);
    const store = new ShellStorage();
    expect(store.get('launchAtStartup')).toBeUndefined();
    store.set('launchAtStartup', true);
    store.set('ignored-notifications', { zoom: true });
    store.delete('ignored-notifications');
    expect(readFileSync(file, 'utf8')).toBe('{"launchAtStartup":true}');
    expect(new ShellStorage().get('launchAtStartup')).toBe(true);
  }
});

test('goes on with its values in memory when the file cannot be written', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const store = new ShellStorage();
  store.set('launchAtStartup', true);
  expect(store.get('launchAtStartup')).toBe(true);
  expect(log).toHaveBeenCalledOnce();
});
