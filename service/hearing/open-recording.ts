/*
 * Reads a recording into memory once and lets `cutRecording` take its parts from there, whatever
 * name it asks for.
 */
import { readFileSync } from 'node:fs';
import { BufferTarget } from 'mediabunny';
import { cutRecording, DECODED } from '../recordings/cut-recording.ts';
import { openFile } from '../recordings/join-files.ts';

/** A recording from the disk as ears take it, for whoever measures them. */
export async function openRecording(name: string) {
  const file = readFileSync(name);
  const files = {
    size: async () => file.length,
    readPart: async (_: string, start: number, end: number) => file.subarray(start, end),
  };
  const cut = async (from: number, to: number) => {
    const target = new BufferTarget();
    const piece = await cutRecording(files, name, { from, to }, () => target, DECODED);
    // The target has its buffer only when the cut is done. Where `cutRecording` gives nothing,
    // this gives the same.
    return piece && { ...piece, bytes: new Uint8Array(target.buffer!) };
  };
  return { duration: await openFile(file).computeDuration(), cut };
}
