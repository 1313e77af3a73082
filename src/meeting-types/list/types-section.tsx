import { Box, Button, IconButton, Stack, Tooltip, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import { useAccountContext } from '../../core/account.tsx';
import { PERMISSION_TOOLTIP, usePermissions } from '../../core/permissions.tsx';
import { MEMBER_OPTIONS_LIMIT, toMemberOptions } from '../../members/member-options.ts';
import { useListTeamMembers } from '../../members/team-members.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { SearchField } from '../../ui/filters/search-field.tsx';
import { useFocusAmongButtons } from '../../ui/focus-among-buttons.ts';
import { getIllustration } from '../../ui/illustrations.ts';
import type { MeetingType } from '../meeting-types.ts';
import { CreateTypeButton } from './create-type-button.tsx';
import { FilterPills, MeetingTypesFiltersDialog } from './filter-controls.tsx';
import { ManageControls } from './manage-controls.tsx';
import { MeetingTypesTable } from './meeting-types-table.tsx';
import { arrangeTypes, NO_FILTERS, type TypeFilters } from './type-filters.ts';
import { useTypeManagement } from './use-type-management.ts';

interface Props {
  teamId: string;
  scope: MeetingType['scope'];
  /** The types of both scopes. */
  allTypes: MeetingType[];
}

/** The member's own types or the team's, with search, filters and management. */
export function TypesSection({ teamId, scope, allTypes }: Props) {
  const { account } = useAccountContext();
  const canEditTeam = usePermissions().hasScope('meeting-types.edit_team');
  const isWide = useMediaQuery('(min-width: 1235px)', { noSsr: true });
  const [filters, setFilters] = useState(NO_FILTERS);
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  const { data: members } = useListTeamMembers(teamId, 0, MEMBER_OPTIONS_LIMIT, { enabled: canEditTeam });

  const types = allTypes.filter((type) => type.scope === scope);
  const sorted = arrangeTypes(types, { ...NO_FILTERS, sortOrder: filters.sortOrder }, 0);
  const found = arrangeTypes(types, filters, members?.total ?? 0);
  const management = useTypeManagement(sorted, found);

  const change = (part: Partial<TypeFilters>) => {
    setFilters((before) => ({ ...before, ...part }));
    if (part.sortOrder) management.dropOrder();
  };
  const reset = () => {
    setFilters(NO_FILTERS);
    management.dropOrder();
    management.end();
  };
  const creators = canEditTeam ? toMemberOptions(members?.memberships ?? [], account?.$id) : undefined;
  const controls = { filters, setFilters: change };
  const focusAmongButtons = useFocusAmongButtons();

  if (types.length === 0) return <NoTypes teamId={teamId} scope={scope} />;
  return (
    <>
      <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', gap: 1, mb: 2 }}>
        <SearchField
          aria-label="Search for a meeting type"
          placeholder={isWide ? 'Search for a meeting type' : 'Search'}
          value={filters.search}
          onChange={(search) => change({ search })}
          width={isWide ? 260 : 150}
        />
        {isWide && !management.isManaged && (
          <FilterPills {...controls} creators={scope === 'team' ? creators : undefined} />
        )}
        <Box sx={{ flexGrow: 1 }} />
        <Box {...focusAmongButtons} sx={{ display: 'contents' }}>
          {management.isManaged ? (
            <ManageControls
              teamId={teamId}
              scope={scope}
              management={management}
              // Any other sort order would hide the order that was just saved.
              onReordered={() => change({ sortOrder: 'custom' })}
            />
          ) : (
            <Tooltip
              title={
                canEditTeam ? 'Click to manage items in bulk: sort, archive or delete.' : PERMISSION_TOOLTIP
              }
            >
              <span>
                <Button
                  size="small"
                  variant="outlined"
                  color="grey"
                  startIcon={<AppIcon icon="mdi:tune" />}
                  disabled={!canEditTeam}
                  onClick={management.begin}
                >
                  Manage Meeting Types
                </Button>
              </span>
            </Tooltip>
          )}
        </Box>
        {isWide ? (
          <IconButton size="small" aria-label="filter-reset" onClick={reset}>
            <AppIcon icon="mdi:refresh" />
          </IconButton>
        ) : (
          <IconButton size="small" aria-label="Filters" onClick={() => setIsDialogOpen(true)}>
            <AppIcon icon="mdi:filter-variant" />
          </IconButton>
        )}
      </Stack>
      <MeetingTypesTable
        teamId={teamId}
        members={canEditTeam && scope === 'team' ? (members?.memberships ?? []) : undefined}
        management={management}
      />
      <MeetingTypesFiltersDialog
        {...controls}
        creators={creators}
        open={isDialogOpen && !isWide}
        onClose={() => setIsDialogOpen(false)}
        onReset={reset}
      />
    </>
  );
}

function NoTypes({ teamId, scope }: Pick<Props, 'teamId' | 'scope'>) {
  const [kind, other] = scope === 'account' ? ['personal', 'team-wide'] : ['team-wide', 'personal'];
  return (
    <Stack
      sx={{
        alignItems: 'center',
        gap: 2,
        p: 4,
        borderRadius: 1,
        bgcolor: 'greyBase.98',
        textAlign: 'center',
      }}
    >
      <Box component="img" alt="" src={getIllustration('empty-table')} sx={{ maxWidth: '100%' }} />
      <Typography color="textSecondary">
        There are no {kind} meeting types available right now. <br />
        You can create one or convert a {other} meeting type to appear here.
      </Typography>
      <CreateTypeButton teamId={teamId} variant="outlined">
        Create a Meeting Type
      </CreateTypeButton>
    </Stack>
  );
}
