import { EventEmitter } from 'node:events';
import type { BrowserContext } from '@playwright/test';
import type {
  App,
  BrowserWindowConstructorOptions,
  DesktopCapturerSource,
  LoginItemSettings,
  MenuItemConstructorOptions,
  MessageBoxSyncOptions,
  Notification,
  NotificationConstructorOptions,
  Session,
  Settings,
  WebContents,
} from 'electron';
import { preventable, StandInWindow } from './electron-window.ts';

/** State that outlives a run of the application. */
export type Computer = {
  userData: string;
  openBrowser: () => Promise<BrowserContext>;
  isPackaged: boolean;
  loginItem?: Settings;
  /** The run that holds the single-instance lock. */
  running?: StandIn;
};

type PermissionName = Parameters<NonNullable<Parameters<Session['setPermissionRequestHandler']>[0]>>[1];

class StandInTray extends EventEmitter {
  readonly icon: string;
  menus: MenuItemConstructorOptions[][] = [];
  toolTip = '';
  isDestroyed = false;

  constructor(icon: string) {
    super();
    this.icon = icon;
  }

  setToolTip(text: string) {
    this.toolTip = text;
  }
  setContextMenu(menu: MenuItemConstructorOptions[]) {
    this.menus.push(menu);
  }
  destroy() {
    this.isDestroyed = true;
  }

  item(label: string): MenuItemConstructorOptions {
    const found = this.menus.at(-1)?.find((item) => item.label === label);
    if (!found) throw new Error(`The tray's menu has no "${label}"`);
    return found;
  }
  choose(label: string) {
    const { enabled, click } = this.item(label);
    if (enabled === false) throw new Error(`"${label}" is disabled`);
    (click as () => void)();
  }
}

class StandInNotification extends EventEmitter implements Pick<Notification, 'show' | 'close'> {
  readonly options: NotificationConstructorOptions;
  isShown = false;

  constructor(options: NotificationConstructorOptions) {
    super();
    this.options = options;
  }

  show() {
    this.isShown = true;
  }
  close() {
    if (!this.isShown) return;
    this.isShown = false;
    this.emit('close', {});
  }
  press(button: string) {
    const actionIndex = this.options.actions?.findIndex(({ text }) => text === button) ?? -1;
    if (actionIndex < 0) throw new Error(`The notification has no "${button}"`);
    this.emit('action', { actionIndex });
  }
}

/** One run of the application with everything that its shell asked the platform for. */
export class StandIn {
  readonly windows: StandInWindow[] = [];
  readonly trays: StandInTray[] = [];
  readonly notifications: StandInNotification[] = [];
  readonly openedOutside: string[] = [];
  readonly questions: string[] = [];
  readonly log: string[] = [];
  readonly updater = Object.assign(new EventEmitter(), { feed: '', hasInstalled: false });
  /** The answer to the question whether to leave a page that still has something to save. */
  leavesUnsaved = true;
  screens: Partial<DesktopCapturerSource>[] = [{ id: 'screen:0' }];
  isQuitting = false;
  hasEnded = false;

  readonly #computer: Computer;
  #browser: Promise<BrowserContext> | undefined;
  readonly #handlers = new Map<string, (event: object, payload: unknown) => unknown>();
  readonly #messages = new EventEmitter();
  readonly #app = new EventEmitter();
  #captureScreen: Parameters<Session['setDisplayMediaRequestHandler']>[0] = null;
  #answerRequest: Parameters<Session['setPermissionRequestHandler']>[0] = null;

  constructor(computer: Computer) {
    this.#computer = computer;
  }

