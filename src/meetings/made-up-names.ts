/** Invisible beginning of stored names that nobody typed. */
export const MADE_UP = '\u200b';

/** Beginning of the made-up name of a phone call, before the other side's number. */
export const CALL_NAME = `${MADE_UP}Noterra Call: `;

/** Name as people read and type it. */
export const withoutMark = (name: string): string => name.replace(/^\u200b/, '');
