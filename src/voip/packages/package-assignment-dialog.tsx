import { Button, Chip, Stack, Typography } from '@mui/material';
import type { TeamMember } from '../../members/team-members.ts';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import {
  type CallingPackage,
  hasSeat,
  isActive,
  isTeamWide,
  seatsLeft,
  useAssignCallingPackage,
  useUnAssignCallingPackage,
} from './calling-packages.ts';

interface Props {
  teamId: string;
  member: TeamMember;
  packages: CallingPackage[];
  onClose: () => void;
}

/** Dialog that gives a member seats of packages, or takes them back. */
export function PackageAssignmentDialog({ teamId, member, packages, onClose }: Props) {
  return (
    <DialogFrame
      title="Packages"
      dividers
      onClose={onClose}
      actions={
        <Button size="small" variant="outlined" color="grey" onClick={onClose}>
          Close
        </Button>
      }
    >
      <Typography noWrap color="textSecondary" title={member.name}>
        {member.name}
      </Typography>
      <Stack component="ul" sx={{ m: 0, p: 0, listStyle: 'none' }}>
        {packages
          .filter((one) => isActive(one) && one.isCurrent)
          .map((one) => (
            <PackageLine
              key={one.subscriptionId}
              teamId={teamId}
              accountId={member.accountId}
              callingPackage={one}
            />
          ))}
      </Stack>
    </DialogFrame>
  );
}

interface LineProps {
  teamId: string;
  accountId: string;
  callingPackage: CallingPackage;
}

function PackageLine({ teamId, accountId, callingPackage }: LineProps) {
  const assign = useAssignCallingPackage();
  const revoke = useUnAssignCallingPackage();
  const request = { teamId, accountId, callingPackage };
  const isHeld = hasSeat(callingPackage, accountId);
  const isFull = !isHeld && !isTeamWide(callingPackage) && seatsLeft(callingPackage) === 0;
  return (
    <Stack
      component="li"
      direction="row"
      sx={{ justifyContent: 'space-between', alignItems: 'center', gap: 2, minHeight: 56, py: 1 }}
    >
      <div style={{ overflowWrap: 'anywhere' }}>
        <Typography sx={{ fontWeight: 600 }}>{callingPackage.subscriptionName}</Typography>
        {isFull && (
          <Typography variant="body2" color="textSecondary">
            No licenses available for this package
          </Typography>
        )}
      </div>
      {isTeamWide(callingPackage) ? (
        <Chip size="small" variant="outlined" label="Auto-assigned" />
      ) : isHeld ? (
        <LoadingButton
          size="small"
          variant="outlined"
          color="error"
          loading={revoke.isPending}
          disabled={revoke.isPending}
          onClick={() => revoke.mutate(request)}
        >
          Revoke
        </LoadingButton>
      ) : (
        <LoadingButton
          size="small"
          variant="outlined"
          color="grey"
          loading={assign.isPending}
          disabled={isFull || assign.isPending}
          onClick={() => assign.mutate(request)}
        >
          Assign
        </LoadingButton>
      )}
    </Stack>
  );
}
