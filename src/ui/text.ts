export const capitalizeFirstLetter = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Whether rich text shows anything; an emptied editor leaves a paragraph without content. */
export const hasText = (html = '') => html.replace(/<(?!img)[^<>]*>|&nbsp;|\s/g, '') !== '';

/** Whether a text shows anything: blanks and invisible characters don't. */
export const hasVisibleText = (text: string) => /[^\p{C}\p{Z}]/u.test(text);

/** Stands for an empty value. */
export const NULL_DISPLAY_VALUE = '—';
