import { Box, Tab, Tabs } from '@mui/material';
import { useParams } from 'react-router';
import { NoPermissionFallback } from '../../core/no-permission-fallback.tsx';
import { usePermissions } from '../../core/permissions.tsx';
import { TYPE_SCOPES } from '../../core/scopes.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { DataTable } from '../../ui/tables/data-table.tsx';
import { useMeetingTypes } from '../meeting-types.ts';
import { SECTIONS, useShownSection } from '../type-sections.ts';
import { CreateTypeButton } from './create-type-button.tsx';
import { TrainingDataButton } from './training-data-button.tsx';
import { TypesSection } from './types-section.tsx';

/** All meeting types that the member sees, drafts and archived ones included. */
export function MeetingTypesTab() {
  const { teamId = '' } = useParams();
  const { hasScope, isLoading } = usePermissions();
  const mayView = TYPE_SCOPES.some(hasScope);
  const {
    data: types,
    isFetching,
    refetch,
  } = useMeetingTypes(teamId, {
    includeArchived: true,
    includeDraft: true,
    enabled: mayView,
    refetchOnMount: 'always',
  });
  const [scope, show] = useShownSection();

  if (!isLoading && !mayView) return <NoPermissionFallback />;
  return (
    <>
      <PanelHead title="Meeting Types">
        {hasScope('meeting-types.edit_team') && <TrainingDataButton teamId={teamId} />}
        <CreateTypeButton teamId={teamId} variant="contained" startIcon={<AppIcon icon="mdi:plus" />}>
          Add a Meeting Type
        </CreateTypeButton>
      </PanelHead>
      <Tabs
        value={scope}
        onChange={(_, chosen) => show(chosen)}
        variant="scrollable"
        aria-label="meeting-types-tabs"
        sx={{ mb: 2, borderBottom: 1, borderColor: 'divider' }}
      >
        {SECTIONS.map((section) => (
          <Tab
            key={section.scope}
            value={section.scope}
            label={section.label}
            aria-controls="meeting-types-panel"
          />
        ))}
      </Tabs>
      <Box
        role="tabpanel"
        id="meeting-types-panel"
        aria-label={SECTIONS.find((section) => section.scope === scope)?.label}
      >
        {types && (
          // The key gives each section a fresh start: no search, no filters, nothing ticked.
          <TypesSection key={scope} teamId={teamId} scope={scope} allTypes={types} />
        )}
        {!types && (isLoading || isFetching) && <PlaceholderTable />}
        {!types && !isLoading && !isFetching && (
          <NotLoaded message="The meeting types couldn't be loaded." onRetry={refetch} />
        )}
      </Box>
    </>
  );
}

/** Empty table that is shown until the types are loaded. */
const PlaceholderTable = () => (
  <DataTable
    label="Meeting types"
    columns={[{ label: 'Name and Description', width: '1fr', cell: () => null }]}
    rows={undefined}
    getKey={String}
    placeholders={5}
  />
);
