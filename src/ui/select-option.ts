/** One entry of an option list: the text shown and the value stored. */
export interface SelectOption<Value = string> {
  label: string;
  value: Value;
}
