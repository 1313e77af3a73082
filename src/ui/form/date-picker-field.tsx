import { IconButton, Popover, TextField } from '@mui/material';
import { useState } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { formatDate, readStoredDay, toStoredDay } from '../dates.ts';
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

/** Form field for a day, picked in a calendar. Its value is the day's stored form. */
export function DatePickerField({ name, label, placeholder }: Props) {
  const { field, isInvalid, message } = useBoundField(name);
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const day = readStoredDay(field.value);
  return (
    <>
      <TextField
        fullWidth
        label={label}
        value={formatDate(day)}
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
            day={day}
            onChange={(chosen) => {
              field.onChange(toStoredDay(chosen));
              setAnchor(null);
            }}
          />
        </div>
      </Popover>
    </>
  );
}
