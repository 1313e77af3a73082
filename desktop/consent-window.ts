import { BrowserWindow, session } from 'electron';
import { appPaths } from '../src/core/app-paths.ts';
import { settings } from '../src/core/settings.ts';
import { ABORTED, isCallback } from './interface-address.ts';

/** Lets neither an outside page nor one that it opens keep its window, since the application could not quit then. */
function closeUnasked({ webContents }: BrowserWindow) {
  webContents.on('will-prevent-unload', (event) => event.preventDefault());
  webContents.on('did-create-window', closeUnasked);
}

/**
 * Shows an outside system's consent page, without the bridge and apart from the interface's own session.
 * When the page leads back to the application, the window closes and hands over the callback's address.
 */
export function openConsentWindow(address: string, onReturn: (callback: string) => void) {
  if (!/^https?:/.test(address)) return;
  const outside = session.fromPartition('consent');
  outside.setPermissionRequestHandler((_contents, _permission, answer) => answer(false));
  const window = new BrowserWindow({ width: 600, height: 800, webPreferences: { session: outside } });

  // The next member must not find the accounts of the last one.
  window.on('closed', () => outside.clearStorageData().catch(console.error));

  closeUnasked(window);

  const comeBack = (event: { url: string; preventDefault: () => void }) => {
    if (!isCallback(event.url)) return;
    event.preventDefault();
    window.close();
    onReturn(event.url);
  };
  window.webContents.on('will-navigate', comeBack);
  window.webContents.on('will-redirect', comeBack);
  // An empty window would say nothing, so the page reports a refused consent.
  window.webContents.on('did-fail-load', (_event, errorCode, description, _address, isMainFrame) => {
    if (!isMainFrame || errorCode === ABORTED || window.isDestroyed()) return;
    console.error('Consent page cannot be loaded:', description);
    window.close();
    onReturn(`${settings.appUrl}${appPaths.oauthCallback}?error=unreachable`);
  });
  window.loadURL(address).catch(() => {}); // "did-fail-load" tells the same
}
