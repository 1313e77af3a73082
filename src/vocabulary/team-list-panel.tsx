import { Box, Typography } from '@mui/material';
import { type ReactNode, startTransition, useMemo, useState } from 'react';
import { useParams } from 'react-router';
import { AppIcon } from '../ui/app-icon.tsx';
import { ContentPanel } from '../ui/content-panel.tsx';
import { SearchField } from '../ui/filters/search-field.tsx';
import { type SortOrder, SortOrderFilterPill } from '../ui/filters/sort-order-filter-pill.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { containsText } from '../ui/text.ts';
import { DeleteActionBar, DeleteConfirmationDialog } from './delete-selected.tsx';
import { type Known, knowEntries, removeEntries, sortEntries } from './entries.ts';
import noEntries from './pictures/no-entries.svg';
import { type TeamListColumns, TeamListTable } from './team-list-table.tsx';
import { type TeamList, useChangeTeamList, useTeamList } from './vocabulary.ts';

interface Props<Entry> extends TeamListColumns<Entry> {
  list: TeamList<Entry>;
  /** Explanation of the list, above it. */
  info: string;
  searchLabel: string;
  renderEditDialog: (known: Known<Entry>, onClose: () => void) => ReactNode;
}

/** One of the team's lists, with search, sorting, editing, and deletion of one or many entries. */
export function TeamListPanel<Entry>({
  list,
  info,
  searchLabel,
  renderEditDialog,
  ...columns
}: Props<Entry>) {
  const { title, textOf } = columns;
  const { teamId = '' } = useParams();
  const { data: entries, isLoadingError, refetch } = useTeamList(list, teamId);
  const removeOne = useChangeTeamList(list, { success: 'Deleted successfully', severity: 'info' });
  const removeMany = useChangeTeamList(list, { success: 'Deleted successfully', severity: 'error' });
  const [search, setSearch] = useState('');
  const [order, setOrder] = useState<SortOrder>('asc');
  const [chosen, setChosen] = useState<string[]>([]);
  const [deleting, setDeleting] = useState<string[]>([]);
  const [edited, setEdited] = useState<Known<Entry>>();
  const [isConfirming, setIsConfirming] = useState(false);

  const known = useMemo(() => knowEntries(entries ?? []), [entries]);
  const sorted = useMemo(() => sortEntries(known, textOf, order), [known, textOf, order]);
  const shown = sorted.filter(({ entry }) => containsText(textOf(entry), search));
  // Chosen entries may have been deleted since.
  const selected = useMemo(() => {
    const keys = new Set(chosen);
    return known.filter(({ key }) => keys.has(key));
  }, [known, chosen]);

  const remove = async ({ mutate }: typeof removeOne, doomed: Known<Entry>[]) => {
    const keys = doomed.map(({ key }) => key);
    setChosen([]);
    // Disables the buttons of entries that are being deleted: a second press would delete an equal entry too.
    setDeleting((others) => [...others, ...keys]);
    await mutate({ teamId, change: (newest) => removeEntries(newest, doomed) });
    setDeleting((others) => others.filter((key) => !keys.includes(key)));
  };

  if (isLoadingError) return <NotLoaded message={`${title} couldn't be loaded.`} onRetry={refetch} />;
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
        <NoEntries isListEmpty={entries.length === 0} />
      ) : (
        <TeamListTable
          {...columns}
          rows={entries && shown}
          selected={new Set(selected.map(({ key }) => key))}
          onSelect={setChosen}
          onDelete={(row) => remove(removeOne, [row])}
          onEdit={setEdited}
          deleting={new Set(deleting)}
        />
      )}
      <DeleteActionBar
        selectedCount={selected.length}
        onDelete={() => setIsConfirming(true)}
        onCancel={() => setChosen([])}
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

/** Search field that never waits for the list: the list is filtered when there is time. */
function EntrySearch({ label, onSearch }: { label: string; onSearch: (text: string) => void }) {
  const [text, setText] = useState('');
  const search = (typed: string) => {
    setText(typed);
    startTransition(() => onSearch(typed));
  };
  return <SearchField aria-label={label} placeholder={label} value={text} onChange={search} width={320} />;
}

const NoEntries = ({ isListEmpty }: { isListEmpty: boolean }) => (
  <Box sx={{ p: 4, textAlign: 'center' }}>
    <Typography sx={{ color: 'text.secondary' }}>
      {isListEmpty ? 'Add words or phrases to see them here' : 'No results match your search'}
    </Typography>
    <img src={noEntries} alt="" width={225} height={225} style={{ margin: '16px auto' }} />
  </Box>
);
