import type { SelectOption } from '../select-option.ts';

/** Drawn as a line between a menu's options; never selected. */
export const DIVIDER_OPTION: SelectOption = { label: '', value: '__divider__' };

export const isDivider = ({ value }: SelectOption) => value === DIVIDER_OPTION.value;
