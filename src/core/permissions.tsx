import { Tooltip, type TooltipProps } from '@mui/material';
import {
  createContext,
  type ReactElement,
  type ReactNode,
  useContext,
  useMemo,
  useState,
  useSyncExternalStore,
} from 'react';
import { useAccountContext } from './account.tsx';
import { decodeJwtPayload } from './decode-jwt-payload.ts';
import { useAccountMembership } from './membership.ts';
import type { AccessTokenClaims } from './records.ts';
import type { Scope } from './scope-catalogue.ts';
import { decodeScopes, hasScopeWithHierarchy } from './scopes.ts';
import { useTeamStore } from './selected-team.ts';
import { getAccessToken, onAccessToken } from './session.ts';
import { useSyncTeamFromUrl } from './teams.tsx';

export const PERMISSION_TOOLTIP =
  "Your role doesn't have permission to change this. Reach out to a team admin to request access.";

/** The member's permissions in the selected team. */
interface ScopeSet {
  scopes: string[];
  isOwner: boolean;
  hasScope: (scope: Scope) => boolean;
  /** Whether the membership is still being read. Until then, nothing can be said for certain. */
  isLoading: boolean;
}

const PermissionsContext = createContext<ScopeSet>({
  scopes: [],
  isOwner: false,
  hasScope: () => false,
  isLoading: true,
});

export const usePermissions = () => useContext(PermissionsContext);

/** The member's scopes in a team, from the access token; none when anything about it is amiss. */
export function readScopes(teamId: string | undefined): string[] {
  const claims = decodeJwtPayload(getAccessToken() ?? '') as Partial<AccessTokenClaims> | undefined;
  const scopes = teamId ? claims?.teams?.[teamId]?.scopes : undefined;
  return Array.isArray(scopes) ? decodeScopes(scopes) : [];
}

/**
 * The member's scopes in a team. New ones count at once. Those taken away stay until the team is opened again: a screen
 * that closes would take its unsaved text along, and the service refuses what is no longer allowed.
 */
function useScopes(teamId: string | undefined): string[] {
  const granted = useSyncExternalStore(onAccessToken, () => readScopes(teamId).join());
  const [held, setHeld] = useState<{ teamId?: string; scopes: string[] }>({ scopes: [] });
  const before = held.teamId === teamId ? held.scopes : [];
  const added = granted.split(',').filter((scope) => scope && !before.includes(scope));
  if (held.teamId === teamId && added.length === 0) return before;
  const scopes = [...before, ...added];
  setHeld({ teamId, scopes });
  return scopes;
}

export function PermissionsProvider({ children }: { children: ReactNode }) {
  useSyncTeamFromUrl();
  const { account } = useAccountContext();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { isPending } = useAccountMembership(teamId, account?.$id);

  const scopes = useScopes(teamId);
  const permissions = useMemo(
    () => ({
      scopes,
      isOwner: scopes.includes('*'),
      hasScope: (scope: Scope) => hasScopeWithHierarchy(scopes, scope),
      isLoading: isPending,
    }),
    [scopes, isPending],
  );

  return <PermissionsContext value={permissions}>{children}</PermissionsContext>;
}

interface ReadOnlyTooltipProps extends Omit<TooltipProps, 'title' | 'children'> {
  readOnly: boolean;
  /** Explanation where the member's role isn't the reason. */
  reason?: string;
  children: ReactElement;
}

/** Tooltip that explains why a control is disabled. */
export function ReadOnlyTooltip({
  readOnly,
  reason = PERMISSION_TOOLTIP,
  children,
  ...tooltip
}: ReadOnlyTooltipProps) {
  if (!readOnly) return children;
  return (
    <Tooltip title={reason} {...tooltip}>
      <span style={{ display: 'inline-flex' }}>{children}</span>
    </Tooltip>
  );
}

/** Shows its content only to members whose role grants the scope. */
export function CanAccess({ scope, children }: { scope: Scope; children: ReactNode }) {
  return usePermissions().hasScope(scope) ? children : null;
}
