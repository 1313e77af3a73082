/** Invisible beginning of stored names that nobody typed. */
export const MADE_UP = '\u200b';

/** Name as people read and type it. */
export const withoutMark = (name: string): string => name.replace(/^\u200b/, '');
