import { Box } from '@mui/material';
import { useAccountContext } from '../core/account.tsx';
import { PERMISSION_TOOLTIP, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { NotRead } from '../ui/not-loaded.tsx';
import { usePreference, useSetPreference } from './member-preferences.ts';
import { PreferenceRow } from './preference-row.tsx';
import type { PreferenceName } from './preference-table.ts';

interface Props {
  teamId: string;
  name: PreferenceName;
}

/** A member's preference in the team; locked where the team has decided for everybody. */
export function MemberPreferenceRow({ teamId, name }: Props) {
  const { account } = useAccountContext();
  const { hasScope, isLoading } = usePermissions();
  const accountId = account?.$id;
  const { data, isLoadingError, refetch } = usePreference(name, { teamId, accountId });
  const { mutate } = useSetPreference(name);
  const isLocked = data?.scope === 'team-locked';
  const mayEdit = hasScope('settings:member.edit');

  const refusal = () => {
    if (isLoading) return undefined;
    if (isLocked && hasScope('settings:team.edit'))
      return 'This is set for the whole team in the Team Defaults.';
    return mayEdit && !isLocked ? undefined : PERMISSION_TOOLTIP;
  };
  return (
    <PreferenceRow
      name={name}
      value={data?.value}
      onChange={async (change) => {
        if (accountId) await mutate({ teamId, accountId, name, ...change });
      }}
      disabled={isLoading}
      refusal={refusal()}
      note={isLocked && <TeamWideNote />}
      isLoading={!data && !isLoadingError}
      failure={isLoadingError && <NotRead onRetry={refetch} />}
    />
  );
}

const TeamWideNote = () => (
  <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5, mt: 0.5, color: 'text.primary' }}>
    <AppIcon icon="material-symbols:lock-outline" fontSize="small" />
    Set for the whole team
  </Box>
);
