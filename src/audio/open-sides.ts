const streamsOfSides = new WeakSet<MediaStream>();

/** Whether a stream has two sides, so that the files of its recorder are to be marked. */
export const hasSides = (stream: MediaStream): boolean => streamsOfSides.has(stream);

/** Opens a stream to be recorded, and an input for each of its sides. Where the browser records no WebM, they are mixed. */
export function openSides(
  context: AudioContext,
): Record<'member' | 'others', GainNode> & { stream: MediaStream } {
  const output = context.createMediaStreamDestination();
  const [member, others] = [context.createGain(), context.createGain()];
  if (MediaRecorder.isTypeSupported('audio/webm')) {
    const merger = context.createChannelMerger(2);
    member.connect(merger, 0, 0);
    others.connect(merger, 0, 1);
    merger.connect(output);
    streamsOfSides.add(output.stream);
  } else for (const side of [member, others]) side.connect(output);
  return { member, others, stream: output.stream };
}
