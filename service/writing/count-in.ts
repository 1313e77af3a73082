const NUMBERS = ['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten'];

/** Number of things that a prompt asks for, as in "three bullet points". */
export function countIn(prompt: string, things: string): number | undefined {
  const pattern = new RegExp(`\\b(\\d{1,2}|${NUMBERS.join('|')})[ -](?:\\w+ )?(?:${things})\\b`, 'i');
  const word = pattern.exec(prompt)?.[1]?.toLowerCase() ?? '';
  return Number(word) || NUMBERS.indexOf(word) + 1 || undefined;
}
