import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { OnboardingProgressBar } from '../ui/onboarding-progress-bar.tsx';

interface OnboardingMenuItemProps {
  teamId: string;
  progress: number;
  onClick: () => void;
}

export function OnboardingMenuItem({ teamId, progress, onClick }: OnboardingMenuItemProps) {
  return (
    <MenuItem component={Link} to={appRoutes.onboarding(teamId)} onClick={onClick} sx={{ display: 'block' }}>
      <Stack direction="row" sx={{ justifyContent: 'space-between', mb: 0.5 }}>
        <span>Complete Onboarding</span>
        <span>{progress}%</span>
      </Stack>
      <OnboardingProgressBar progress={progress} />
    </MenuItem>
  );
}