  /** The browser whose pages are this run's windows. It opens with the first of them. */
  get browser(): Promise<BrowserContext> {
    this.#browser ??= this.#computer.openBrowser();
    return this.#browser;
  }
  async closeBrowser() {
    await (await this.#browser)?.close();
  }

  /** The window with the bridge. */
  get mainWindow(): StandInWindow | undefined {
    return this.windows.find(({ options }) => options.webPreferences?.preload);
  }
  get tray(): StandInTray | undefined {
    return this.trays.at(-1);
  }

  /** The module that the shell's main process gets for "electron". */
  module() {
    const run = this;
    class BrowserWindow extends StandInWindow {
      constructor(options?: BrowserWindowConstructorOptions) {
        super(run.browser, run.#answerPage, options);
        run.windows.push(this);
        this.once('closed', () => {
          run.windows.splice(run.windows.indexOf(this), 1);
          if (run.windows.length === 0 && !run.isQuitting) run.#app.emit('window-all-closed');
        });
      }
      static getAllWindows = () => run.windows;
    }
    return {
      BrowserWindow,
      app: this.#appModule(),
      autoUpdater: Object.assign(this.updater, {
        setFeedURL: ({ url }: { url: string }) => {
          this.updater.feed = url;
        },
        checkForUpdates: () => this.updater.emit('checking-for-update'),
        quitAndInstall: async () => {
          this.updater.hasInstalled = await this.#quit();
        },
      }),
      desktopCapturer: { getSources: async () => this.screens },
      dialog: {
        showMessageBoxSync: ({ message }: MessageBoxSyncOptions) => {
          this.questions.push(message);
          return this.leavesUnsaved ? 0 : 1;
        },
      },
      ipcMain: Object.assign(this.#messages, {
        handle: (channel: string, handler: () => unknown) => this.#handlers.set(channel, handler),
      }),
      Menu: { buildFromTemplate: (template: MenuItemConstructorOptions[]) => template },
      Notification: remember(StandInNotification, this.notifications),
      session: {
        defaultSession: this.#session(),
        fromPartition: () => ({ setPermissionRequestHandler() {}, clearStorageData: async () => {} }),
      },
      shell: { openExternal: async (address: string) => void this.openedOutside.push(address) },
      Tray: remember(StandInTray, this.trays),
    };
  }

  #appModule() {
    const computer = this.#computer;
    const members: Partial<App> = {
      isPackaged: computer.isPackaged,
      isReady: () => true,
      whenReady: async () => {},
      getPath: () => computer.userData,
      getLoginItemSettings: () => ({ wasOpenedAtLogin: false }) as LoginItemSettings,
      setLoginItemSettings: (settings) => {
        computer.loginItem = settings;
      },
      requestSingleInstanceLock: () => {
        if (computer.running) computer.running.#app.emit('second-instance');
        else computer.running = this;
        return computer.running === this;
      },
      quit: () => void this.#quit(),
      commandLine: {
        getSwitchValue: () => '',
        removeSwitch() {},
        appendSwitch() {},
      } as unknown as App['commandLine'],
    };
    return Object.assign(this.#app, members);
  }

  /** Whether a page at the address gets the permission; without a handler, Electron grants all. */
  grants(permission: PermissionName, requestingUrl: string, mediaTypes?: ('audio' | 'video')[]) {
    const handler = this.#answerRequest;
    const details = { isMainFrame: true, requestingUrl, mediaTypes };
    return new Promise((resolve) =>
      handler ? handler({} as WebContents, permission, resolve, details) : resolve(true),
    );
  }

  #session(): Partial<Session> {
    return {
      setPermissionCheckHandler() {},
      setPermissionRequestHandler: (handler) => {
        this.#answerRequest = handler;
      },
      setDisplayMediaRequestHandler: (handler) => {
        this.#captureScreen = handler;
      },
      clearCache: async () => {},
      clearAuthCache: async () => {},
      clearStorageData: async ({ storages = [] } = {}) => {
        if (storages.includes('cookies')) await (await this.browser).clearCookies();
        const page = await this.mainWindow?.page;
        await page?.evaluate(async (kinds) => {
          if (kinds.includes('localstorage')) localStorage.clear();
          if (!kinds.includes('indexdb')) return;
          for (const { name } of await indexedDB.databases()) indexedDB.deleteDatabase(name!);
        }, storages);
      },
    };
  }

  #answerPage = (kind: string, name: string, payload: unknown, address: string) => {
    const event = { senderFrame: { url: address } };
    if (kind === 'send') return void this.#messages.emit(name, event, payload);
    if (kind === 'capture') return this.#grantsCapture();
    const handler = this.#handlers.get(name);
    if (!handler) throw new Error(`No handler registered for '${name}'`);
    return handler(event, payload);
  };

  #grantsCapture(): Promise<boolean> | boolean {
    const handler = this.#captureScreen;
    if (!handler) return false;
    type Request = Parameters<typeof handler>[0];
    return new Promise((resolve) =>
      handler({} as Request, (streams) => resolve(streams?.audio === 'loopback')),
    );
  }

  /** Ends the run unless a window stays; the lock is free afterwards. */
  async #quit(): Promise<boolean> {
    this.isQuitting = true;
    this.#app.emit('before-quit', preventable());
    for (const window of [...this.windows]) {
      this.isQuitting = await window.closed();
      if (!this.isQuitting) return false;
    }
    this.#app.emit('will-quit', preventable());
    await this.closeBrowser();
    if (this.#computer.running === this) this.#computer.running = undefined;
    this.hasEnded = true;
    return true;
  }
}

/** Extends a class so that each of its objects is kept in a list for the test. */
function remember<Options, Instance extends object>(
  Class: new (options: Options) => Instance,
  list: Instance[],
): new (
  options: Options,
) => Instance {
  return new Proxy(Class, {
    construct(target, [options]) {
      const made = new target(options);
      list.push(made);
      return made;
    },
  });
}
