import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import IconButton from '@mui/material/IconButton';
import { styled } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { type ReactNode, startTransition, useMemo, useState } from 'react';
import { useParams } from 'react-router';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { ContentPanel } from '../ui/content-panel.tsx';
import { type Column, DataTable } from '../ui/data-table.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { SearchField } from '../ui/search-field.tsx';
import { type SortOrder, SortOrderFilterPill } from '../ui/sort-order-filter-pill.tsx';
import { DeleteActionBar, DeleteConfirmationDialog } from './delete-selected.tsx';
import { type Known, knowEntries, removeEntries, sortEntries } from './entries.ts';
import noEntries from './pictures/no-entries.svg';
import { type TeamList, useChangeTeamList, useTeamList } from './vocabulary.ts';

/** A text of any length within a table's row. */
const Lines = styled('span')({
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 2,
  overflow: 'hidden',
  overflowWrap: 'anywhere',
  whiteSpace: 'normal',
});

export const LinesOfText = ({ children }: { children: string }) => <Lines title={children}>{children}</Lines>;

/** The list follows what is typed as it can; the field never waits for it. */
function EntrySearch({ label, onSearch }: { label: string; onSearch: (text: string) => void }) {
  const [text, setText] = useState('');
  const search = (typed: string) => {
    setText(typed);
    startTransition(() => onSearch(typed));
  };
  return <SearchField aria-label={label} placeholder={label} value={text} onChange={search} width={320} />;
}

interface Props<Entry> {
  list: TeamList<Entry>;
  /** What the list is good for. */
  info: string;
  searchLabel: string;
  /** What is searched and sorted, and stands in the first column. */
  textOf: (entry: Entry) => string;
  title: string;
  columns?: Column<Known<Entry>>[];
  /** The narrowest window that has room for a row's buttons. */
  buttonsFrom?: 'sm';
  renderEditDialog: (known: Known<Entry>, onClose: () => void) => ReactNode;
}

/** One of the team's lists: found, sorted, edited and deleted entry by entry or many at once. */
export function TeamListPanel<Entry>({
  list,
  info,
  searchLabel,
  textOf,
  title,
  columns = [],
  buttonsFrom,
  renderEditDialog,
}: Props<Entry>) {
  const { teamId = '' } = useParams();
  const { hasScope, isLoading } = usePermissions();
  const { data: entries, isLoadingError, refetch } = useTeamList(list, teamId);
  const removeOne = useChangeTeamList(list, { success: 'Deleted successfully', severity: 'info' });
  const removeMany = useChangeTeamList(list, { success: 'Deleted successfully', severity: 'error' });
  const [search, setSearch] = useState('');
  const [order, setOrder] = useState<SortOrder>('asc');
  const [chosen, setChosen] = useState<ReadonlySet<string>>(new Set());
  const [leaving, setLeaving] = useState<ReadonlySet<string>>(new Set());
  const [edited, setEdited] = useState<Known<Entry>>();
  const [isConfirming, setIsConfirming] = useState(false);
  const isReadOnly = !isLoading && !hasScope('settings:member.edit');
  const disabled = isLoading || isReadOnly;

  const known = useMemo(() => knowEntries(entries ?? []), [entries]);
  const sorted = useMemo(() => sortEntries(known, textOf, order), [known, textOf, order]);
  const wanted = search.toLowerCase();
  const shown = sorted.filter(({ entry }) => textOf(entry).toLowerCase().includes(wanted));
  const selected = known.filter(({ key }) => chosen.has(key));
  const areAllSelected = selected.length === shown.length;

  const select = ({ key }: Known<Entry>) =>
    setChosen((keys) => new Set(keys.has(key) ? [...keys].filter((one) => one !== key) : [...keys, key]));
  const clearSelection = () => setChosen(new Set());
  const remove = async ({ mutate }: typeof removeOne, doomed: Known<Entry>[]) => {
    const keys = new Set(doomed.map(({ key }) => key));
    clearSelection();
    // What is on its way out can't be pressed again: an equal entry would go too.
    setLeaving((others) => new Set([...others, ...keys]));
    await mutate({ teamId, change: (newest) => removeEntries(newest, doomed) });
    setLeaving((others) => new Set([...others].filter((key) => !keys.has(key))));
  };

  if (isLoadingError) return <NotLoaded message={`${title} couldn't be loaded.`} onRetry={refetch} />;

  const leadColumn: Column<Known<Entry>> = {
    label: title,
    width: 'minmax(0, 1fr)',
    head: (
      <>
        <Checkbox
          size="small"
          disabled={disabled}
          checked={areAllSelected}
          indeterminate={selected.length > 0 && !areAllSelected}
          onChange={() => setChosen(new Set(areAllSelected ? [] : shown.map(({ key }) => key)))}
          slotProps={{ input: { 'aria-label': 'Select all' } }}
          sx={{ ml: -1, mr: 0.5 }}
        />
        {title}
      </>
    ),
    cell: (row) => (
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5, color: 'text.primary' }}>
        <Checkbox
          size="small"
          disabled={disabled}
          checked={chosen.has(row.key)}
          onChange={() => select(row)}
          slotProps={{ input: { 'aria-label': `Select ${textOf(row.entry)}` } }}
          sx={{ ml: -1 }}
        />
        <LinesOfText>{textOf(row.entry)}</LinesOfText>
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
          <IconButton
            color="error"
            aria-label={`Delete ${textOf(row.entry)}`}
            disabled={disabled || leaving.has(row.key)}
            onClick={() => remove(removeOne, [row])}
          >
            <AppIcon icon="mdi:trash-outline" />
          </IconButton>
          <IconButton
            aria-label={`Edit ${textOf(row.entry)}`}
            disabled={disabled || leaving.has(row.key)}
            onClick={() => setEdited(row)}
          >
            <AppIcon icon="mdi:pencil-outline" />
          </IconButton>
        </span>
      </ReadOnlyTooltip>
    ),
  };

  return (
    <Box sx={{ pb: selected.length > 0 ? 10 : 0 }}>
      <ContentPanel color="info" sx={{ display: 'flex', gap: 1.5 }}>
        <AppIcon icon="mdi:information-outline" sx={{ color: 'info.main' }} />
        {info}
      </ContentPanel>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, py: 2 }}>
        <EntrySearch label={searchLabel} onSearch={setSearch} />
        <SortOrderFilterPill filterValue={order} setFilterValue={setOrder} />
      </Box>
      {entries && shown.length === 0 ? (
        <Box sx={{ p: 4, textAlign: 'center' }}>
          <Typography sx={{ color: 'text.secondary' }}>
            {entries.length === 0 ? 'Add words or phrases to see them here' : 'No results match your search'}
          </Typography>
          <img src={noEntries} alt="" width={225} height={225} style={{ margin: '16px auto' }} />
        </Box>
      ) : (
        <DataTable
          label={title}
          columns={[leadColumn, ...columns, buttonColumn]}
          rows={entries && shown}
          getKey={({ key }) => key}
          isSelected={({ key }) => chosen.has(key)}
        />
      )}
      <DeleteActionBar
        selectedCount={selected.length}
        onDelete={() => setIsConfirming(true)}
        onCancel={clearSelection}
      />
      {isConfirming && (
        <DeleteConfirmationDialog
          selectedCount={selected.length}
          onClose={() => setIsConfirming(false)}
          onConfirm={() => remove(removeMany, selected)}
        />
      )}
      {edited && renderEditDialog(edited, () => setEdited(undefined))}
    </Box>
  );
}
