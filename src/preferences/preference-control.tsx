import { Box } from '@mui/material';
import { useState } from 'react';
import { SearchableMenu } from '../ui/menus/searchable-menu.tsx';
import { SearchableMultiSelect } from '../ui/menus/searchable-multi-select.tsx';
import { SelectMenu } from '../ui/menus/select-menu.tsx';
import { SavingSwitch } from '../ui/saving-switch.tsx';
import type { ValueChange } from './member-preferences.ts';
import { findOption, optionValue, type Preference, type PreferenceOption } from './preference-table.ts';

export const PICKER_WIDTH = 240;

interface Props {
  preference: Preference<unknown>;
  /** The stored value. */
  value: unknown;
  /** Stores a change. Settles once the preference has been read again. */
  onChange: (change: ValueChange) => Promise<void>;
  disabled: boolean;
  /** Whether the choice can be removed, so that the default applies again. */
  canClear?: boolean;
}

/** The switch or menu that sets a preference. */
export function PreferenceControl({ preference, value, onChange, disabled, canClear = false }: Props) {
  const { title: label, control, options = [] } = preference;
  const [sent, setSent] = useState<{ value: unknown }>();
  const send = async (next: unknown) => {
    const own = { value: next };
    setSent(own);
    await onChange(own);
    // Another press may have followed.
    setSent((latest) => (latest === own ? undefined : latest));
  };

  if (control === 'switch') {
    return (
      <SavingSwitch
        label={label}
        checked={value === true}
        saving={sent && sent.value === true}
        disabled={disabled}
        onChange={send}
      />
    );
  }
  if (control === 'several') return <ListControl {...{ preference, value, onChange, disabled }} />;

  const menu = { label, options, value: findOption(preference, value), saving: sent !== undefined, disabled };
  return (
    <Box sx={{ width: PICKER_WIDTH }}>
      {control === 'select' ? (
        <SelectMenu {...menu} onChange={({ id }) => send(optionValue(preference, id))} />
      ) : (
        <SearchableMenu
          {...menu}
          isRequired={!canClear}
          onChange={(option) => send(option && optionValue(preference, option.id))}
        />
      )}
    </Box>
  );
}

/**
 * Applies a selection to a list that may have changed since it was shown. Options that are no longer offered
 * are removed.
 */
const listChange = (options: PreferenceOption[], shown: string[], wanted: string[]) => (newest: unknown) => {
  const offered = ((newest ?? []) as string[]).filter((id) => options.some((option) => option.id === id));
  const kept = offered.filter((id) => wanted.includes(id) || !shown.includes(id));
  return [...kept, ...wanted.filter((id) => !shown.includes(id) && !kept.includes(id))];
};

/** Menu for several options. Ticks show at once, since the next one may follow before the first is stored. */
function ListControl({ preference, value, onChange, disabled }: Props) {
  const { options = [] } = preference;
  const [wanted, setWanted] = useState<string[]>();
  const shown = (wanted ?? (value as string[]))
    .map((id) => findOption(preference, id))
    .filter((option) => option !== undefined);

  const choose = async (ids: string[]) => {
    setWanted(ids);
    await onChange({
      change: listChange(
        options,
        shown.map(({ id }) => id),
        ids,
      ),
    });
    // Keeps the selection if another tick has followed.
    setWanted((latest) => (latest === ids ? undefined : latest));
  };
  return (
    <Box sx={{ width: PICKER_WIDTH }}>
      <SearchableMultiSelect
        label="Language"
        value={shown}
        options={options}
        onChange={(selected) => choose(selected.map(({ id }) => id))}
        disabled={disabled}
      />
    </Box>
  );
}
