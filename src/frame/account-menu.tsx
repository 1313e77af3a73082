import {
  Avatar,
  Box,
  Button,
  Divider,
  FormControlLabel,
  Menu,
  MenuItem,
  Stack,
  Switch,
  Tooltip,
} from '@mui/material';
import { useState } from 'react';
import { Link, useLocation } from 'react-router';
import { killAnnounceKitBoosters, useAnnounceKitRouteCleanup } from '../core/announcements.ts';
import { appRoutes } from '../core/app-routes.ts';
import { knowldgeHubUrls } from '../core/help-center.ts';
import type { Account } from '../core/records.ts';
import { useTeamStore } from '../core/selected-team.ts';
import { settings } from '../core/settings.ts';
import { calculateOnboardingProgress, useOnboardingCompletion } from '../profile/onboarding-status.ts';
import { useProfilePicture } from '../profile/profile-picture.ts';
import { useCalls } from '../telephony/calls.ts';
import { setQuietMode, useQuietMode } from '../telephony/quiet-mode.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import { DiscardQuestion } from '../ui/discard-question.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { lazyPart } from '../ui/lazy-part.tsx';
import { isTextUnsaved } from '../ui/typed-text/kept-text.ts';
import { AnnounceKitWrapper } from './announcement-bell.tsx';
import { OnboardingMenuItem } from './onboarding-menu-item.tsx';
import { allowsBoosters, HIDDEN_ACCOUNT_MENU_PATHS } from './paths.ts';

const ReferralMenuItem = lazyPart(
  async () => (await import('./referral-menu-item.tsx')).ReferralMenuItem,
  'The referral link',
);

const MENU_ITEMS: { title: string; path: string; icon: IconName }[] = [
  { title: 'Profile', path: appRoutes.profile, icon: 'mdi:account-circle-outline' },
];

function QuietModeSwitch() {
  const { showAlert } = useAlertContext();
  const isQuiet = useQuietMode();
  const isInIncomingCall = useCalls((calls) =>
    calls.some(({ direction, callStatus }) => direction === 'INCOMING' && callStatus === 'in-progress'),
  );
  const flip = (quiet: boolean) => {
    if (isInIncomingCall) showAlert('Cannot turn on quiet mode on while a call is in progress.', 'error');
    else setQuietMode(quiet);
  };
  return (
    <Tooltip title="Stops calls from ringing in your browser. Use this to avoid interruptions. Calls still reach your phone or other devices.">
      <FormControlLabel
        control={<Switch checked={isQuiet} onChange={(_, quiet) => flip(quiet)} />}
        label={
          <Box
            component="span"
            sx={(theme) => ({
              display: 'block',
              whiteSpace: 'nowrap',
              // Two short lines leave room for the member's name on phones.
              [theme.breakpoints.down('sm')]: {
                width: 'min-content',
                whiteSpace: 'normal',
                fontSize: 12,
                lineHeight: 1.2,
              },
            })}
          >
            Quiet Mode
          </Box>
        }
        slotProps={{ typography: { component: 'span' } }}
        aria-label="Quiet Mode"
        sx={{ mx: 0, gap: 1 }}
      />
    </Tooltip>
  );
}

interface AccountMenuProps {
  account: Account;
  onLogout: () => Promise<void>;
}

/** Right end of the primary bar: quiet mode, help and the member's own menu. */
export function AccountMenu({ account, onLogout }: AccountMenuProps) {
  const { pathname } = useLocation();
  const selectedTeam = useTeamStore((state) => state.selectedTeam);
  const showBoosterBanner = account.emailVerification && allowsBoosters(pathname);
  useAnnounceKitRouteCleanup(showBoosterBanner);
  return (
    <Stack direction="row" spacing={{ xs: 1, sm: 2 }} sx={{ alignItems: 'center', minWidth: 0 }}>
      <QuietModeSwitch />
      {settings.announcementWidgetUrl && showBoosterBanner && (
        <AnnounceKitWrapper account={account} team={selectedTeam} />
      )}
      {knowldgeHubUrls.knowledgeHub && (
        <IconButtonTooltip
          title="Noterra help center"
          aria-label="Noterra help center"
          href={knowldgeHubUrls.knowledgeHub}
          target="_blank"
          rel="noopener noreferrer"
        >
          <AppIcon icon="material-symbols:help-outline" />
        </IconButtonTooltip>
      )}
      {!HIDDEN_ACCOUNT_MENU_PATHS.test(pathname) && <AccountButton account={account} onLogout={onLogout} />}
    </Stack>
  );
}

function AccountButton({ account, onLogout }: AccountMenuProps) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const { data: picture } = useProfilePicture(account.$id);
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { completion } = useOnboardingCompletion(account, teamId);
  const progress = completion && calculateOnboardingProgress(completion);
  const showOnboarding = progress !== 100 && teamId !== undefined;
  const close = () => setAnchor(null);
  const [isAsking, setIsAsking] = useState(false);
  const logOut = () => {
    setIsAsking(false);
    killAnnounceKitBoosters();
    onLogout();
  };

  return (
    <>
      <Button
        size="small"
        variant="outlined"
        color="grey"
        aria-haspopup="menu"
        aria-expanded={Boolean(anchor)}
        startIcon={<Avatar variant="circular-xsmall" src={picture || undefined} alt="" />}
        endIcon={<AppIcon icon="mdi:chevron-down" />}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
        sx={{ textTransform: 'none', maxWidth: { xs: 130, sm: 260 } }}
      >
        <Box component="span" sx={{ overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}>
          {account.name || account.email}
        </Box>
      </Button>
      <Menu
        anchorEl={anchor}
        open={Boolean(anchor)}
        onClose={close}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        slotProps={{ list: { sx: showOnboarding ? { minWidth: 230 } : undefined } }}
      >
        {showOnboarding && <OnboardingMenuItem teamId={teamId} progress={progress} onClick={close} />}
        {showOnboarding && <Divider />}
        {MENU_ITEMS.map(({ title, path, icon }) => (
          <MenuItem key={path} component={Link} to={path} onClick={close}>
            <AppIcon icon={icon} />
            {title}
          </MenuItem>
        ))}
        <MenuItem
          onClick={() => {
            close();
            if (isTextUnsaved()) setIsAsking(true);
            else logOut();
          }}
        >
          <AppIcon icon="mdi:logout" />
          Logout
        </MenuItem>
        <ReferralMenuItem accountId={account.$id} onDone={close} />
      </Menu>
      {isAsking && <DiscardQuestion onKeep={() => setIsAsking(false)} onDiscard={logOut} />}
    </>
  );
}
