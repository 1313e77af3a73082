/** Head of Chromium's recordings, before and after the number that each run gets. */
const [HEAD_START, HEAD_END] = [
  '1a45dfa39f4286810142f7810142f2810442f381084282847765626d42878104428581021853806701ffffffffffffff1549a966992ad7b183' +
    '0f42404d80864368726f6d655741864368726f6d651654ae6bbfaebdd7810173c587',
  '8381028686415f4f50555363a2934f707573486561640102000080bb0000000000e18db584473b80009f810262648120',
];

/** Seconds of a packet. */
const PACKET_SECONDS = 0.06;

/** Packets in a cluster, of which the recorder makes one a second. */
const PACKETS_IN_CLUSTER = 17;

/**
 * File as Chromium's recorder writes it: it tells no length, and each packet lasts until the next one. Packets hold their run
 * and their number. `isMissing` leaves some out, as while the browser stood still.
 */
export function recordInBrowser(run: number, packets: number, isMissing = (_: number) => false): Buffer {
  const parts = [Buffer.from(HEAD_START + Buffer.alloc(7, run).toString('hex') + HEAD_END, 'hex')];
  let start = 0;
  for (let number = 0; number < packets; number++) {
    const time = Math.round(number * PACKET_SECONDS * 1000);
    if (number % PACKETS_IN_CLUSTER === 0) {
      const cluster = Buffer.from('1f43b67501ffffffffffffffe78400000000', 'hex');
      cluster.writeUInt32BE(time, 14);
      parts.push(cluster);
      start = time;
    }
    if (isMissing(number)) continue;
    // A key packet of the first track, with 60 ms of speech in Opus.
    const block = Buffer.from('a387810000805c0000', 'hex');
    block.writeUInt16BE(time - start, 3);
    block.writeUInt8(run, 7);
    block.writeUInt8(number % 256, 8);
    parts.push(block);
  }
  return Buffer.concat(parts);
}
