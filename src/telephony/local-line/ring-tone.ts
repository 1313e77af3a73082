/** Rings twice every four seconds until the returned function is called. */
export function ring(): () => void {
  const context = new AudioContext();
  const volume = new GainNode(context, { gain: 0 });
  volume.connect(context.destination);
  for (const frequency of [440, 480]) {
    const tone = new OscillatorNode(context, { frequency });
    tone.connect(volume);
    tone.start();
  }
  const play = () => {
    for (const second of [0, 0.6]) {
      volume.gain.setValueAtTime(0.1, context.currentTime + second);
      volume.gain.setValueAtTime(0, context.currentTime + second + 0.4);
    }
  };
  play();
  const timer = setInterval(play, 4000);
  return () => {
    clearInterval(timer);
    void context.close();
  };
}
