import { Box, Skeleton } from '@mui/material';
import { Fragment, type ReactNode } from 'react';
import { ReadOnlyTooltip } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { SettingsRow } from '../ui/settings-row.tsx';
import type { ValueChange } from './member-preferences.ts';
import { PICKER_WIDTH, PreferenceControl } from './preference-control.tsx';
import { definitionOf, findOption, type PreferenceName } from './preference-table.ts';

interface Props {
  name: PreferenceName;
  /** The stored value. */
  value: unknown;
  onChange: (change: ValueChange) => Promise<void>;
  disabled?: boolean;
  /** Reason why the preference can't be changed. */
  refusal?: string;
  /** Text below the description. */
  note?: ReactNode;
  canClear?: boolean;
  /** Whether the value is still loading. */
  isLoading?: boolean;
  /** Replaces the control when the value couldn't be loaded. */
  failure?: ReactNode;
  /** Content after the control. */
  aside?: ReactNode;
}

/** A preference with its texts and its control, for one member or the whole team. */
export function PreferenceRow({
  name,
  value,
  onChange,
  disabled = false,
  refusal,
  note,
  canClear,
  isLoading = false,
  failure,
  aside,
}: Props) {
  const preference = definitionOf(name);
  const { icon, title, description, hint, control } = preference;
  const known = value ?? preference.absent;
  return (
    <SettingsRow
      icon={icon}
      title={title}
      isControlSmall={control === 'switch' && !failure}
      help={hint ? { message: hint } : undefined}
      description={
        <>
          {description}
          {control === 'several' && <Names ids={known as string[]} name={name} />}
          {note}
        </>
      }
      control={
        <>
          {isLoading && <Skeleton width={control === 'switch' ? 58 : PICKER_WIDTH} height={38} />}
          {failure}
          {!isLoading && !failure && (
            <ReadOnlyTooltip readOnly={refusal !== undefined} reason={refusal}>
              <PreferenceControl
                preference={preference}
                value={known}
                onChange={onChange}
                disabled={disabled || refusal !== undefined}
                canClear={canClear}
              />
            </ReadOnlyTooltip>
          )}
          {aside}
        </>
      }
    />
  );
}

/** Names of the chosen options, in their order. */
function Names({ ids, name }: { ids: string[]; name: PreferenceName }) {
  const names = ids
    .map((id) => findOption(definitionOf(name), id)?.name)
    .filter((text) => text !== undefined);
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', color: 'text.primary' }}>
      {names.map((text, index) => (
        <Fragment key={text}>
          {index > 0 && <AppIcon icon="mdi:dot" />}
          {text}
        </Fragment>
      ))}
    </Box>
  );
}
