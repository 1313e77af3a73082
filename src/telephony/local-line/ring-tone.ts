/** Sound output. Safari opens one only during a press, and lets it be used again later. */
let context: AudioContext | undefined;
let isRinging = false;

function openContext(): AudioContext {
  context ??= new AudioContext();
  return context;
}

/** Lets the output sleep, which would keep the computer awake. */
const rest = () => void (isRinging || context?.suspend());

addEventListener('pointerdown', () => void openContext().resume().then(rest), { once: true, capture: true });

/** Rings twice every four seconds until the returned function is called. */
export function ring(): () => void {
  const output = openContext();
  isRinging = true;
  void output.resume();
  const volume = new GainNode(output, { gain: 0 });
  volume.connect(output.destination);
  const tones = [440, 480].map((frequency) => new OscillatorNode(output, { frequency }));
  for (const tone of tones) {
    tone.connect(volume);
    tone.start();
  }
  const play = () => {
    for (const second of [0, 0.6]) {
      volume.gain.setValueAtTime(0.1, output.currentTime + second);
      volume.gain.setValueAtTime(0, output.currentTime + second + 0.4);
    }
  };
  play();
  const timer = setInterval(play, 4000);
  return () => {
    clearInterval(timer);
    for (const tone of tones) tone.stop();
    volume.disconnect();
    isRinging = false;
    rest();
  };
}
