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

it.each([
  ['empty pieces', ''],
  ['nothing at all', undefined],
])('tells once when the browser hands over %s, though it seems to record', (_, nothing) => {
  vi.stubGlobal('MediaRecorder', Recorder);
  vi.useFakeTimers();
  const onNothing = vi.fn();
  createRecorder({} as MediaStream, 1000, vi.fn(), undefined, onNothing).start();
  const record = (seconds: number, text = nothing) => {
    for (let second = 0; second < seconds; second++) {
      vi.advanceTimersByTime(1000);
      if (text !== undefined) Recorder.last.give(text);
    }
  };
  record(8);
  record(1, 'sound');
  record(9);
  expect(onNothing).not.toHaveBeenCalled();
  record(20);
  expect(onNothing).toHaveBeenCalledTimes(1);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});
