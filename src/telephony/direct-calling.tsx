import { Box, Link } from '@mui/material';
import { LocalNote } from '../core/local-note.tsx';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { settings } from '../core/settings.ts';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotRead } from '../ui/not-loaded.tsx';
import { formatPhoneNumber } from '../ui/phone-numbers.ts';
import { useCallerId, useSendContactCard } from './caller-ids.ts';

/** List of the numbers under which the member reaches Noterra from any phone. */
export function DialInNumbers({ teamId }: { teamId: string }) {
  const { data: callerId, isLoadingError, refetch } = useCallerId(teamId);
  if (isLoadingError) return <NotRead onRetry={refetch} />;
  if (!callerId) return null;
  if (callerId.phoneNumbers.length === 0) return 'Not registered';
  const { authExtension } = callerId;
  return (
    <>
      {Object.entries(settings.dialInNumbers).map(([region, number]) => (
        <Box key={region} sx={{ color: 'text.primary' }}>
          {region}: <Link href={`tel:${number},${authExtension}`}>{formatPhoneNumber(number)}</Link> ext:
          {authExtension}
        </Box>
      ))}
      <LocalNote>These numbers are examples: nobody answers them.</LocalNote>
    </>
  );
}

export function ContactCardButton({ teamId }: { teamId: string }) {
  const { hasScope, isLoading } = usePermissions();
  const { data: callerId } = useCallerId(teamId);
  const { mutate, isPending } = useSendContactCard();
  const mayEdit = hasScope('settings:member.edit');
  if (!callerId) return null;
  return (
    <ReadOnlyTooltip readOnly={!isLoading && !mayEdit}>
      <LoadingButton
        size="small"
        variant="outlined"
        color="grey"
        loading={isPending}
        disabled={!mayEdit}
        onClick={() => mutate({ teamId })}
      >
        Email Contact Card
      </LoadingButton>
    </ReadOnlyTooltip>
  );
}
