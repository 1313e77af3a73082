import { MenuItem, Stack, TextField, Typography } from '@mui/material';
import { useState } from 'react';
import { getCanonicalAppUrl } from '../core/app-addresses.ts';
import { appRoutes } from '../core/app-routes.ts';
import { formatRefusal } from '../core/format-refusal.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { copyPromised } from '../ui/clipboard/copy-promised.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { Logger } from '../ui/logger.ts';
import { EXPIRY_OPTIONS } from './page-tables.ts';
import type { PageLink } from './sharable-pages.ts';

interface Props {
  teamId: string;
  submitLabel: string;
  /** Asks the service for the link. */
  createLink: (expiresIn: string) => Promise<PageLink>;
  /** The alert when the link can't be made. */
  failure: string;
  onClose: () => void;
}

/** Copies a link that shows a submittal to people outside the team, for as long as the member chooses. */
export function ShareDialog({ teamId, submitLabel, createLink, failure, onClose }: Props) {
  const { showAlert } = useAlertContext();
  const [expiresIn, setExpiresIn] = useState<string>(EXPIRY_OPTIONS[0].value);

  const share = async () => {
    const address = createLink(expiresIn).then(({ referenceId, token }) =>
      getCanonicalAppUrl(appRoutes.sharablePageExternal(teamId, referenceId, token)),
    );
    try {
      const isCopied = await copyPromised(address);
      if (isCopied) showAlert('Copied to clipboard', 'success');
      else showAlert('Failed to copy link', 'error');
      onClose();
    } catch (error) {
      Logger.error(failure, error);
      showAlert(formatRefusal(error, failure), 'error');
    }
  };

  return (
    <DialogFrame
      title="Share"
      onClose={onClose}
      width={492}
      dividers
      submitLabel={submitLabel}
      onSubmit={share}
    >
      <Stack sx={{ gap: 2.5 }}>
        <Typography>
          Create a link to share this Submittal with others outside of your Noterra team.
        </Typography>
        <TextField
          select
          fullWidth
          label="Share for"
          value={expiresIn}
          onChange={({ target }) => setExpiresIn(target.value)}
        >
          {EXPIRY_OPTIONS.map(({ label, value }) => (
            <MenuItem key={value} value={value}>
              {label}
            </MenuItem>
          ))}
        </TextField>
      </Stack>
    </DialogFrame>
  );
}
