import { Box, Button, ButtonBase, Skeleton, Stack, Typography } from '@mui/material';
import { AppIcon } from '../../ui/app-icon.tsx';
import { OnboardingProgressBar } from '../../ui/onboarding-progress-bar.tsx';
import type { OnboardingStepStatus } from './use-onboarding.ts';

const STATUS_STYLES = {
  default: { borderColor: 'greyBase.90' },
  current: { borderColor: 'primary.main' },
  completed: {
    borderColor: 'common.white',
    background: 'linear-gradient(to right, var(--done), var(--done-light))',
    color: 'purpleBase.98',
  },
  skipped: { borderColor: 'primary.main', bgcolor: 'purpleBase.98', color: 'primary.main' },
};

const STATUS_NAMES: Record<OnboardingStepStatus, string> = {
  default: 'Open',
  current: 'Current step',
  completed: 'Done',
  skipped: 'Skipped',
};

function StatusIndicator({ status }: { status: OnboardingStepStatus }) {
  return (
    <Box
      role="img"
      aria-label={STATUS_NAMES[status]}
      sx={[
        ({ palette }) => ({ '--done': palette.purpleBase[40], '--done-light': palette.purpleBase[70] }),
        { display: 'grid', placeItems: 'center', flex: 'none', width: 32, height: 32, borderRadius: '50%' },
        { border: 3, ...STATUS_STYLES[status] },
      ]}
    >
      {(status === 'completed' || status === 'skipped') && <AppIcon icon="mdi:check-bold" fontSize="small" />}
    </Box>
  );
}

interface ItemProps {
  title: string;
  status: OnboardingStepStatus;
  isActive: boolean;
  onClick: () => void;
}

/** A step in the list beside the current one. */
export function ChecklistItem({ title, status, isActive, onClick }: ItemProps) {
  return (
    <ButtonBase
      onClick={onClick}
      aria-current={isActive ? 'step' : undefined}
      sx={{
        justifyContent: 'space-between',
        gap: 2,
        width: '100%',
        px: 2,
        py: 1.25,
        borderRadius: 1,
        textAlign: 'left',
        bgcolor: isActive ? 'common.white' : undefined,
        '&:hover, &.Mui-focusVisible': { bgcolor: 'common.white' },
      }}
    >
      <span>
        <Typography
          component="span"
          sx={{ display: 'block', fontWeight: 700, color: isActive ? 'primary.dark' : 'greyBase.40' }}
        >
          {title}
        </Typography>
        <Typography component="span" variant="body2" sx={{ color: 'text.secondary' }}>
          1 min
        </Typography>
      </span>
      <StatusIndicator status={status} />
    </ButtonBase>
  );
}

export const ChecklistItemSkeleton = () => (
  <Stack
    direction="row"
    sx={{ justifyContent: 'space-between', alignItems: 'center', gap: 2, px: 2, py: 1.25 }}
  >
    <div>
      <Skeleton width={240} height={28} sx={{ maxWidth: '100%' }} />
      <Skeleton width={40} height={18} />
    </div>
    <Skeleton variant="circular" width={32} height={32} />
  </Stack>
);

interface TrackerProps {
  title: string;
  status: OnboardingStepStatus;
  /** Percentage of completed steps; undefined while unknown. */
  progress?: number;
  /** Reloads the progress; given only if it couldn't be read. */
  onRetry?: () => void;
}

/** The current step with the progress, in place of the list in narrow windows. */
export function MiniProgressTracker({ title, status, progress, onRetry }: TrackerProps) {
  return (
    <Stack sx={{ gap: 1, p: 2, borderRadius: { sm: 2 }, bgcolor: 'common.white' }}>
      <Stack direction="row" sx={{ gap: 1.5, alignItems: 'center' }}>
        <StatusIndicator status={status} />
        <Typography sx={{ flex: 1, fontWeight: 700, color: 'primary.dark' }}>{title}</Typography>
        {progress !== undefined && <Typography sx={{ color: 'text.secondary' }}>{progress}%</Typography>}
      </Stack>
      {progress !== undefined && <OnboardingProgressBar progress={progress} />}
      {onRetry && (
        <Stack direction="row" sx={{ justifyContent: 'space-between', alignItems: 'center' }}>
          <Typography variant="body2">Your progress couldn't be loaded.</Typography>
          <Button size="small" onClick={onRetry}>
            Try again
          </Button>
        </Stack>
      )}
    </Stack>
  );
}
