import { createStore } from 'zustand/vanilla';

export interface PlayerState {
  isPlaying: boolean;
  /** Position in whole seconds, so that readers are told of a change only once a second. */
  timeProgress: number;
  /** Whole seconds; 0 while unknown. */
  duration: number;
  /** From 0 to 100. */
  volume: number;
  rate: number;
}

/** Full-screen functions of Safari up to version 16, and of phones. */
interface OlderFullScreen {
  webkitRequestFullscreen?: () => void;
  webkitEnterFullscreen?: () => void;
}

/** Player that sounds now; there is only one in the whole application. */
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

  /** `duration` is the recording's length in seconds, if that is known before anything has been loaded. */
  constructor(duration = 0) {
    this.state.setState({ duration });
  }

  /** Whether the listener wants sound. If it has to be loaded anew, it then goes on by itself. */
  #isWanted = false;

  /** Takes over an element; returns the function that lets go of it. */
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
    on(['emptied'], this.#goOn);
    on(['pause', 'ended'], () => {
      // The browser also pauses what it can't load.
      if (!element.error) this.#isWanted = false;
    });
    on(['timeupdate'], this.#readPosition);
    if (element.readyState > 0) this.#readDuration();
    this.#goOn();
    return () => {
      released.abort();
      element.pause();
      this.state.setState({ isPlaying: false });
      if (sounding === this) sounding = undefined;
      if (this.#element === element) this.#element = undefined;
    };
  };

  async play(): Promise<void> {
    const element = this.#element;
    this.#isWanted = true;
    // Loading has failed, for example without a network, so it is tried again.
    if (element?.error) element.load();
    try {
      await element?.play();
    } catch (error) {
      // A pause right after the start ends the start too, and is no failure. Loading reports its own failures.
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

  /** Moves to a second, playing or not. Before there is an element, the position is kept for it. */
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
      // Newly loaded recordings start with the default rate.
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
    // While a recording loads anew, the stored position is the one to return to.
    if (this.#element?.readyState === 0) return;
    const timeProgress = Math.trunc(this.#element?.currentTime ?? 0);
    if (timeProgress !== this.state.getState().timeProgress) this.state.setState({ timeProgress });
  };

  #readDuration = (): void => {
    const duration = this.#element?.duration ?? 0;
    this.state.setState({ duration: Number.isFinite(duration) ? Math.trunc(duration) : 0 });
  };

  /** Plays on with another element or address. Some elements load nothing before they are played. */
  #goOn = (): void => {
    if (!this.#isWanted || !this.#element) return;
    this.#element.currentTime = this.state.getState().timeProgress;
    void this.play();
  };

  #takeUpPosition = (): void => {
    const { timeProgress } = this.state.getState();
    if (this.#element && Math.trunc(this.#element.currentTime) !== timeProgress) {
      this.#element.currentTime = timeProgress;
    }
  };
}
