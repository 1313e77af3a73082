/** Numbers of the regions under which members reach Noterra from any phone, with an extension of their own. */
export const DIAL_IN_NUMBERS = { NA: '+12025550110', EU: '+442079460110', OC: '+61255501110' };
