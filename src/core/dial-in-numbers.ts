/** From any phone, members reach Noterra under the number of their region and their own extension. */
export const DIAL_IN_NUMBERS = { NA: '+12025550110', EU: '+442079460110', OC: '+61255501110' };
