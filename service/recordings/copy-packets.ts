import type { EncodedPacket } from 'mediabunny';
import { letOthersWork } from '../server/let-others-work.ts';

/** Packets of a track on their way into another file. */
export interface PacketCopy {
  packets: AsyncIterator<EncodedPacket, void>;
  add(packet: EncodedPacket): Promise<void>;
}

/** Copy whose first packet was read. */
type StartedCopy = PacketCopy & { next: EncodedPacket };

/** Number of packets after which requests are answered; two hours have 120,000. */
const PACKETS_AT_ONCE = 500;

/** Reads the first packet of each copy, and leaves out the empty ones. */
export async function startCopies<Copy extends PacketCopy>(copies: Copy[]): Promise<(Copy & StartedCopy)[]> {
  const started: (Copy & StartedCopy)[] = [];
  for (const copy of copies) {
    const { value } = await copy.packets.next();
    if (value) started.push({ ...copy, next: value });
  }
  return started;
}

/** Copies the packets of all tracks by their times, `shift` seconds later, so that no track waits in memory. */
export async function copyPackets(copies: StartedCopy[], shift: number): Promise<void> {
  const waiting = [...copies];
  for (let count = 1; waiting.length > 0; count++) {
    waiting.sort((a, b) => a.next.timestamp - b.next.timestamp);
    const copy = waiting[0]!;
    await copy.add(copy.next.clone({ timestamp: copy.next.timestamp + shift }));
    const { value } = await copy.packets.next();
    if (value) copy.next = value;
    else waiting.shift();
    if (count % PACKETS_AT_ONCE === 0) await letOthersWork();
  }
}
