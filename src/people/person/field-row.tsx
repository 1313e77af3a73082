import { Box, Chip, Stack, Typography } from '@mui/material';
import { AppIcon } from '../../ui/app-icon.tsx';
import { formatDate, readStoredDay } from '../../ui/dates.ts';
import { IconButtonTooltip } from '../../ui/icon-button-tooltip.tsx';
import { PhoneNumber } from '../../ui/phone-number.tsx';
import { NULL_DISPLAY_VALUE } from '../../ui/text.ts';
import type { PersonField } from '../field-types.ts';
import { getFileName, parseMultiSelectValue, toInput } from '../field-values.ts';
import { useDeleteFile, useDownloadDocument } from './person-values.ts';

const slugifyLabel = (label: string) =>
  label
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

interface RowProps {
  teamId: string;
  personId: string;
  field: PersonField;
  onEdit: () => void;
}

/** A person's value of one field, with its actions. */
export function FieldRow({ teamId, personId, field, onEdit }: RowProps) {
  const { label, validation } = field;
  const isFile = validation.type === 'file' && getFileName(field.value) !== '';
  return (
    <Stack
      id={`person-field-${slugifyLabel(label)}`}
      direction={{ xs: 'column', sm: 'row' }}
      sx={{ alignItems: { sm: 'center' }, gap: { xs: 0, sm: 1 } }}
    >
      <Typography
        component="dt"
        sx={{ width: { sm: 250 }, flexShrink: 0, fontWeight: 600, overflowWrap: 'anywhere' }}
      >
        {label}
      </Typography>
      <Stack
        component="dd"
        direction="row"
        sx={{
          flexGrow: 1,
          minWidth: 0,
          minHeight: 44,
          alignItems: 'center',
          gap: 1,
          px: { xs: 0, sm: 1.5 },
          border: '1px solid transparent',
          borderRadius: 1,
          '& .actions': { opacity: 0 },
          '&:hover, &:focus-within': { borderColor: 'greyBase.80', '& .actions': { opacity: 1 } },
          '@media (hover: none)': { '& .actions': { opacity: 1 } },
        }}
      >
        <Box sx={{ flexGrow: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
          <FieldValue field={field} />
        </Box>
        <Stack className="actions" direction="row" sx={{ flexShrink: 0 }}>
          {isFile && <DocumentButtons teamId={teamId} personId={personId} field={field} />}
          <IconButtonTooltip title={`Edit ${label}`} size="small" onClick={onEdit}>
            <AppIcon icon="mdi:pencil-outline" />
          </IconButtonTooltip>
        </Stack>
      </Stack>
    </Stack>
  );
}

function FieldValue({ field }: { field: PersonField }) {
  const { value, validation } = field;
  switch (validation.type) {
    case 'boolean':
      return value === 'true' ? 'Yes' : 'No';
    case 'phoneNumber':
      return value ? <PhoneNumber value={value} /> : NULL_DISPLAY_VALUE;
    case 'date':
      return formatDate(readStoredDay(value)) || NULL_DISPLAY_VALUE;
    case 'multiSelectPicklist': {
      const chosen = parseMultiSelectValue(value);
      if (chosen.length === 0) return NULL_DISPLAY_VALUE;
      return (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5 }}>
          {chosen.map((one) => (
            <Chip key={one} size="small" label={one} />
          ))}
        </Box>
      );
    }
    case 'file': {
      const name = getFileName(value);
      if (name === '') return NULL_DISPLAY_VALUE;
      return (
        <Stack direction="row" sx={{ alignItems: 'center', gap: 0.5 }}>
          <AppIcon icon="mdi:paperclip" fontSize="small" />
          {name}
        </Stack>
      );
    }
    default:
      return toInput(field) || NULL_DISPLAY_VALUE;
  }
}

function DocumentButtons({ teamId, personId, field }: Omit<RowProps, 'onEdit'>) {
  const deletion = useDeleteFile();
  const download = useDownloadDocument();
  const ids = { teamId, personId, fieldKey: field.key };
  return (
    <>
      {/* A required field's document can be replaced, but not deleted. */}
      {field.validation.nullable && (
        <IconButtonTooltip
          title="Delete file"
          size="small"
          color="error"
          disabled={deletion.isPending}
          onClick={() => deletion.mutate(ids)}
        >
          <AppIcon icon="mdi:delete-outline" />
        </IconButtonTooltip>
      )}
      <IconButtonTooltip
        title="Download file"
        size="small"
        disabled={download.isPending}
        onClick={() => download.mutate(ids)}
      >
        <AppIcon icon="mdi:download-outline" />
      </IconButtonTooltip>
    </>
  );
}
