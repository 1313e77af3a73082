import Box from '@mui/material/Box';
import Skeleton from '@mui/material/Skeleton';
import Stack from '@mui/material/Stack';
import Tab from '@mui/material/Tab';
import Tabs from '@mui/material/Tabs';
import Typography from '@mui/material/Typography';
import { useParams } from 'react-router';
import { NoPermissionFallback } from '../../core/no-permission-fallback.tsx';
import { usePermissions } from '../../core/permissions.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { useSessionStorage } from '../../ui/session-storage.ts';
import { type MeetingType, useMeetingTypes } from '../meeting-types.ts';
import { CreateTypeButton } from './create-type-button.tsx';
import { TrainingDataButton } from './training-data-button.tsx';
import { TypesSection } from './types-section.tsx';

const SECTIONS: { label: string; scope: MeetingType['scope'] }[] = [
  { label: 'Personal', scope: 'account' },
  { label: 'Team Wide', scope: 'team' },
];

/** All meeting types that the member sees, drafts and archived ones included. */
export function MeetingTypesTab() {
  const { teamId = '' } = useParams();
  const { hasScope, isLoading } = usePermissions();
  const mayView = hasScope('meeting-types.view') || hasScope('meeting-types.view_team');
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
  const [index, setIndex] = useSessionStorage('meetingTypes-tab-value', 0);
  const { scope } = SECTIONS[index] ?? SECTIONS[0]!;

  if (!isLoading && !mayView) return <NoPermissionFallback />;
  if (!types && (isLoading || isFetching)) return <MeetingTypeTabSkeleton />;
  if (!types) return <NotLoaded message="The meeting types couldn't be loaded." onRetry={refetch} />;
  return (
    <>
      <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', gap: 1, mb: 1 }}>
        <Typography variant="h2" component="h1" sx={{ mr: 'auto' }}>
          Meeting Types
        </Typography>
        {hasScope('meeting-types.edit_team') && <TrainingDataButton teamId={teamId} />}
        <CreateTypeButton teamId={teamId} variant="contained" startIcon={<AppIcon icon="mdi:plus" />}>
          Add a Meeting Type
        </CreateTypeButton>
      </Stack>
      <Tabs
        value={SECTIONS.findIndex((section) => section.scope === scope)}
        onChange={(_, chosen) => setIndex(chosen)}
        variant="scrollable"
        aria-label="meeting-types-tabs"
        sx={{ mb: 2, borderBottom: 1, borderColor: 'divider' }}
      >
        {SECTIONS.map(({ label }) => (
          <Tab key={label} label={label} aria-controls="meeting-types-panel" />
        ))}
      </Tabs>
      <Box role="tabpanel" id="meeting-types-panel" aria-label={SECTIONS[index]?.label}>
        {/* Each section begins without a search, filters or anything ticked. */}
        <TypesSection key={scope} teamId={teamId} scope={scope} allTypes={types} />
      </Box>
    </>
  );
}

function MeetingTypeTabSkeleton() {
  return (
    <Stack sx={{ gap: 2 }} aria-busy aria-label="Loading">
      <Stack direction="row" sx={{ gap: 1 }}>
        <Skeleton variant="rounded" width={180} height={32} sx={{ mr: 'auto' }} />
        <Skeleton variant="rounded" width={150} height={32} />
        <Skeleton variant="rounded" width={170} height={32} sx={{ display: { xs: 'none', sm: 'block' } }} />
      </Stack>
      <Skeleton variant="rounded" width={200} height={48} />
      <Skeleton variant="rounded" height={40} sx={{ maxWidth: 320 }} />
      {Array.from({ length: 6 }, (_, row) => (
        <Skeleton key={row} variant="rounded" height={row === 0 ? 32 : 56} />
      ))}
    </Stack>
  );
}
