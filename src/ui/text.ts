export const capitalizeFirstLetter = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Whether HTML shows anything: an emptied editor leaves an empty paragraph. */
export const hasText = (html = '') => html.replace(/<(?!img)[^<>]*>|&nbsp;|\s/g, '') !== '';

/** Whether a text has more than blanks and invisible characters. */
export const hasVisibleText = (text: string) =>
  /[^\p{C}\p{Z}\p{Default_Ignorable_Code_Point}\u2800]/u.test(text);

/**
 * Text as one line, in the order in which it was typed: without breaks, control characters, and the signs that turn the
 * direction of others, by which a name could end in other letters than it seems to. Halves of signs, which are left where a text was cut, go too.
 */
export const toOneLine = (text: string) =>
  text
    .replace(/[\u202a-\u202e\u2066-\u2069]|\p{Cs}/gu, '')
    .replace(/[\p{Cc}\p{Zl}\p{Zp}]+/gu, ' ')
    .trim();

/** Letters that no accent can be taken off, and what people type for them. */
const TYPED_AS: Record<string, string> = { ł: 'l', ø: 'o', đ: 'd', ı: 'i', ß: 'ss', æ: 'ae', œ: 'oe' };

/** Form of a text for searching: small letters without accents and apostrophes. */
export const toPlainLetters = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\p{M}'’‘`´]/gu, '')
    .toLowerCase()
    .replace(/[łøđıßæœ]/g, (letter) => TYPED_AS[letter]!);

/** Whether a text contains what somebody searches for. Case, accents and apostrophes don't count. */
export const containsText = (text: string, wanted: string) =>
  toPlainLetters(text).includes(toPlainLetters(wanted));

/** Digits of a typed phone number, however it is written, without a trunk or exit prefix; undefined for other texts. */
export const typedNumber = (text: string): string | undefined =>
  /^[\d\s()+./-]*$/.test(text) ? text.replace('(0)', '').replace(/\D/g, '').replace(/^0+/, '') : undefined;

/** Whether a phone number contains the one that somebody searches for. */
export function containsNumber(phoneNumber: string, wanted: string): boolean {
  const digits = typedNumber(wanted);
  return digits !== undefined && phoneNumber.includes(digits);
}

/** Text for an empty value. */
export const NULL_DISPLAY_VALUE = '—';
