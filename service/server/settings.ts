import path from 'node:path';

/** What can be set from outside; the README lists the ones that matter to people. */
export interface Settings {
  dataFolder: string;
  port: number;
  blobPort: number;
  /** The addresses from which the interface is served; no other page may call the service. */
  interfaceOrigins: string[];
}

export function readSettings(env: NodeJS.ProcessEnv = process.env): Settings {
  const interfacePort = Number(env.PORT ?? 3001);
  return {
    dataFolder: path.resolve(env.NOTERRA_DATA ?? 'data'),
    port: Number(env.NOTERRA_SERVICE_PORT ?? 5000),
    blobPort: Number(env.NOTERRA_BLOB_PORT ?? 10000),
    interfaceOrigins: [`http://localhost:${interfacePort}`, `http://127.0.0.1:${interfacePort}`],
  };
}
