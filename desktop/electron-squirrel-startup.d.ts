declare module 'electron-squirrel-startup' {
  /** Whether the Windows installer started the application for one of its own steps. */
  const isInstallerEvent: boolean;
  export = isInstallerEvent;
}
