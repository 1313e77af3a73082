import { EventEmitter, once } from 'node:events';
import { readFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import type { BrowserContext, Page } from '@playwright/test';
import type { BrowserWindow, BrowserWindowConstructorOptions, LoadFileOptions, WebContents } from 'electron';
import { prepareElectronPage } from './electron-page.ts';

const ABORTED = -3;
const CONNECTION_REFUSED = -102;

type PageCall = (kind: string, name: string, payload: unknown, address: string) => unknown;
type NewWindowHandler = Parameters<WebContents['setWindowOpenHandler']>[0];

/** Makes an event whose default a listener can prevent. */
export function preventable<Details extends object>(details?: Details) {
  const event = { ...(details as Details), defaultPrevented: false, preventDefault: () => {} };
  event.preventDefault = () => {
    event.defaultPrevented = true;
  };
  return event;
}

class Contents extends EventEmitter implements Pick<WebContents, 'send' | 'executeJavaScript' | 'reload'> {
  readonly #page: Promise<Page>;
  openWindow: NewWindowHandler = () => ({ action: 'allow' });

  constructor(page: Promise<Page>) {
    super();
    this.#page = page;
  }

  setWindowOpenHandler(handler: NewWindowHandler) {
    this.openWindow = handler;
  }

  /** Runs code in the page, for which it counts as the user's own doing. */
  async executeJavaScript(code: string) {
    return (await this.#page).evaluate(code);
  }

  reload() {
    this.#page.then((page) => page.reload()).catch(() => {});
  }

  /** Sends the page a message, which is lost if the page is gone or on its way to another. */
  send(channel: string, payload?: unknown) {
    this.#page
      .then((page) =>
        page.evaluate(([name, value]) => window.fromShell(name as string, value), [channel, payload]),
      )
      .catch(() => {});
  }
}

type Behaviour = Pick<
  BrowserWindow,
  'isVisible' | 'isMinimized' | 'isFocused' | 'isFullScreen' | 'isDestroyed'
> &
  Pick<
    BrowserWindow,
    'show' | 'hide' | 'minimize' | 'restore' | 'focus' | 'setFullScreen' | 'close' | 'loadFile' | 'loadURL'
  >;

/** A window of the stand-in: a page of a real browser, and beside it whether people would see it. */
export class StandInWindow extends EventEmitter implements Behaviour {
  readonly options: BrowserWindowConstructorOptions;
  readonly page: Promise<Page>;
  readonly webContents: Contents;
  readonly #state = { visible: true, minimized: false, focused: false, fullScreen: false, destroyed: false };
  #closing: Promise<unknown> | undefined;

  constructor(
    browser: Promise<BrowserContext>,
    onCall: PageCall,
    options: BrowserWindowConstructorOptions = {},
  ) {
    super();
    this.options = options;
    this.#state.visible = options.show !== false;
    this.page = this.#openPage(browser, onCall);
    this.webContents = new Contents(this.page);
  }

  async #openPage(browser: Promise<BrowserContext>, onCall: PageCall): Promise<Page> {
    const page = await (await browser).newPage();
    const { width = 800, height = 600, webPreferences } = this.options;
    await page.setViewportSize({ width, height });
    await page.exposeBinding('toShell', (_source, kind: string, name: string, payload: unknown) => {
      if (kind !== 'open') return onCall(kind, name, payload, page.url());
      this.webContents.openWindow({
        url: name,
        frameName: String(payload),
      } as Parameters<NewWindowHandler>[0]);
    });
    await page.addInitScript(
      prepareElectronPage,
      webPreferences?.preload && readFileSync(webPreferences.preload, 'utf8'),
    );
    await page.route(/^https?:/, async (route, request) => {
      const event = preventable({ url: request.url(), isMainFrame: true });
      const isAskedByPage = request.isNavigationRequest() && page.url() !== 'about:blank';
      if (isAskedByPage && request.frame() === page.mainFrame())
        this.webContents.emit('will-navigate', event);
      await (event.defaultPrevented ? route.abort('aborted') : route.fallback());
    });
    // Redirected loads pass no route and can't be held, so the shell has to close the window.
    page.on('request', (request) => {
      if (!request.redirectedFrom() || !request.isNavigationRequest()) return;
      this.webContents.emit('will-redirect', preventable({ url: request.url(), isMainFrame: true }));
    });
    page.on('load', () => this.webContents.emit('did-finish-load'));
    page.on('close', () => {
      this.#state.destroyed = true;
      this.emit('closed');
    });
    return page;
  }

  isVisible = () => this.#state.visible;
  isMinimized = () => this.#state.minimized;
  isFocused = () => this.#state.focused;
  isFullScreen = () => this.#state.fullScreen;
  isDestroyed = () => this.#state.destroyed;

  show() {
    this.#state.visible = true;
  }
  hide() {
    this.#state.visible = false;
  }
  minimize() {
    this.#state.minimized = true;
  }
  restore() {
    this.#state.minimized = false;
  }
  focus() {
    this.#state.focused = true;
  }
  /** Changes the window after a moment, as macOS does. */
  setFullScreen(fullScreen: boolean) {
    setTimeout(() => {
      this.#state.fullScreen = fullScreen;
      this.emit(fullScreen ? 'enter-full-screen' : 'leave-full-screen');
    }, 100);
  }

  close() {
    const event = preventable();
    this.emit('close', event);
    this.#closing = event.defaultPrevented ? undefined : this.#closePage();
  }

  /** Closes the window for a quitting application, and tells whether it let itself be closed. */
  async closed(): Promise<boolean> {
    this.close();
    await this.#closing;
    return this.#state.destroyed;
  }

  /** Closes the page unless it objects, having something to save. */
  async #closePage() {
    const page = await this.page;
    const objection = new Promise<void>((resolve) => {
      page.once('dialog', async (dialog) => {
        const event = preventable();
        this.webContents.emit('will-prevent-unload', event);
        if (event.defaultPrevented) return dialog.accept();
        await dialog.dismiss();
        resolve();
      });
    });
    await page.close({ runBeforeUnload: true });
    await Promise.race([objection, this.#state.destroyed || once(this, 'closed')]);
  }

  loadFile(file: string, { query }: LoadFileOptions = {}) {
    return this.loadURL(`${pathToFileURL(file)}${query ? `?${new URLSearchParams(query)}` : ''}`);
  }

  async loadURL(address: string) {
    const page = await this.page;
    try {
      await page.goto(address);
    } catch (error) {
      const code = String(error).includes('ERR_ABORTED') ? ABORTED : CONNECTION_REFUSED;
      if (code !== ABORTED) await page.waitForURL(/^chrome-error:/);
      this.webContents.emit('did-fail-load', {}, code, String(error), address, true);
      throw error;
    }
    this.emit('ready-to-show');
  }
}
