import type { InferenceSession } from 'onnxruntime-node';

/** How the models run. A second thread burns a processor and makes them no faster. */
export const SESSION_OPTIONS: InferenceSession.SessionOptions = {
  intraOpNumThreads: 1,
  interOpNumThreads: 1,
};
