import { Chip, Stack } from '@mui/material';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import { OverflowSpan } from '../ui/overflow-span.tsx';

interface Props {
  /** Name of the filter, for people who can't see the icon. */
  label: string;
  selectedItems: string | string[] | undefined;
  mainChipIcon: IconName;
  /** Absent for a filter that can't be cleared. */
  handleClear?: () => void;
}

/** Chip that shows what one filter is set to, and clears it. */
export function CustomChip({ label, selectedItems = [], mainChipIcon, handleClear }: Props) {
  const [first, ...others] = [selectedItems].flat().filter((item) => item.trim() !== '');
  if (first === undefined) return null;
  return (
    <Chip
      variant="outlined"
      aria-label={`${label}: ${first}${others.length > 0 ? ` and ${others.length} more` : ''}`}
      icon={<AppIcon icon={mainChipIcon} fontSize="small" />}
      label={
        <Stack direction="row" component="span" sx={{ alignItems: 'center', gap: 1 }}>
          <OverflowSpan>{first}</OverflowSpan>
          {others.length > 0 && (
            <Chip component="span" size="small" variant="outlined" label={`+${others.length}`} />
          )}
        </Stack>
      }
      onDelete={handleClear}
    />
  );
}
