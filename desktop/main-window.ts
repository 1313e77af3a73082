import path from 'node:path';
import { app, BrowserWindow, shell } from 'electron';
import { desktopToBrowserUrl } from '../src/core/app-addresses.ts';
import { CONSENT_WINDOW, type RecordRequest } from '../src/core/desktop-bridge.ts';
import { openConsentWindow } from './consent-window.ts';
import { ABORTED, interfaceAddress, isInterface } from './interface-address.ts';
import type { ShellMessages } from './page-messages.ts';

/** Lifetime of a request to record: who signs in later no longer expects a recording to begin. */
const REQUEST_LASTS_MS = 5 * 60_000;

const OUTSIDE_PROTOCOLS = ['http:', 'https:', 'mailto:', 'tel:'];

export function getTrayIconPath(): string {
  const folder = app.isPackaged ? '.' : '../../public';
  return path.join(import.meta.dirname, folder, 'icons/noterra-logo-16.png');
}

function openOutside(address: string) {
  if (!OUTSIDE_PROTOCOLS.includes(URL.parse(address)?.protocol ?? '')) return;
  // Fails where no application takes such addresses.
  shell.openExternal(address).catch(console.error);
}

/** The window that hosts the interface. Services keep this object; the platform's window behind it may be rebuilt. */
export class MainWindow {
  #window: BrowserWindow | undefined;
  #hearsRequests = false;
  /** The last record request that came while the page was still starting. */
  #keptRequest: { request: RecordRequest; madeAt: number } | undefined;

  /** Opens the window, still hidden, and loads the interface into it. */
  open(): BrowserWindow {
    const window = new BrowserWindow({
      width: 1024,
      height: 800,
      show: false,
      icon: getTrayIconPath(),
      webPreferences: {
        preload: path.join(import.meta.dirname, 'preload.cjs'),
        contextIsolation: true,
        nodeIntegration: false,
        sandbox: true,
      },
    });
    this.#window = window;
    window.on('closed', () => {
      this.#window = undefined;
    });
    this.#keepToInterface(window);
    this.#offerToTryAgain(window);
    this.#reloadAfterCrash(window);
    window.loadURL(interfaceAddress()).catch(() => {}); // "did-fail-load" tells the same
    return window;
  }

  show() {
    if (!this.#window) return;
    if (this.#window.isMinimized()) this.#window.restore();
    if (!this.#window.isVisible()) this.#window.show();
    this.#window.focus();
  }

  send<Channel extends keyof ShellMessages>(channel: Channel, payload: ShellMessages[Channel]) {
    this.#window?.webContents.send(channel, payload);
  }

  /** Asks the page to record, at once or as soon as it listens. */
  requestRecording(request: RecordRequest) {
    if (this.#hearsRequests) this.send('record-meeting', request);
    else this.#keptRequest = { request, madeAt: Date.now() };
  }

  setHearsRequests(hearsRequests: boolean) {
    this.#hearsRequests = hearsRequests;
    const kept = this.#keptRequest;
    if (!hearsRequests || !kept) return;
    this.#keptRequest = undefined;
    if (Date.now() - kept.madeAt < REQUEST_LASTS_MS) this.send('record-meeting', kept.request);
  }

  #keepToInterface(window: BrowserWindow) {
    const keep = (event: { url: string; isMainFrame: boolean; preventDefault: () => void }) => {
      if (!event.isMainFrame || isInterface(event.url)) return;
      event.preventDefault();
      openOutside(event.url);
    };
    window.webContents.on('will-navigate', keep);
    window.webContents.on('will-redirect', keep);
    window.webContents.setWindowOpenHandler(({ url, frameName }) => {
      // A second window of the application opens in the browser.
      if (frameName !== CONSENT_WINDOW) openOutside(isInterface(url) ? desktopToBrowserUrl(url) : url);
      else {
        openConsentWindow(url, (callback) => {
          this.show();
          this.send('consent-answer', callback);
        });
      }
      return { action: 'deny' };
    });
  }

  #offerToTryAgain(window: BrowserWindow) {
    window.webContents.on('did-fail-load', (_event, errorCode, description, address, isMainFrame) => {
      if (!isMainFrame || errorCode === ABORTED || !isInterface(address)) return;
      console.error('The interface cannot be loaded:', description, address);
      const page = path.join(import.meta.dirname, 'unavailable.html');
      window.loadFile(page, { query: { address } }).catch(console.error);
    });
  }

  /** Loads a page anew that has crashed and left an empty window. It sends what was recorded and typed until then. */
  #reloadAfterCrash(window: BrowserWindow) {
    window.webContents.on('render-process-gone', (_event, { reason }) => {
      console.error('The interface has ended:', reason);
      // A reload from within this event can end the whole application.
      setTimeout(() => {
        if (!window.isDestroyed()) window.webContents.reload();
      }, 1000);
    });
  }
}
