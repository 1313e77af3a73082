import { Divider, Link, Stack, Typography } from '@mui/material';
import { useAccountContext } from '../core/account.tsx';
import { useAppConfig, usePolicyConsent, useSetPolicyConsent } from '../core/policy-consent.ts';
import { useTeamStore } from '../core/selected-team.ts';
import { settings } from '../core/settings.ts';
import { findTeamPreference, useTeamPreferences } from '../core/team-preferences.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { Modal } from '../ui/modal.tsx';

/** Reads a preference that holds a truth value as JSON; anything else counts as false. */
function isTrue(value = 'false'): boolean {
  try {
    return Boolean(JSON.parse(value));
  } catch {
    return false;
  }
}

/** Dialog over every screen until the member has agreed to the terms in force, once for each team. */
export function PolicyConsentGate() {
  const { showAlert } = useAlertContext();
  const accountId = useAccountContext().account?.$id;
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data: config } = useAppConfig();
  const { data: preferences } = useTeamPreferences({ teamId });
  const { data: consent } = usePolicyConsent({ teamId, accountId });
  const { mutate, isPending } = useSetPolicyConsent();

  // Without terms in force there is nothing to agree to.
  const version = config?.policyVersion;
  const isRead = Boolean(version && preferences && consent);
  const hasCustomTerms = isTrue(findTeamPreference(preferences, 'customTerms'));
  const isOutdated = isRead && !hasCustomTerms && consent?.version !== version;

  const agree = () => {
    if (!teamId || !accountId || !version) return;
    const lastAcceptedTerms = new Date().toISOString().slice(0, 10);
    mutate(
      { teamId, accountId, version, lastAcceptedTerms },
      { onSuccess: () => showAlert('Policy accepted successfully', 'success') },
    );
  };

  return <PolicyConsentModal open={isOutdated} isSubmitting={isPending} onAgree={agree} />;
}

interface PolicyConsentModalProps {
  open: boolean;
  isSubmitting: boolean;
  onAgree: () => void;
}

function PolicyConsentModal({ open, isSubmitting, onAgree }: PolicyConsentModalProps) {
  const policyLink = (title: string, path: string) => (
    <Link href={settings.siteUrl + path} target="_blank" rel="noopener noreferrer" sx={{ mx: 0.5 }}>
      {title}
    </Link>
  );
  return (
    <Modal id="policy-consent" open={open}>
      <Typography id="policy-consent-modal-title" variant="h3" component="h2">
        Terms & Conditions Update
      </Typography>
      <Typography id="policy-consent-modal-description" color="textSecondary" sx={{ mt: 1 }}>
        To ensure compliance, please accept our latest
        {policyLink('Privacy Policy', '/privacy-policy')}&
        {policyLink('Terms of Service', '/terms-of-service')}
        to access your account.
      </Typography>
      <Divider sx={{ my: 2 }} />
      <Stack direction="row" sx={{ justifyContent: 'flex-end' }}>
        <LoadingButton
          id="policy-consent-modal-agree"
          size="small"
          variant="contained"
          loading={isSubmitting}
          disabled={isSubmitting}
          onClick={onAgree}
        >
          I Agree
        </LoadingButton>
      </Stack>
    </Modal>
  );
}
