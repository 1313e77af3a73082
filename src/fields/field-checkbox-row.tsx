import { Box, Checkbox, FormControlLabel, IconButton, Stack, Typography } from '@mui/material';
import { AppIcon } from '../ui/app-icon.tsx';
import { NULL_DISPLAY_VALUE } from '../ui/text.ts';
import type { FieldSuggestion } from './fields.ts';
import { formatValue } from './format-value.ts';

const LONG_VALUE = 50;

interface Props {
  field: FieldSuggestion;
  isTicked: boolean;
  readOnly: boolean;
  onToggle: () => void;
  onEdit: () => void;
}

/** Field with the value that the record holds, and the one that takes its place. */
export function FieldCheckboxRow({ field, isTicked, readOnly, onToggle, onEdit }: Props) {
  return (
    <Box
      role="group"
      aria-label={field.schema.description}
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: 1,
        px: 1,
        py: 0.5,
        borderRadius: 1,
        bgcolor: isTicked ? 'elevation.2' : undefined,
        '& .edit': { opacity: 0 },
        '&:hover .edit, & .edit:focus-visible': { opacity: 1 },
        '@media (hover: none)': { '& .edit': { opacity: 1 } },
      }}
    >
      <FormControlLabel
        control={<Checkbox size="small" checked={isTicked} onChange={onToggle} />}
        disabled={readOnly}
        label={field.schema.description}
        sx={{ flex: '1 1 auto', mr: 0, '& .MuiFormControlLabel-label': { maxWidth: 200, fontWeight: 600 } }}
      />
      <FieldCheckboxRowValue field={field} isTicked={isTicked} />
      <IconButton
        className="edit"
        aria-label={`Edit ${field.schema.description}`}
        disabled={readOnly}
        onClick={onEdit}
      >
        <AppIcon icon="mdi:pencil-outline" />
      </IconButton>
    </Box>
  );
}

function FieldCheckboxRowValue({ field, isTicked }: Pick<Props, 'field' | 'isTicked'>) {
  const present = formatValue(field, field.value, '');
  const proposed = formatValue(field, field.suggested, NULL_DISPLAY_VALUE);
  const isLong = Math.max(present.length, proposed.length) > LONG_VALUE;
  return (
    <Stack
      direction={isLong ? 'column' : 'row'}
      sx={{
        flexWrap: isLong ? 'nowrap' : 'wrap',
        justifyContent: 'flex-end',
        columnGap: 1,
        textAlign: 'right',
        whiteSpace: 'pre-line',
        overflowWrap: 'anywhere',
      }}
    >
      {present && (
        <Typography component="del" variant="body2" sx={{ color: 'error.main' }}>
          {present}
        </Typography>
      )}
      <Typography
        component="ins"
        variant="body2"
        sx={{ color: isTicked ? 'success.dark' : 'text.secondary', textDecoration: 'none' }}
      >
        {proposed}
      </Typography>
    </Stack>
  );
}
