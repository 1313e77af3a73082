import path from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';
import { app } from 'electron';
import { appPaths } from '../src/core/app-paths.ts';
import { settings } from '../src/core/settings.ts';

const HOST_PAGE = path.join(import.meta.dirname, 'index.html');
const PORT = process.env.PORT ?? '3001';

/** Error code of a load that another one replaced, or that the page itself stopped. */
export const ABORTED = -3;

/** Address of the interface: a file of the installed application, or the development server. */
export function interfaceAddress(): string {
  return app.isPackaged ? pathToFileURL(HOST_PAGE).href : `http://localhost:${PORT}/`;
}

/** Whether an address is the interface's. Screens differ only in what follows "#". */
export function isInterface(address = ''): boolean {
  if (!app.isPackaged) return URL.parse(address)?.origin === new URL(interfaceAddress()).origin;
  try {
    return fileURLToPath(address) === HOST_PAGE;
  } catch {
    return false; // not a file of this computer
  }
}

/** Whether an address is the one at which consent pages lead back to the application. */
export function isCallback(address: string): boolean {
  const url = URL.parse(address);
  const own = [settings.appUrl, interfaceAddress()].map((each) => new URL(each).origin);
  // Files and unknown protocols, the installed interface among them, all have the origin "null".
  if (!url || url.origin === 'null' || !own.includes(url.origin)) return false;
  return `${url.pathname}/`.startsWith(`${appPaths.oauthCallback}/`);
}
