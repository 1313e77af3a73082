import { IconButton, Popover, TextField } from '@mui/material';
import { useState } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { formatDate } from '../dates.ts';
import { lazyPart } from '../lazy-part.tsx';
import { useBoundField } from './bound-field.ts';

const DayPickerCalendar = lazyPart(
  async () => (await import('../day-picker-calendar.tsx')).DayPickerCalendar,
  'The calendar',
);

interface Props {
  name: string;
  label: string;
  placeholder?: string;
}

/** Form field for a day, picked in a calendar. Its value is the start of the day as an ISO 8601 string. */
export function DatePickerField({ name, label, placeholder }: Props) {
  const { field, isInvalid, message } = useBoundField(name);
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const text = formatDate(field.value || undefined);
  return (
    <>
      <TextField
        fullWidth
        label={label}
        value={text}
        placeholder={placeholder}
        inputRef={field.ref}
        onBlur={field.onBlur}
        onClick={(event) => setAnchor(event.currentTarget)}
        error={isInvalid}
        helperText={message}
        slotProps={{
          input: {
            readOnly: true,
            endAdornment: (
              <IconButton aria-label="Choose a date" aria-haspopup="dialog" sx={{ my: -1 }}>
                <AppIcon icon="mdi:calendar-month-outline" />
              </IconButton>
            ),
          },
        }}
      />
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ paper: { role: 'dialog', 'aria-label': label, sx: { p: 2 } } }}
      >
        {/* The calendar's size, reserved while it loads: the popover is placed only once, when it opens. */}
        <div style={{ minHeight: 296, minWidth: 252 }}>
          <DayPickerCalendar
            day={text ? new Date(field.value) : undefined}
            onChange={(day) => {
              field.onChange(day.toISOString());
              setAnchor(null);
            }}
          />
        </div>
      </Popover>
    </>
  );
}
