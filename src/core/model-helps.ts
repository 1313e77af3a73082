/** What to do where only a language model can write a text. */
export const MODEL_HELPS =
  'A language model can: whoever runs Noterra finds under “Models” in its README how to set one up.';
