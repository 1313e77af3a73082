import { expect, it, vi } from 'vitest';
import { createRecorder } from './recorder.ts';

/** Browser's recorder that hands over what the test says. */
class Recorder extends EventTarget {
  static last: Recorder;
  static isTypeSupported = () => true;
  state = 'inactive';
  start = () => {
    this.state = 'recording';
    Recorder.last = this;
  };
  give = (text: string) =>
    this.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob([text]) }));
}

it('tells once when the browser records nothing, though it seems to record', () => {
  vi.stubGlobal('MediaRecorder', Recorder);
  vi.useFakeTimers({ toFake: ['performance'] });
  const onNothing = vi.fn();
  createRecorder({} as MediaStream, 1000, vi.fn(), undefined, onNothing).start();
  const record = (seconds: number, text = '') => {
    for (let second = 0; second < seconds; second++) {
      vi.advanceTimersByTime(1000);
      Recorder.last.give(text);
    }
  };
  record(4);
  record(1, 'sound');
  record(4);
  expect(onNothing).not.toHaveBeenCalled();
  record(9);
  expect(onNothing).toHaveBeenCalledTimes(1);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
