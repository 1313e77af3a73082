import path from 'node:path';

/** Server with a model, on this machine or elsewhere. All such servers share one protocol. */
export interface ModelServer {
  /** Base address such as "http://localhost:8000/v1". */
  address: string;
  key?: string;
  /** Name of one of the server's models. */
  model: string;
  /** How the names of its settings begin. */
  setting: 'NOTERRA_SPEECH' | 'NOTERRA_MODEL';
}

/** Stands for the model that comes with Noterra, which hears English. */
export const BUILT_IN = 'built-in';

/** Settings from the environment; the README lists the ones that matter to people. */
export interface Settings {
  dataFolder: string;
  port: number;
  interfacePort: number;
  /** Origins of the interface; no other page may call the service. */
  interfaceOrigins: string[];
  /** Address of the deployed web application; an installed desktop application opens links to it itself. */
  appUrl: string;
  /** Model that recognises speech. Without it, new recordings have no transcript. */
  speechModel?: ModelServer | typeof BUILT_IN;
  /** Model that writes texts. Without it, plain rules do. */
  languageModel?: ModelServer;
}

/** Model name for servers that have only one and take any name for it. */
export const ANY_MODEL = 'default';

function readModelServer(env: NodeJS.ProcessEnv, setting: ModelServer['setting']): ModelServer | undefined {
  const address = env[`${setting}_URL`]?.trim();
  if (!address) return undefined;
  if (!/^https?:$/.test(URL.parse(address)?.protocol ?? '')) {
    throw new Error(`${setting}_URL is no web address: it should look like http://localhost:8000/v1`);
  }
  const [key, name] = [env[`${setting}_KEY`]?.trim(), env[`${setting}_NAME`]?.trim()];
  return { address, key, model: name || ANY_MODEL, setting };
}

/** Origin of the installed desktop application's page, which is a file. No site has it. */
export const DESKTOP_ORIGIN = 'file://';

export function readSettings(env: NodeJS.ProcessEnv = process.env): Settings {
  const interfacePort = Number(env.PORT ?? 3001);
  return {
    dataFolder: path.resolve(env.NOTERRA_DATA ?? 'data'),
    port: Number(env.NOTERRA_SERVICE_PORT ?? 5000),
    interfacePort,
    interfaceOrigins: [`http://localhost:${interfacePort}`, `http://127.0.0.1:${interfacePort}`],
    appUrl: env.VITE_APP_URL ?? 'https://app.noterra.example',
    speechModel: readModelServer(env, 'NOTERRA_SPEECH') ?? BUILT_IN,
    languageModel: readModelServer(env, 'NOTERRA_MODEL'),
  };
}
