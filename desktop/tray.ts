import { EventEmitter } from 'node:events';
import { Menu, Tray } from 'electron';
import type { RecordingStatus } from '../src/core/desktop-bridge.ts';
import { getTrayIconPath, type MainWindow } from './main-window.ts';

type TrayEvents = { 'record-start': []; 'record-stop': []; quit: [] };

/** The icon in the system's tray; its menu follows the recording that the page reports. */
export class TrayService extends EventEmitter<TrayEvents> {
  readonly #mainWindow: Pick<MainWindow, 'show'>;
  #tray: Tray | undefined = new Tray(getTrayIconPath());
  #meetingState: RecordingStatus = 'idle';

  constructor(mainWindow: Pick<MainWindow, 'show'>) {
    super();
    this.#mainWindow = mainWindow;
    this.#tray?.setToolTip('Noterra');
    this.#tray?.on('double-click', () => mainWindow.show());
    this.buildMenu();
  }

  setMeetingState(state: RecordingStatus) {
    if (state === this.#meetingState) return;
    this.#meetingState = state;
    this.buildMenu();
  }

  buildMenu() {
    const showMainWindow = () => this.#mainWindow.show();
    const recordNow = () => {
      showMainWindow();
      this.emit('record-start');
    };
    this.#tray?.setContextMenu(
      Menu.buildFromTemplate([
        { label: 'Open Noterra', click: showMainWindow },
        { label: 'Record Now', enabled: this.#meetingState === 'idle', click: recordNow },
        {
          label: 'Stop Recording',
          enabled: this.#meetingState === 'in-progress',
          click: () => this.emit('record-stop'),
        },
        { type: 'separator' },
        { label: 'Quit App', click: () => this.emit('quit') },
      ]),
    );
  }

  destroy() {
    this.#tray?.destroy();
    this.#tray = undefined;
  }
}
