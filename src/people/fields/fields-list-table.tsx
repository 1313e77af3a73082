import {
  Box,
  Checkbox,
  Chip,
  Skeleton,
  Stack,
  Table,
  TableBody,
  TableCell,
  TableHead,
  TableRow,
} from '@mui/material';
import { AppIcon } from '../../ui/app-icon.tsx';
import { IconButtonTooltip } from '../../ui/icon-button-tooltip.tsx';
import { getTypeChipLabel, type PersonField } from '../field-types.ts';
import { FieldMarks } from './field-marks.tsx';

const PLACEHOLDERS = 10;
const FROM_SM = { display: { xs: 'none', sm: 'table-cell' } };

interface Props {
  /** The team's fields; undefined while loading. */
  fields: PersonField[] | undefined;
  onEdit: (field: PersonField) => void;
  /** Keys of the selected fields and their setter; absent while fields can't be selected. */
  selection?: [keys: string[], select: (keys: string[]) => void];
}

export function FieldsListTable({ fields, onEdit, selection }: Props) {
  const [selected, select] = selection ?? [[], () => {}];
  const toggle = (key: string) =>
    select(selected.includes(key) ? selected.filter((one) => one !== key) : [...selected, key]);
  const areAllSelected = selected.length > 0 && selected.length === fields?.length;
  return (
    <Table
      aria-label="Person fields"
      aria-busy={!fields}
      sx={{
        tableLayout: 'fixed',
        '& td, & th': { px: { xs: 1, sm: 2 }, py: 1, borderBottom: 1, borderColor: 'divider' },
      }}
    >
      <TableHead>
        <TableRow>
          <TableCell sx={{ color: 'text.secondary', fontWeight: 600 }}>
            {selection && (
              <Checkbox
                size="small"
                checked={areAllSelected}
                slotProps={{ input: { 'aria-label': 'Select all fields' } }}
                onChange={() => select(areAllSelected ? [] : (fields ?? []).map(({ key }) => key))}
                sx={{ mr: 1 }}
              />
            )}
            Field Name
          </TableCell>
          <TableCell sx={{ width: 320, ...FROM_SM }} />
          <TableCell sx={{ width: 64 }} />
        </TableRow>
      </TableHead>
      <TableBody>
        {fields?.map((field) => (
          <TableRow key={field.key} selected={selected.includes(field.key)}>
            <TableCell sx={{ overflowWrap: 'anywhere' }}>
              {selection ? (
                <Box component="label" sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
                  <Checkbox
                    size="small"
                    checked={selected.includes(field.key)}
                    onChange={() => toggle(field.key)}
                  />
                  {field.label}
                </Box>
              ) : (
                field.label
              )}
            </TableCell>
            <TableCell sx={FROM_SM}>
              <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
                <Chip size="small" variant="outlined" label={getTypeChipLabel(field.validation.type)} />
                <FieldMarks field={field} />
              </Stack>
            </TableCell>
            <TableCell align="right">
              <IconButtonTooltip
                title="Edit"
                aria-label={`Edit ${field.label}`}
                size="small"
                onClick={() => onEdit(field)}
              >
                <AppIcon icon="mdi:pencil-outline" />
              </IconButtonTooltip>
            </TableCell>
          </TableRow>
        )) ?? <PlaceholderRows />}
      </TableBody>
    </Table>
  );
}

const PlaceholderRows = () =>
  Array.from({ length: PLACEHOLDERS }, (_, index) => (
    <TableRow key={index} aria-hidden>
      <TableCell>
        <Skeleton width="60%" height={34} />
      </TableCell>
      <TableCell sx={FROM_SM}>
        <Skeleton variant="rounded" width={80} height={24} />
      </TableCell>
      <TableCell />
    </TableRow>
  ));
