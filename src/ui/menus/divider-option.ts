import type { SelectOption } from '../select-option.ts';

/** Pseudo-option that menus draw as a line; it can't be selected. */
export const DIVIDER_OPTION: SelectOption = { label: '', value: '__divider__' };

export const isDivider = ({ value }: SelectOption) => value === DIVIDER_OPTION.value;
