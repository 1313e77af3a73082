import { Logger } from '../ui/logger.ts';

export interface LevelMeter {
  start(): Promise<void>;
  stop(): void;
  finish(): void;
}

const PROCESSOR = 'volume-processor';

/** Loudness above which there is any sound: some -85 dB. A muted microphone is below it, one in a quiet room isn't. */
const ANY_SOUND = 5e-5;

/**
 * Code of the audio thread that measures each block: 0 for -60 dB and below, 100 for full scale, linear in decibels. It also tells
 * whether there was any sound.
 */
const VOLUME_WORKLET_CODE = `
registerProcessor('${PROCESSOR}', class extends AudioWorkletProcessor {
  process([input]) {
    const samples = input && input[0];
    if (samples && samples.length > 0) {
      let sum = 0;
      for (const sample of samples) sum += sample * sample;
      const loudness = Math.sqrt(sum / samples.length);
      const decibels = 20 * Math.log10(loudness + 1e-8);
      const level = Math.min(100, Math.max(0, ((decibels + 60) / 60) * 100));
      this.port.postMessage([level, loudness > ${ANY_SOUND}]);
    }
    return true;
  }
});
`;

/** Reports the level of a stream from 0 to 100, once for each block of sound: some 375 times a second. */
export function createVolumeReporter(
  stream: MediaStream | undefined,
  reportVolume: (level: number, isHeard: boolean) => void,
): LevelMeter {
  let graph: AudioContext | undefined;
  let nodes: AudioNode[] = [];

  const stop = () => {
    try {
      for (const node of nodes) node.disconnect();
      nodes = [];
      reportVolume(0, false);
    } catch (error) {
      Logger.error('VolumeReporter failed to stop:', error);
    }
  };

  return {
    async start() {
      try {
        if (!stream) throw new Error('No MediaStream provided');
        const started = new AudioContext();
        graph = started;
        const script = URL.createObjectURL(new Blob([VOLUME_WORKLET_CODE], { type: 'text/javascript' }));
        await started.audioWorklet.addModule(script).finally(() => URL.revokeObjectURL(script));
        if (started.state === 'closed') return;
        void started.resume();
        const source = started.createMediaStreamSource(stream);
        const processor = new AudioWorkletNode(started, PROCESSOR);
        processor.port.onmessage = ({ data: [level, isHeard] }) => {
          if (nodes.includes(processor)) reportVolume(level, isHeard);
        };
        // An audio graph computes only what leads to its output, so the meter leads there too, but silently.
        const silence = new GainNode(started, { gain: 0 });
        source.connect(processor).connect(silence).connect(started.destination);
        nodes = [source, processor, silence];
      } catch (error) {
        Logger.error('VolumeReporter failed to start:', error);
        throw error;
      }
    },
    stop,
    finish() {
      stop();
      for (const track of stream?.getTracks() ?? []) track.stop();
      void graph?.close().catch((error) => Logger.error('VolumeReporter failed to finish:', error));
    },
  };
}
