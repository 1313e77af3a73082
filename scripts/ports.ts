import { once } from 'node:events';
import { createServer } from 'node:net';
import { readSettings } from '../service/server/settings.ts';

async function isFree(port: number, host: string): Promise<boolean> {
  const server = createServer().listen(port, host);
  try {
    await once(server, 'listening');
    return true;
  } catch {
    return false;
  } finally {
    server.close();
  }
}

/** Says which port that Noterra needs is taken, and how to choose another one. */
export async function findTakenPort(): Promise<string | undefined> {
  const { port, interfacePort } = readSettings();
  const ports = [
    ['PORT', interfacePort, 'localhost'],
    ['NOTERRA_SERVICE_PORT', port, '127.0.0.1'],
  ] as const;
  for (const [setting, number, host] of ports) {
    if (!(await isFree(number, host)))
      return `Port ${number} is in use: set ${setting} to a free one and start again.`;
  }
}
