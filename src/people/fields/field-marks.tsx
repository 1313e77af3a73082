import { Tooltip } from '@mui/material';
import { AppIcon, type IconName } from '../../ui/app-icon.tsx';
import type { PersonField } from '../field-types.ts';

const MARKS = {
  lock: {
    icon: 'mdi:lock-outline',
    text: 'This field is locked. It will be shown on the person record but not editable by AI.',
  },
  hidden: {
    icon: 'mdi:eye-off-outline',
    text: 'This field is hidden from the person record but will still receive AI updates',
  },
  disabled: {
    icon: 'mdi:cancel',
    text: "This field is disabled. It won't appear on person records and won't receive AI updates.",
  },
  nullable: {
    icon: 'mdi:text-box-edit-outline',
    text: 'This field requires a value. It cannot be left empty',
  },
} satisfies Record<string, { icon: IconName; text: string }>;

export const getMarkIcon = (mark: keyof typeof MARKS) => MARKS[mark].icon;

/** Icons for a field's special properties. */
export function FieldMarks({ field: { lock, hidden, disabled, validation } }: { field: PersonField }) {
  const shown = { lock, hidden, disabled, nullable: !validation.nullable };
  return Object.entries(MARKS).map(
    ([mark, { icon, text }]) =>
      shown[mark as keyof typeof MARKS] && (
        <Tooltip key={mark} title={text}>
          <AppIcon icon={icon} aria-label={text} sx={{ color: 'text.disabled' }} />
        </Tooltip>
      ),
  );
}
