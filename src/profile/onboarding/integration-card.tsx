import { Box, ButtonBase, Chip, CircularProgress, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { PERMISSION_TOOLTIP } from '../../core/permissions.tsx';
import { useConnect } from '../../integrations/connect.ts';
import { ConnectionFields, useConnectionForm } from '../../integrations/connection-fields.tsx';
import type { IntegrationPart } from '../../integrations/integration-catalog.ts';
import { IntegrationLogo } from '../../integrations/integration-logo.tsx';
import { TeamBadge } from '../../integrations/integration-status.tsx';
import type { OfferedIntegration } from '../../integrations/offered-integrations.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';

interface Props {
  teamId: string;
  integration: OfferedIntegration;
  description?: string;
}

/** An outside system that is connected with a press: first the team's part, then the member's own. */
export function IntegrationCard({ teamId, integration, description }: Props) {
  const { name, parts, states } = integration;
  const { showAlert } = useAlertContext();
  const { connect, isPending } = useConnect();
  const [dialogPart, setDialogPart] = useState<IntegrationPart>();
  const missing = states.findIndex(({ connected }) => !connected);
  const isComplete = missing < 0;
  const isConnected = states.at(-1)?.connected === true;
  const hasTeamPart = parts.length > 1 && states[0].connected;
  const isMarked = isConnected || hasTeamPart;

  const press = () => {
    const part = parts[missing];
    if (!part) return;
    if (states[missing]?.editable === false) {
      const isOfTeam = parts.length > 1 && missing === 0;
      return showAlert(
        isOfTeam ? 'Only team owners can connect this integration.' : PERMISSION_TOOLTIP,
        'info',
      );
    }
    if (part.fields.length > 0) return setDialogPart(part);
    void connect({ teamId, part, values: {} });
  };
  return (
    <>
      <ButtonBase
        onClick={press}
        aria-disabled={isComplete}
        sx={{
          position: 'relative',
          justifyContent: 'flex-start',
          gap: 1.5,
          width: '100%',
          minHeight: 56,
          px: 1.5,
          py: 1,
          border: 1,
          borderColor: isMarked ? 'primary.main' : 'greyBase.90',
          borderRadius: 1,
          bgcolor: isMarked ? 'purpleBase.98' : 'background.paper',
          textAlign: 'left',
          cursor: isComplete ? 'default' : undefined,
          '&:hover, &.Mui-focusVisible': { borderColor: 'primary.main' },
        }}
      >
        {isPending ? (
          <CircularProgress size={32} aria-label="Loading" />
        ) : (
          <IntegrationLogo name={name} size={32} />
        )}
        <Box component="span" sx={{ flex: 1, minWidth: 0 }}>
          <Typography component="span" sx={{ display: 'block', fontWeight: isConnected ? 700 : 500 }}>
            {name}
          </Typography>
          {description && (
            <Typography component="span" variant="body2" sx={{ color: 'text.secondary' }}>
              {description}
            </Typography>
          )}
        </Box>
        {isMarked && (
          <Stack component="span" direction="row" sx={{ gap: 0.5, position: 'absolute', top: -10, right: 8 }}>
            {isConnected && <Chip size="small" color="primary" label="Connected" sx={{ height: 20 }} />}
            {hasTeamPart && <TeamBadge />}
          </Stack>
        )}
      </ButtonBase>
      {dialogPart && (
        <ConnectDialog
          teamId={teamId}
          title={name}
          part={dialogPart}
          onClose={() => setDialogPart(undefined)}
        />
      )}
    </>
  );
}

interface DialogProps {
  teamId: string;
  title: string;
  part: IntegrationPart;
  onClose: () => void;
}

function ConnectDialog({ teamId, title, part, onClose }: DialogProps) {
  // These small dialogs say the same below every field.
  const methods = useConnectionForm(part.fields.map((field) => ({ ...field, missing: undefined })));
  const { connect } = useConnect();
  return (
    <DialogFrame
      title={title}
      width={492}
      methods={methods}
      keptAs={undefined}
      submitLabel="Connect"
      leadsAway={part.hasConsent}
      onClose={onClose}
      onSubmit={(values) => connect({ teamId, part, values }, onClose)}
    >
      <Stack sx={{ gap: 2, pt: 1 }}>
        <ConnectionFields fields={part.fields} />
      </Stack>
    </DialogFrame>
  );
}
