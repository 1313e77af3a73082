import { parentPort } from 'node:worker_threads';
import { endCall, outcomeOf } from './at-home.ts';
import { handedOver } from './handed-over.ts';

// Runs what `beside.ts` hands over, one function after the other.
parentPort?.on('message', async (message) => {
  if ('call' in message) return endCall(message.call, message.outcome);
  const { file, name, given } = message;
  const outcome = await outcomeOf(async () => (await import(file))[name](...given));
  parentPort?.postMessage({ outcome }, handedOver(outcome));
});
