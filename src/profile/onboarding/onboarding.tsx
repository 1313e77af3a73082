import { Box, Link, Stack, Typography } from '@mui/material';
import { Link as RouterLink, useParams } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { useAnnounceKitRouteCleanup } from '../../core/announcements.ts';
import { appRoutes } from '../../core/app-routes.ts';
import { Page } from '../../core/page.tsx';
import type { Account } from '../../core/records.ts';
import { getIllustration } from '../../ui/illustrations.ts';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { OnboardingProgressBar } from '../../ui/onboarding-progress-bar.tsx';
import { useResponsive } from '../../ui/use-responsive.ts';
import { CalendarConnection } from './calendar-connection.tsx';
import { ChecklistItem, ChecklistItemSkeleton, MiniProgressTracker } from './checklist.tsx';
import { ChromeExtension } from './chrome-extension.tsx';
import { ATSConnection, VoipConnection } from './connection-steps.tsx';
import { BackupPassword } from './password-step.tsx';
import { RegionPhoneNumber } from './region-step.tsx';
import { LOW_WINDOW, OnboardingStepSkeleton, StepCard } from './step-card.tsx';
import { useOnboarding } from './use-onboarding.ts';

const NO_PROGRESS = "We couldn't load how far you have come.";
const PICTURE = `url("${getIllustration('sign-in-background')}") center / cover`;

/** The page that leads new members through everything to set up before their first recorded call. */
export function Onboarding() {
  const { teamId = '' } = useParams();
  const { account } = useAccountContext();
  useAnnounceKitRouteCleanup(false);
  return <Page title="Onboarding">{account && <OnboardingPage account={account} teamId={teamId} />}</Page>;
}

type State = ReturnType<typeof useOnboarding>;

interface PageProps {
  account: Account;
  teamId: string;
}

function OnboardingPage({ account, teamId }: PageProps) {
  const onboarding = useOnboarding(account, teamId);
  const isWide = useResponsive('up', 'md');
  const { steps, step, progress, getOnboardingStepStatus, isLoadingError, refetch } = onboarding;
  return (
    <Stack
      direction="row"
      sx={{
        height: '100dvh',
        mb: -2,
        bgcolor: 'background.default',
        [LOW_WINDOW]: { height: 'auto', minHeight: '100dvh' },
      }}
    >
      <Stack
        sx={{
          width: { xs: '100%', md: '45%' },
          alignItems: 'center',
          justifyContent: 'center',
          p: { sm: 3 },
          background: { xs: 'white', sm: PICTURE, md: 'none' },
        }}
      >
        <Stack
          sx={{
            width: '100%',
            maxWidth: { sm: 633, md: 480 },
            gap: { sm: 2 },
            height: { xs: '100%', sm: 'auto' },
            maxHeight: '100%',
            [LOW_WINDOW]: { height: 'auto', maxHeight: 'none' },
          }}
        >
          {!isWide && (step || !isLoadingError) && (
            <MiniProgressTracker
              title={steps.find(({ key }) => key === step)?.title ?? ''}
              status={getOnboardingStepStatus(step ?? steps[0]!.key)}
              progress={progress}
              onRetry={isLoadingError ? refetch : undefined}
            />
          )}
          <Step account={account} teamId={teamId} onboarding={onboarding} />
          <Link
            component={RouterLink}
            to={appRoutes.dashboard}
            onClick={onboarding.handleSkipOnboarding}
            sx={{ alignSelf: 'center', px: 2, py: 1.5, fontWeight: 600, color: { sm: 'text.primary' } }}
          >
            Skip Onboarding
          </Link>
        </Stack>
      </Stack>
      {isWide && (
        <Box sx={{ display: 'grid', placeItems: 'center', width: '55%', p: 3, background: PICTURE }}>
          <Checklist onboarding={onboarding} />
        </Box>
      )}
    </Stack>
  );
}

function Step({ account, teamId, onboarding }: PageProps & { onboarding: State }) {
  const { steps, step, isLoadingError, refetch, skipStep, completeStep, detectExtension } = onboarding;
  const title = steps.find(({ key }) => key === step)?.title ?? '';
  const report = { skipStep, completeStep };
  switch (step) {
    case 'onboardingPasswordReset':
      return <BackupPassword account={account} {...report} />;
    case 'onboardingRegionAndPhoneNumberConnected':
      return <RegionPhoneNumber title={title} account={account} teamId={teamId} {...report} />;
    case 'onboardingTolvExtensionInstalled':
      return <ChromeExtension detectExtension={detectExtension} {...report} />;
    case 'onboardingVoipConnected':
      return <VoipConnection teamId={teamId} {...report} />;
    case 'onboardingAtsConnected':
      return <ATSConnection teamId={teamId} {...report} />;
    case 'onboardingCalendarConnected':
      return <CalendarConnection teamId={teamId} {...report} />;
    default:
      if (!isLoadingError) return <OnboardingStepSkeleton />;
      return (
        <StepCard title="Onboarding">
          <NotLoaded message={NO_PROGRESS} onRetry={refetch} />
        </StepCard>
      );
  }
}

function Checklist({ onboarding }: { onboarding: State }) {
  const { steps, step, setStep, getOnboardingStepStatus, progress, isLoadingError, refetch } = onboarding;
  const isLoading = progress === undefined && !isLoadingError;
  return (
    <Box
      component="nav"
      aria-label="Onboarding steps"
      sx={{
        width: '100%',
        maxWidth: 480,
        maxHeight: '100%',
        overflowY: 'auto',
        p: 3,
        borderRadius: 2,
        bgcolor: 'rgba(255, 255, 255, 0.75)',
      }}
    >
      <Stack direction="row" sx={{ justifyContent: 'space-between', mb: 1.5 }}>
        <Typography variant="h3" component="h2">
          Completion
        </Typography>
        {!isLoadingError && <Typography variant="h3" component="span">{`${progress ?? 0}%`}</Typography>}
      </Stack>
      {!isLoadingError && <OnboardingProgressBar progress={progress ?? 0} />}
      {/* Without a current step, the card beside the list shows the failure. */}
      {isLoadingError && step && <NotLoaded message={NO_PROGRESS} onRetry={refetch} />}
      <Stack sx={{ gap: 0.5, mt: 2 }}>
        {steps.map(({ key, title }) =>
          isLoading ? (
            <ChecklistItemSkeleton key={key} />
          ) : (
            <ChecklistItem
              key={key}
              title={title}
              status={getOnboardingStepStatus(key)}
              isActive={key === step}
              onClick={() => setStep(key)}
            />
          ),
        )}
      </Stack>
    </Box>
  );
}
