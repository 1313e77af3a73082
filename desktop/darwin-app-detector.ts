import { type ChildProcess, execFile, spawn } from 'node:child_process';

const DEBOUNCE_MS = 2000;
const SWEEP_MS = 5000;
const FORGET_AFTER_MS = 60_000;

/** Paths that are no calls: helpers of the system, of this application and of its platform use the microphone too. */
const BLOCKED_PATHS = [
  'com.apple.WebKit.GPU',
  '/Noterra',
  'Library/PrivateFrameworks',
  'screencapture',
  'Electron.app',
];

/** Arguments of the log reader: macOS logs each use of the microphone in the audio daemon's category "access". */
const LOG_STREAM = [
  'stream',
  '--level',
  'info',
  '--predicate',
  'process == "coreaudiod" AND category == "access"',
];

/** Times at which processes last asked for the microphone, by their paths. */
export const darwinMicApps = new Map<string, number>();

let logStream: ChildProcess | undefined;

/** The process that a log line names as asking for the microphone. */
function findMicrophoneProcess(line: string): string | undefined {
  return line.includes('kTCCServiceMicrophone') ? line.match(/pid:(\d+)/)?.[1] : undefined;
}

/** Watches macOS for processes that start and stop using the microphone. There can be one per process. */
export class DarwinAppDetector {
  readonly #onFound: (rawPath: string) => void;
  readonly #onLost: (rawPath: string) => void;
  #pending: NodeJS.Timeout | undefined;
  #unfinishedLine = '';

  constructor(onFound: (rawPath: string) => void, onLost: (rawPath: string) => void) {
    if (logStream) throw new Error('DarwinAppDetector already initialized');
    this.#onFound = onFound;
    this.#onLost = onLost;
    const stream = spawn('log', LOG_STREAM, { stdio: ['ignore', 'pipe', 'pipe'] });
    logStream = stream;
    stream.stdout.setEncoding('utf8').on('data', (chunk: string) => this.#read(chunk));
    stream.stderr.on('data', (chunk) => console.error('mic log error:', String(chunk)));
    stream.on('error', (error) => console.error('mic log error:', error.message));
    process.once('exit', () => stream.kill());
    setInterval(() => this.#sweep(), SWEEP_MS);
  }

  #read(chunk: string) {
    const lines = (this.#unfinishedLine + chunk).split('\n');
    this.#unfinishedLine = lines.pop() ?? '';
    const processId = lines.map(findMicrophoneProcess).find(Boolean);
    if (!processId) return;
    execFile('ps', ['-p', processId, '-o', 'comm='], (error, output) => {
      if (!error) this.#see(output.trim());
    });
  }

  #see(rawPath: string) {
    if (BLOCKED_PATHS.some((fragment) => rawPath.includes(fragment))) {
      console.log('process-blocked: ', rawPath);
      return;
    }
    if (!darwinMicApps.has(rawPath)) {
      console.log('process-found: ', rawPath);
      clearTimeout(this.#pending);
      this.#pending = setTimeout(() => {
        console.log('Trigged', rawPath);
        this.#onFound(rawPath);
      }, DEBOUNCE_MS);
    }
    darwinMicApps.set(rawPath, Date.now());
  }

  #sweep() {
    for (const [rawPath, lastSeen] of darwinMicApps) {
      if (Date.now() - lastSeen <= FORGET_AFTER_MS) continue;
      darwinMicApps.delete(rawPath);
      this.#onLost(rawPath);
    }
  }
}
