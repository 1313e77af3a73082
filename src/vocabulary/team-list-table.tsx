import { Box, Checkbox } from '@mui/material';
import { styled } from '@mui/material/styles';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { SteadyIconButton } from '../ui/steady-button.tsx';
import { type Column, DataTable } from '../ui/tables/data-table.tsx';
import type { Known } from './entries.ts';

const Lines = styled('span')({
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 2,
  overflow: 'hidden',
  overflowWrap: 'anywhere',
  whiteSpace: 'normal',
});

/** A text cut to two lines, so that it fits a table's row; the tooltip has it all. */
export const LinesOfText = ({ children }: { children: string }) => <Lines title={children}>{children}</Lines>;

export interface TeamListColumns<Entry> {
  /** Name of the list and of its first column. */
  title: string;
  /** Text of the first column, by which the list is searched and sorted. */
  textOf: (entry: Entry) => string;
  /** Columns between the first one and the buttons. */
  columns?: Column<Known<Entry>>[];
  /** The narrowest window with room for a row's buttons; by default every one. */
  buttonsFrom?: 'sm';
}

interface Props<Entry> extends TeamListColumns<Entry> {
  /** Undefined while the list is being read. */
  rows: Known<Entry>[] | undefined;
  /** The keys of the selected entries, also of those that the search hides. */
  selected: ReadonlySet<string>;
  onSelect: (keys: string[]) => void;
  onDelete: (row: Known<Entry>) => void;
  onEdit: (row: Known<Entry>) => void;
  /** The keys of the entries that are being deleted. */
  deleting: ReadonlySet<string>;
}

/** Table of a list's entries. Members whose role allows it can select, edit and delete them. */
export function TeamListTable<Entry>({
  title,
  textOf,
  columns = [],
  buttonsFrom,
  rows,
  selected,
  onSelect,
  onDelete,
  onEdit,
  deleting,
}: Props<Entry>) {
  const { hasScope, isLoading } = usePermissions();
  const isReadOnly = !isLoading && !hasScope('settings:member.edit');
  const disabled = isLoading || isReadOnly;
  const areAllSelected = selected.size > 0 && selected.size === rows?.length;

  const toggle = (key: string) =>
    onSelect(selected.has(key) ? [...selected].filter((one) => one !== key) : [...selected, key]);

  const leadColumn: Column<Known<Entry>> = {
    label: title,
    width: 'minmax(0, 1fr)',
    head: (
      <>
        <Checkbox
          size="small"
          disabled={disabled}
          checked={areAllSelected}
          indeterminate={selected.size > 0 && !areAllSelected}
          onChange={() => onSelect(areAllSelected || !rows ? [] : rows.map(({ key }) => key))}
          slotProps={{ input: { 'aria-label': 'Select all' } }}
          sx={{ ml: -1, mr: 0.5 }}
        />
        {title}
      </>
    ),
    cell: ({ key, entry }) => (
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5, color: 'text.primary' }}>
        <Checkbox
          size="small"
          disabled={disabled}
          checked={selected.has(key)}
          onChange={() => toggle(key)}
          slotProps={{ input: { 'aria-label': `Select ${textOf(entry)}` } }}
          sx={{ ml: -1 }}
        />
        <LinesOfText>{textOf(entry)}</LinesOfText>
      </Box>
    ),
  };
  const buttonColumn: Column<Known<Entry>> = {
    label: 'Actions',
    isLabelHidden: true,
    width: '104px',
    align: 'right',
    from: buttonsFrom,
    cell: (row) => (
      <ReadOnlyTooltip readOnly={isReadOnly}>
        <span>
          <SteadyIconButton
            color="error"
            aria-label={`Delete ${textOf(row.entry)}`}
            disabled={disabled || deleting.has(row.key)}
            // After a deletion the same button belongs to the next entry: a double click must not delete it too.
            onClick={(event) => event.detail < 2 && onDelete(row)}
          >
            <AppIcon icon="mdi:trash-outline" />
          </SteadyIconButton>
          <SteadyIconButton
            aria-label={`Edit ${textOf(row.entry)}`}
            disabled={disabled || deleting.has(row.key)}
            onClick={() => onEdit(row)}
          >
            <AppIcon icon="mdi:pencil-outline" />
          </SteadyIconButton>
        </span>
      </ReadOnlyTooltip>
    ),
  };

  return (
    <DataTable
      label={title}
      columns={[leadColumn, ...columns, buttonColumn]}
      rows={rows}
      getKey={({ key }) => key}
      isSelected={({ key }) => selected.has(key)}
    />
  );
}
