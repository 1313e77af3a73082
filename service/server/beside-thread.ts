import { parentPort } from 'node:worker_threads';
import { filesWithin } from './files-within.ts';

// Runs what `beside.ts` hands over, one function after the other.
parentPort?.on('message', async ({ file, name, given }) => {
  try {
    const { [name]: work } = await import(file);
    const result = await work(...given);
    parentPort?.postMessage({ result }, filesWithin(result));
  } catch (error) {
    parentPort?.postMessage({ error });
  }
});
