/** What to do where only a language model can write a text. */
export const MODEL_HELPS = 'A language model can: “Models” in Noterra’s README tells how to set its address.';
