/** Option of a list: the shown text and its value. */
export interface SelectOption<Value = string> {
  label: string;
  value: Value;
}

/**
 * Choosing every option means "no filter", so that later options are included. A single option still filters: it may
 * be the only one because the others couldn't be read.
 */
export const withoutFullChoice = (chosen: string[], all: readonly string[]): string[] =>
  all.length !== 1 && all.every((value) => chosen.includes(value)) ? [] : chosen;
