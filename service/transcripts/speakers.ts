/** Name that stands for somebody whom nobody knows. */
export const numberedSpeaker = (number: number) => `Speaker ${number}`;

/** Whether a speaker is known by name. Transcripts that don't tell voices apart name nobody. */
export const isNamed = (speaker: string): boolean => speaker !== '' && !/^Speaker \d+$/.test(speaker);
