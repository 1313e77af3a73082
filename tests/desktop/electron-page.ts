import type { IpcRendererEvent } from 'electron';

type Listener = (event: IpcRendererEvent, payload: unknown) => void;

declare global {
  interface Window {
    /** Sends a message of the page to the shell's process and gives its answer. */
    toShell: (
      kind: 'send' | 'invoke' | 'open' | 'capture',
      name: string,
      payload?: unknown,
    ) => Promise<unknown>;
    fromShell: (channel: string, payload: unknown) => void;
  }
}

/**
 * Adds what a page has in Electron, before its own scripts run: the bridge script with its modules, new
 * windows that the shell decides on, and screen captures that the shell grants.
 */
export function prepareElectronPage(bridgeScript: string | undefined) {
  if (window !== window.top) return;
  const listeners = new Map<string, Listener[]>();
  window.fromShell = (channel, payload) => {
    for (const listener of listeners.get(channel) ?? []) listener({} as IpcRendererEvent, payload);
  };
  const electron = {
    contextBridge: {
      exposeInMainWorld: (name: string, api: object) => Object.assign(window, { [name]: Object.freeze(api) }),
    },
    ipcRenderer: {
      send: (channel: string, payload: unknown) => void window.toShell('send', channel, payload),
      invoke: (channel: string, payload: unknown) => window.toShell('invoke', channel, payload),
      on: (channel: string, listener: Listener) =>
        listeners.set(channel, [...(listeners.get(channel) ?? []), listener]),
    },
  };
  const requireInSandbox = (name: string) => {
    if (name !== 'electron') throw new Error(`The sandbox has no module "${name}"`);
    return electron;
  };
  if (bridgeScript) new Function('require', bridgeScript)(requireInSandbox);

  window.open = (address = '', name = '') => {
    void window.toShell('open', String(new URL(address, location.href)), name);
    return null;
  };
  window.addEventListener('click', (event) => {
    const kind = event.ctrlKey ? 'a[href]' : 'a[target=_blank]';
    const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>(kind);
    if (!link || event.defaultPrevented) return;
    event.preventDefault();
    window.open(link.href);
  });

  if (!navigator.mediaDevices) return;
  navigator.mediaDevices.getDisplayMedia = async () => {
    if (!(await window.toShell('capture', 'screen'))) throw new DOMException('Refused', 'NotAllowedError');
    const canvas = document.createElement('canvas');
    canvas.getContext('2d');
    const sound = new AudioContext();
    const output = sound.createMediaStreamDestination();
    const tone = new OscillatorNode(sound);
    tone.connect(output);
    tone.start();
    return new MediaStream([...canvas.captureStream().getTracks(), ...output.stream.getTracks()]);
  };
}
