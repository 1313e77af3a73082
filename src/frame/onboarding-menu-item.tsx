import { MenuItem, Stack } from '@mui/material';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { OnboardingProgressBar } from '../ui/onboarding-progress-bar.tsx';

interface OnboardingMenuItemProps {
  teamId: string;
  /** Undefined until it is known. */
  progress?: number;
  onClick: () => void;
}

export function OnboardingMenuItem({ teamId, progress, onClick }: OnboardingMenuItemProps) {
  return (
    <MenuItem component={Link} to={appRoutes.onboarding(teamId)} onClick={onClick} sx={{ display: 'block' }}>
      <Stack direction="row" sx={{ justifyContent: 'space-between', mb: 0.5 }}>
        <span>Complete Onboarding</span>
        {progress !== undefined && <span>{progress}%</span>}
      </Stack>
      {progress !== undefined && <OnboardingProgressBar progress={progress} />}
    </MenuItem>
  );
}
