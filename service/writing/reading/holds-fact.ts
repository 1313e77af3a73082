import { findNumbers } from '../amounts/numbers.ts';
import { findTimes } from '../amounts/times.ts';

/** Name within a sentence, or one such as "SAP" anywhere. */
const NAME = /(?<=[\p{Ll}\p{N}][,;]? )(?!I\b)\p{Lu}|\p{Lu}{2}/u;

/** Whether words have what nobody can guess: an amount, a time, any other number, or a name. */
export const holdsFact = (text: string): boolean =>
  NAME.test(text) || findNumbers(text).some(({ value }) => value !== 1) || findTimes(text).length > 0;
