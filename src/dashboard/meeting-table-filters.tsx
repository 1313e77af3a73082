import { Box, IconButton, Stack } from '@mui/material';
import { useMemo, useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { useTeamIntegrations } from '../integrations/team-integrations.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { usePillsVisibility } from '../ui/filters/use-pills-visibility.ts';
import { lazyPart } from '../ui/lazy-part.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { useDashboardStore } from './dashboard-store.ts';
import { DateRangeFilterPill } from './date-range-filter-pill.tsx';
import {
  ExtraFiltersPill,
  MeetingTypeFilterPill,
  SortOrderFilterPill,
  SourcesFilterPill,
  TagsFilterPill,
  TeamMemberFilterPill,
} from './filter-pills.tsx';
import { SearchBox } from './search-box.tsx';
import { getTagOptions } from './tag-filter.ts';

const DashboardFiltersDialog = lazyPart(
  async () => (await import('./dashboard-filters-dialog.tsx')).DashboardFiltersDialog,
  'The dialog',
);

/** Where the pills just fit, they go without arrows to make room for the words. */
const WITHOUT_ARROWS = { '& [aria-haspopup="menu"] > svg:last-child': { display: 'none' } };

/** Filters of the meeting list: the search text, and pills or, on narrow windows, a dialog. */
export function MeetingTableFilters({ isLoading }: { isLoading: boolean }) {
  const { filters, setFilters, reset } = useDashboardStore();
  const { account } = useAccountContext();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data: integrations } = useTeamIntegrations({ teamId });
  const tagOptions = useMemo(() => getTagOptions(integrations, filters.tag), [integrations, filters.tag]);
  const isWide = useResponsive('up', 'md');
  const { arePillsVisible, onSearchFocusChange } = usePillsVisibility();
  const [isDialogOpen, setDialogOpen] = useState(false);

  return (
    <Box sx={{ containerType: 'inline-size' }}>
      <Stack
        direction="row"
        sx={{
          alignItems: 'center',
          gap: 0.75,
          height: 56,
          px: { xs: 1, sm: 2 },
          '@media print': { flexWrap: 'wrap', height: 'auto', py: 1 },
          '@container (max-width: 980px)': WITHOUT_ARROWS,
          // Chosen dates are written out from this width on.
          ...(filters.dateRange && {
            '@media (min-width: 1730px)': { '@container (max-width: 1280px)': WITHOUT_ARROWS },
          }),
        }}
      >
        <SearchBox onFocusChange={onSearchFocusChange} isLoading={isLoading} />
        {isWide && (
          // Hidden pills can still be reached: "Tab" leads from the search box to the first of them.
          <Box
            sx={arePillsVisible ? { display: 'contents' } : { position: 'absolute', transform: 'scale(0)' }}
          >
            <TeamMemberFilterPill
              filterValue={filters.accountIds}
              setFilterValue={setFilters}
              teamId={teamId}
              accountId={account?.$id}
            />
            <MeetingTypeFilterPill
              filterValue={filters.meetingTypeIds}
              setFilterValue={setFilters}
              teamId={teamId}
            />
            <SortOrderFilterPill filterValue={filters.orderBy} setFilterValue={setFilters} />
            <DateRangeFilterPill filterValue={filters.dateRange} setFilterValue={setFilters} />
            <SourcesFilterPill filterValue={filters.tag} setFilterValue={setFilters} />
            <TagsFilterPill filterValue={filters.tag} setFilterValue={setFilters} options={tagOptions} />
            <ExtraFiltersPill externalContactId={filters.externalContactId} setFilterValue={setFilters} />
          </Box>
        )}
        {(!isWide || !arePillsVisible) && (
          <IconButton aria-label="filter-dialog" disabled={isWide} onClick={() => setDialogOpen(true)}>
            <AppIcon icon="mdi:filter-list" />
          </IconButton>
        )}
        <IconButton aria-label="filter-reset" title="Reset filters" onClick={reset} sx={{ ml: 'auto' }}>
          <AppIcon icon="material-symbols:refresh" sx={{ color: 'error.main' }} />
        </IconButton>
        {isDialogOpen && (
          <DashboardFiltersDialog onClose={() => setDialogOpen(false)} tagOptions={tagOptions} />
        )}
      </Stack>
    </Box>
  );
}
