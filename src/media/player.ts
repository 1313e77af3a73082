import { createStore } from 'zustand/vanilla';

export interface PlayerState {
  isPlaying: boolean;
  /** The position in whole seconds; readers hear of a change once a second. */
  timeProgress: number;
  /** Whole seconds; 0 while unknown. */
  duration: number;
  /** From 0 to 100. */
  volume: number;
  rate: number;
}

/** How Safari calls it up to version 16, and on phones. */
interface OlderFullScreen {
  webkitRequestFullscreen?: () => void;
  webkitEnterFullscreen?: () => void;
}

/** The player that sounds; there is one in the whole application. */
let sounding: Player | undefined;

/**
 * Plays one recording through the media element that a screen gives it. The element's own events decide
 * what is shown, whoever started or paused it.
 */
export class Player {
  readonly state = createStore<PlayerState>(() => ({
    isPlaying: false,
    timeProgress: 0,
    duration: 0,
    volume: 100,
    rate: 1,
  }));
  #element?: HTMLMediaElement;

  /** The recording's length in seconds, where it is known before anything has been loaded. */
  constructor(duration = 0) {
    this.state.setState({ duration });
  }

  /** Whoever listens was not asked to stop; sound that has to be loaded anew then goes on by itself. */
  #isWanted = false;

  /** Takes an element as its own; gives the function that lets go of it. */
  attach = (element: HTMLMediaElement | null): (() => void) | undefined => {
    if (!element) return undefined;
    const released = new AbortController();
    const on = (events: string[], react: () => void) => {
      for (const event of events) element.addEventListener(event, react, { signal: released.signal });
    };
    this.#element = element;
    this.setVolume(this.state.getState().volume);
    this.setRate(this.state.getState().rate);
    on(['loadedmetadata', 'durationchange'], this.#readDuration);
    on(['loadedmetadata'], this.#takeUpPosition);
    on(['play'], this.#started);
    on(['pause', 'ended', 'emptied', 'error'], () => this.state.setState({ isPlaying: false }));
    on(['pause', 'ended'], () => {
      // The browser also pauses what it can't load.
      if (!element.error) this.#isWanted = false;
    });
    on(['timeupdate'], this.#readPosition);
    if (element.readyState > 0) this.#readDuration();
    return () => {
      released.abort();
      element.pause();
      this.state.setState({ isPlaying: false });
      if (sounding === this) sounding = undefined;
      if (this.#element === element) this.#element = undefined;
    };
  };

  get address(): string {
    return this.#element?.currentSrc ?? '';
  }

  async play(): Promise<void> {
    const element = this.#element;
    this.#isWanted = true;
    // What could not be loaded, as without a network, is asked for again.
    if (element?.error) element.load();
    try {
      await element?.play();
    } catch (error) {
      // A pause that follows at once ends the start too, and is no failure. What can't be loaded says so itself.
      if (element !== this.#element || element?.error || (error as Error).name === 'AbortError') return;
      console.error('Playback refused:', error);
      this.pause();
    }
  }

  pause(): void {
    this.#element?.pause();
    this.#isWanted = false;
    this.state.setState({ isPlaying: false });
  }

  toggle = (): void => {
    if (this.state.getState().isPlaying) this.pause();
    else void this.play();
  };

  /** Moves on or back to a second, playing or not; before there is an element, the wish is kept. */
  seek = (seconds: number): void => {
    if (this.#element) this.#element.currentTime = seconds;
    this.state.setState({ timeProgress: Math.trunc(seconds) });
  };

  /** Moves by some seconds, to a whole second within the recording. */
  skip = (seconds: number): void => {
    const { duration } = this.state.getState();
    const target = (this.#element?.currentTime ?? 0) + seconds;
    this.seek(Math.round(Math.max(0, duration ? Math.min(target, duration) : target)));
  };

  setVolume = (volume: number): void => {
    if (this.#element) this.#element.volume = volume / 100;
    this.state.setState({ volume });
  };

  setRate = (rate: number): void => {
    if (this.#element) {
      // The default is what a newly loaded recording takes.
      this.#element.defaultPlaybackRate = rate;
      this.#element.playbackRate = rate;
    }
    this.state.setState({ rate });
  };

  enterFullScreen = (): void => {
    const element: (HTMLMediaElement & OlderFullScreen) | undefined = this.#element;
    if (element?.requestFullscreen) element.requestFullscreen().catch(console.error);
    else if (element?.webkitRequestFullscreen) element.webkitRequestFullscreen();
    else element?.webkitEnterFullscreen?.();
  };

  #started = (): void => {
    if (sounding !== this) sounding?.pause();
    sounding = this;
    this.state.setState({ isPlaying: true });
    this.#follow();
  };

  /** Reads the position on every frame, since the element's own reports come up to a quarter second late. */
  #follow = (): void => {
    if (!this.state.getState().isPlaying) return;
    this.#readPosition();
    requestAnimationFrame(this.#follow);
  };

  #readPosition = (): void => {
    // While a recording is loaded anew, its position is the one to be taken up.
    if (this.#element?.readyState === 0) return;
    const timeProgress = Math.trunc(this.#element?.currentTime ?? 0);
    if (timeProgress !== this.state.getState().timeProgress) this.state.setState({ timeProgress });
  };

  #readDuration = (): void => {
    const duration = this.#element?.duration ?? 0;
    this.state.setState({ duration: Number.isFinite(duration) ? Math.trunc(duration) : 0 });
  };

  #takeUpPosition = (): void => {
    const { timeProgress } = this.state.getState();
    if (this.#element && Math.trunc(this.#element.currentTime) !== timeProgress) {
      this.#element.currentTime = timeProgress;
    }
    if (this.#isWanted && this.#element?.paused) void this.play();
  };
}
