import { Button, Stack, Tooltip, Typography } from '@mui/material';
import { useState } from 'react';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { NotRead } from '../ui/not-loaded.tsx';
import { PhoneNumber } from '../ui/phone-number.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { BetaChip } from './beta-chip.tsx';
import { type CallerIdNumber, useCallerId, useDeleteCallerId } from './caller-ids.ts';
import { OutboundPhoneNumberFlow } from './outbound-phone-number-flow.tsx';

/** Settings for the numbers from which the member can call. */
export function CallerIdSettings({ teamId }: { teamId: string }) {
  const { hasScope, isLoading } = usePermissions();
  const { data: callerId, isLoadingError, refetch } = useCallerId(teamId);
  const [mode, setMode] = useState<'add' | 'reregister'>();
  const isReadOnly = !isLoading && !hasScope('settings:member.edit');
  const disabled = isLoading || isReadOnly;
  return (
    <Stack sx={{ gap: 1.5, alignItems: 'flex-start' }}>
      {isLoadingError && <NotRead onRetry={refetch} />}
      {callerId?.phoneNumbers.length === 0 && (
        <Typography sx={{ color: 'text.secondary' }}>Not registered</Typography>
      )}
      {callerId?.phoneNumbers.map((number) => (
        <CallerIdRow key={number.$id} teamId={teamId} number={number} {...{ isReadOnly, disabled }} />
      ))}
      <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1 }}>
        <ReadOnlyTooltip readOnly={isReadOnly}>
          <Button size="small" variant="contained" disabled={disabled} onClick={() => setMode('add')}>
            Add new Caller ID
          </Button>
        </ReadOnlyTooltip>
        <Tooltip
          disableInteractive
          disableFocusListener
          title="We're upgrading our calling infrastructure to improve call quality and reliability. This beta lets you switch to the new system early, some numbers or regions may not be supported yet."
        >
          <span>
            <Button
              size="small"
              variant="outlined"
              color="grey"
              disabled={disabled}
              onClick={() => setMode('reregister')}
            >
              Try new calling infrastructure&nbsp;
              <BetaChip />
            </Button>
          </span>
        </Tooltip>
      </Stack>
      {mode && <OutboundPhoneNumberFlow teamId={teamId} mode={mode} onClose={() => setMode(undefined)} />}
    </Stack>
  );
}

interface RowProps {
  teamId: string;
  number: CallerIdNumber;
  /** Whether the member's role forbids changes. */
  isReadOnly: boolean;
  disabled: boolean;
}

function CallerIdRow({ teamId, number, isReadOnly, disabled }: RowProps) {
  const { isOwner } = usePermissions();
  const { mutate, isPending } = useDeleteCallerId();
  const { value, extension, type, scope, voipSystem } = number;
  const isOthers = scope === 'team' && !isOwner;
  return (
    <Stack direction="row" sx={{ alignItems: 'center', flexWrap: 'wrap', gap: 1, minHeight: 32 }}>
      <Typography>
        <PhoneNumber value={value} />
        {extension && ` ext: ${extension}`}
      </Typography>
      {scope === 'team' && (
        <InfoSign text="This is a team Caller ID. This Caller ID can be used by all team members." />
      )}
      {type === 'native' && (
        <InfoSign text="This is a Noterra premium phone number. This number is capable of both making and receiving calls." />
      )}
      {voipSystem === 'telnyx' && <BetaChip />}
      {type === 'callerId' && (
        <ReadOnlyTooltip readOnly={isReadOnly || isOthers}>
          <SteadyButton
            size="small"
            color="error"
            disabled={disabled || isOthers || isPending}
            onClick={() => mutate({ teamId, callerId: number })}
          >
            Delete
          </SteadyButton>
        </ReadOnlyTooltip>
      )}
    </Stack>
  );
}

const InfoSign = ({ text }: { text: string }) => (
  <Tooltip title={text}>
    <span style={{ display: 'inline-flex' }}>
      <AppIcon icon="material-symbols:info-outline" fontSize="small" aria-label={text} />
    </span>
  </Tooltip>
);
