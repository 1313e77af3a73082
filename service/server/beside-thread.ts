import { parentPort } from 'node:worker_threads';

// Runs what `beside.ts` hands over, one function after the other.
parentPort?.on('message', async ({ file, name, given }) => {
  try {
    const { [name]: work } = await import(file);
    parentPort?.postMessage({ result: await work(...given) });
  } catch (error) {
    parentPort?.postMessage({ error });
  }
});
