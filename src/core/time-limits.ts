/** Times by which the service goes, and which the interface names. */

/** Days for which a deleted meeting can be restored. */
export const DAYS_TO_RESTORE = 30;
/** Minutes before and after now in which a planned meeting is offered to whoever begins one. */
export const SUGGESTED_MINUTES = 30;
