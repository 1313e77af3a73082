import { availableParallelism } from 'node:os';
import type { InferenceSession } from 'onnxruntime-node';

/** Most processors that a model works on. More make it hardly faster, and whoever uses the computer needs them too. */
const MOST_THREADS = 2;

/** How the models run: on what processors the service and a browser leave them. */
export const SESSION_OPTIONS: InferenceSession.SessionOptions = {
  intraOpNumThreads: Math.min(MOST_THREADS, availableParallelism()),
  interOpNumThreads: 1,
};
