import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import type { Turn } from '../reading/remarks.ts';

/** Words with which people begin to speak, and which say nothing. */
const FILLERS =
  /^(?:(?:(?:and|but|er+|so|uh|um|well|yeah),?|(?:actually|certainly|honestly|i mean|mm|no|oh|okay|right|sure|to be honest|yes|you know)[,.]) +)+(?=\S+ \S)/i;

/** Sentence without the words with which people begin to speak, and without the comma where somebody paused behind it. */
export const withoutFillers = (text: string): string =>
  capitalizeFirstLetter(text.replace(FILLERS, '').replace(/,$/, '.'));

/** Turns as they are quoted, with the names of those who tell something where several people do. */
export const quote = (turns: Turn[], isNamed: boolean): string =>
  turns
    .map(({ speaker, text, isQuestion }, place) => {
      const words = `“${place === 0 && !isQuestion ? withoutFillers(text) : text}”`;
      return isNamed && speaker && !isQuestion ? `${speaker}: ${words}` : words;
    })
    .join(' ');
