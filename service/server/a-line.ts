import { string } from 'yup';
import { toOneLine } from '../../src/ui/text.ts';

/** Most characters of a name, an address or the like that has no limit of its own. */
const LONGEST_LINE = 255;

/** Schema of a text that lists, subjects of mails and names of files show in one line. */
export const aLine = (longest = LONGEST_LINE) =>
  string()
    .transform((text) => (typeof text === 'string' ? toOneLine(text) : text))
    .max(longest);
