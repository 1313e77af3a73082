import { Button, Paper, Slide, Stack, Typography } from '@mui/material';
import { AppIcon } from '../../ui/app-icon.tsx';
import { CloseButton } from '../../ui/close-button.tsx';
import { getMarkIcon } from './field-marks.tsx';
import type { FieldFlag } from './person-fields.ts';

const TOGGLES: { flag: FieldFlag; label: string }[] = [
  { flag: 'lock', label: 'Lock' },
  { flag: 'hidden', label: 'Hide' },
  { flag: 'disabled', label: 'Disable' },
];

interface Props {
  selectedCount: number;
  /** Flags to be switched. */
  flags: FieldFlag[];
  onChange: (flags: FieldFlag[]) => void;
  onCancel: () => void;
}

/** Actions for the selected fields, in a bar that floats over the page. */
export function BulkActionsBar({ selectedCount, flags, onChange, onCancel }: Props) {
  const toggle = (flag: FieldFlag) =>
    onChange(flags.includes(flag) ? flags.filter((one) => one !== flag) : [...flags, flag]);
  return (
    <Slide direction="up" in={selectedCount > 0} mountOnEnter unmountOnExit>
      <Stack
        role="toolbar"
        aria-label="Selected fields"
        sx={{
          position: 'fixed',
          inset: 'auto 0 24px',
          zIndex: 'appBar',
          alignItems: 'center',
          pointerEvents: 'none',
        }}
      >
        <Paper
          elevation={8}
          sx={{
            display: 'flex',
            flexWrap: 'wrap',
            justifyContent: 'center',
            alignItems: 'center',
            gap: 1,
            px: 2,
            py: 1.5,
            pointerEvents: 'auto',
          }}
        >
          <Typography sx={{ width: { xs: '100%', sm: 'auto' }, mr: { sm: 1 }, textAlign: 'center' }}>
            {selectedCount} selected
          </Typography>
          {TOGGLES.map(({ flag, label }) => (
            <Button
              key={flag}
              size="small"
              variant={flags.includes(flag) ? 'contained' : 'outlined'}
              aria-label={label}
              aria-pressed={flags.includes(flag)}
              onClick={() => toggle(flag)}
            >
              <AppIcon icon={getMarkIcon(flag)} />
              <Typography
                component="span"
                variant="inherit"
                sx={{ display: { xs: 'none', md: 'inline' }, ml: 1 }}
              >
                {label}
              </Typography>
            </Button>
          ))}
          <CloseButton onClick={onCancel} />
        </Paper>
      </Stack>
    </Slide>
  );
}
