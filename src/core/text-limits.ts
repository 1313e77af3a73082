/** Most characters of the texts that people enter, for the forms and for the service, which checks them again. */

/** Names of members, as they appear to others. */
export const LONGEST_MEMBER_NAME = 100;
export const LONGEST_ROLE_NAME = 130;
export const LONGEST_WEBHOOK_NAME = 255;
export const LONGEST_MEETING_NAME = 130;
export const LONGEST_SNIPPET_NAME = 50;
export const LONGEST_SNIPPET_DESCRIPTION = 250;
/** Titles of submittals, and names that their items have there. */
export const LONGEST_PAGE_TITLE = 255;
/** Prompt by which the service rewrites notes. */
export const LONGEST_REWRITE_PROMPT = 255;
export const LONGEST_FEEDBACK = 500;
/** Word or phrase that transcripts should get right. */
export const LONGEST_PHRASE = 255;
