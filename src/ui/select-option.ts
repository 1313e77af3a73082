/** One entry of an option list: the text shown and the value stored. */
export interface SelectOption<Value = string> {
  label: string;
  value: Value;
}

/**
 * A filter in which everything is chosen filters nothing, also not what comes later. The only option filters all the
 * same: it is what remains when the others can't be read.
 */
export const withoutFullChoice = (chosen: string[], all: readonly string[]): string[] =>
  all.length !== 1 && all.every((value) => chosen.includes(value)) ? [] : chosen;
