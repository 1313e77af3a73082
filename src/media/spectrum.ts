/** Range of speech. The curve spreads it over the whole width, low tones on the left. */
const LOWEST_HZ = 70;
const HIGHEST_HZ = 9000;
const POINTS = 64;
/** Colours of the curve, from low to high tones. */
const COLORS = ['#EA397F', '#FF5E00', '#FED54C', '#40F77E', '#00D6D6', '#2A88F8', '#CD05FF'];

/** Curve in silence: a low, even swell, so that the picture never looks broken. */
const REST = Array.from({ length: POINTS }, (_, point) => 0.1 + 0.06 * Math.sin(point / 4));

function drawCurve(canvas: HTMLCanvasElement, levels: number[]): void {
  const { clientWidth: width, clientHeight: height } = canvas;
  const pen = canvas.getContext('2d');
  if (!pen || width === 0) return;
  const scale = window.devicePixelRatio;
  if (canvas.width !== Math.round(width * scale)) canvas.width = Math.round(width * scale);
  if (canvas.height !== Math.round(height * scale)) canvas.height = Math.round(height * scale);
  pen.setTransform(scale, 0, 0, scale, 0, 0);
  pen.clearRect(0, 0, width, height);

  const gradient = pen.createLinearGradient(0, 0, width, 0);
  for (const [index, color] of COLORS.entries()) gradient.addColorStop(index / (COLORS.length - 1), color);
  const x = (index: number) => (index / (levels.length - 1)) * width;
  const y = (index: number) => height - 2 - (levels[index] ?? 0) * (height * 0.85);
  pen.beginPath();
  pen.moveTo(0, y(0));
  for (let index = 1; index < levels.length; index++) {
    const middle = [(x(index - 1) + x(index)) / 2, (y(index - 1) + y(index)) / 2] as const;
    pen.quadraticCurveTo(x(index - 1), y(index - 1), ...middle);
  }
  pen.lineTo(width, y(levels.length - 1));
  pen.strokeStyle = gradient;
  pen.lineWidth = 2;
  pen.stroke();
  pen.lineTo(width, height);
  pen.lineTo(0, height);
  pen.globalAlpha = 0.35;
  pen.fillStyle = gradient;
  pen.fill();
  pen.globalAlpha = 1;
}

/** Levels from 0 to 1, each the strongest of its share of the tones. */
function readLevels(analyser: AnalyserNode): number[] {
  const tones = new Uint8Array(analyser.frequencyBinCount);
  analyser.getByteFrequencyData(tones);
  const toneWidth = analyser.context.sampleRate / analyser.fftSize;
  const tone = (point: number) =>
    Math.floor((LOWEST_HZ * (HIGHEST_HZ / LOWEST_HZ) ** (point / POINTS)) / toneWidth);
  return Array.from(
    { length: POINTS },
    (_, point) => Math.max(...tones.subarray(tone(point), tone(point + 1) + 1)) / 255,
  );
}

/**
 * Draws an element's sound while it plays. The sound goes through the analyser only once the platform lets it
 * through, so that nothing here can silence a recording. Returns the function that ends it.
 */
export function showSpectrum(canvas: HTMLCanvasElement, element: HTMLMediaElement): () => void {
  const ended = new AbortController();
  let analyser: AnalyserNode | undefined;
  let context: AudioContext | undefined;
  let frame = 0;

  const draw = () => {
    const levels = analyser ? readLevels(analyser) : Array(POINTS).fill(0);
    drawCurve(
      canvas,
      levels.map((level, point) => Math.max(level, REST[point] ?? 0)),
    );
    const isMoving = !element.paused || levels.some((level) => level > 0);
    if (analyser && isMoving) frame = requestAnimationFrame(draw);
  };
  const start = async () => {
    try {
      context ??= new AudioContext();
      await context.resume();
      if (!analyser && !ended.signal.aborted) {
        analyser = new AnalyserNode(context, { fftSize: 4096, smoothingTimeConstant: 0.8 });
        context.createMediaElementSource(element).connect(analyser).connect(context.destination);
      }
      cancelAnimationFrame(frame);
      draw();
    } catch (error) {
      console.error('The spectrum cannot be shown:', error);
    }
  };

  element.addEventListener('play', start, { signal: ended.signal });
  const sizes = new ResizeObserver(draw);
  sizes.observe(canvas);
  return () => {
    ended.abort();
    sizes.disconnect();
    cancelAnimationFrame(frame);
    void context?.close();
  };
}
