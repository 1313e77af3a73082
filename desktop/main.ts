import path from 'node:path';
import { app, autoUpdater, BrowserWindow, dialog, session } from 'electron';
import isInstallerEvent from 'electron-squirrel-startup';
import { CallDetectionService } from './call-detection.ts';
import { MainWindow } from './main-window.ts';
import { NotificationService } from './notifications.ts';
import { onPageMessage, onPageRequest } from './page-messages.ts';
import { limitPermissions } from './permissions.ts';
import { ShellStorage } from './shell-storage.ts';
import { prepareSystemAudio } from './system-audio.ts';
import { TrayService } from './tray.ts';
import { startUpdates } from './updates.ts';

const LAUNCH_AT_STARTUP_KEY = 'launchAtStartup';
const MIN_SPLASH_TIME = 2500;

/** Whether the application was started at login and lives in the tray until someone opens it. */
let isHiddenLaunch = process.argv.includes('--hidden');
/** Whether the application is on its way out. Until then, closing the main window only hides it. */
let isQuiting = false;

let store: ShellStorage | undefined;
let notifications: NotificationService | undefined;
let tray: TrayService | undefined;
const mainWindow = new MainWindow();

function quit() {
  isQuiting = true;
  app.quit();
}

function detectHiddenLaunch() {
  if (process.platform === 'darwin' && app.getLoginItemSettings().wasOpenedAtLogin) isHiddenLaunch = true;
}

/**
 * Program that the system starts at login. On Windows each version has a folder of its own; the program beside
 * these folders starts the newest one.
 */
function getLoginProgram(): string | undefined {
  if (process.platform !== 'win32') return undefined;
  const { dir, base } = path.parse(process.execPath);
  return path.resolve(dir, '..', base);
}

/** Registers the application as a login item, but only once: members may remove it in the system's settings. */
function applyLaunchAtStartup(store: ShellStorage) {
  if (!app.isPackaged || store.get(LAUNCH_AT_STARTUP_KEY) !== undefined) return;
  app.setLoginItemSettings({ openAtLogin: true, path: getLoginProgram(), args: ['--hidden'] });
  store.set(LAUNCH_AT_STARTUP_KEY, true);
}

function startServices(store: ShellStorage) {
  notifications = new NotificationService(mainWindow, store);
  tray = new TrayService(mainWindow);
  tray.on('record-start', () => {
    mainWindow.requestRecording(undefined);
    console.log('Recording started');
  });
  tray.on('record-stop', () => {
    mainWindow.send('record-meeting-stop', undefined);
    console.log('Recording stopped');
  });
  tray.on('quit', quit);
  new CallDetectionService(notifications).start();
}

/** Hides a window, which leaves full screen first: on macOS its desktop would stay behind, black and empty. */
function hideWindow(window: BrowserWindow) {
  if (!window.isFullScreen()) return window.hide();
  window.once('leave-full-screen', () => window.hide());
  window.setFullScreen(false);
}

function openMainWindow(splash: BrowserWindow) {
  const window = mainWindow.open();
  const openedAt = Date.now();
  window.on('close', (event) => {
    if (isQuiting) return;
    event.preventDefault();
    hideWindow(window);
  });
  // The page still records, calls or saves. A browser would ask; the platform would stay without a word.
  window.webContents.on('will-prevent-unload', (event) => {
    const answer = dialog.showMessageBoxSync({
      type: 'question',
      message: 'Leave Noterra?',
      detail: 'A recording or a call would end, or something that is not saved yet would be lost.',
      buttons: ['Leave', 'Stay'],
      cancelId: 1,
    });
    if (answer === 0) event.preventDefault();
    else isQuiting = false;
  });
  // Only a page that someone has used may object to its end; one that records from the tray may not have been.
  window.webContents.on('did-finish-load', () => {
    window.webContents.executeJavaScript('undefined', true).catch(console.error);
  });
  window.webContents.once('did-finish-load', () => {
    setTimeout(
      () => {
        if (!splash.isDestroyed()) splash.close();
        if (!isHiddenLaunch) mainWindow.show();
      },
      Math.max(0, openedAt + MIN_SPLASH_TIME - Date.now()),
    );
  });
}

function createWindow(store: ShellStorage) {
  const splash = new BrowserWindow({
    width: 1024,
    height: 800,
    frame: false,
    transparent: true,
    alwaysOnTop: true,
    resizable: false,
    skipTaskbar: true,
    show: false,
  });
  splash.once('ready-to-show', () => {
    if (!isHiddenLaunch) splash.show();
    openMainWindow(splash);
    if (!tray) startServices(store);
  });
  splash.loadFile(path.join(import.meta.dirname, 'splash.html')).catch(console.error);
}

/** Clears the session but for its databases, where recordings wait until they are sent. */
async function clearSessionCache() {
  const pages = session.defaultSession;
  await Promise.all([
    pages.clearCache(),
    pages.clearStorageData({
      storages: ['cookies', 'localstorage', 'cachestorage', 'shadercache', 'serviceworkers'],
    }),
    pages.clearAuthCache(),
  ]);
  console.log('Session is cleared');
}

function start() {
  app.on('second-instance', () => {
    // The window is wanted now, also after a start at login; it may still be on its way.
    isHiddenLaunch = false;
    mainWindow.show();
  });
  prepareSystemAudio();
  const open = () => {
    store = new ShellStorage();
    limitPermissions();
    detectHiddenLaunch();
    applyLaunchAtStartup(store);
    createWindow(store);
  };
  app
    .whenReady()
    .then(open)
    .catch((error) => {
      console.error('Noterra cannot start:', error);
      // Without a window it would stay unseen, and keep every later start from opening one.
      app.exit(1);
    });
  app.on('before-quit', () => {
    isQuiting = true;
  });
  // The tray stays until the end, since a page with something to save can still keep the application open.
  app.on('will-quit', () => tray?.destroy());
  // Without a listener the application would end with its last window.
  app.on('window-all-closed', () => {});
  app.on('activate', () => {
    if (store && BrowserWindow.getAllWindows().length === 0) createWindow(store);
    else mainWindow.show();
  });
  if (!app.isPackaged) {
    for (const signal of ['SIGINT', 'SIGTERM'] as const) {
      process.on(signal, () => {
        quit();
        process.exit(0);
      });
    }
  }
  startUpdates((info) => mainWindow.send('update-available', info));

  onPageMessage('notify', ({ title, body }) => notifications?.show({ title, body }));
  onPageMessage('clear-ignored-notifications', () => notifications?.clearIgnoredNotifications());
  onPageMessage('recording-status', ({ status }) => tray?.setMeetingState(status));
  onPageMessage('hears-record-requests', (hearsRequests) => mainWindow.setHearsRequests(hearsRequests));
  onPageMessage('restart', () => {
    isQuiting = true;
    autoUpdater.quitAndInstall();
  });
  onPageRequest('clear-session-cache', clearSessionCache);
}

// Starts by the Windows installer only make and remove shortcuts, which has been done by now.
if (isInstallerEvent || !app.requestSingleInstanceLock()) app.quit();
else start();
