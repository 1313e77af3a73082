import { Button, Divider, Stack, Typography } from '@mui/material';
import { Navigate, useLocation, useNavigate, useParams } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { Page } from '../../core/page.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';

/** Confirmation after the content library was saved. Opened in any other way, it leads to the dashboard. */
export function TrainingDataComplete() {
  const { teamId = '' } = useParams();
  const { state } = useLocation();
  const navigate = useNavigate();
  if (state?.fromTrainingDataFlow !== true) return <Navigate to={appRoutes.dashboard} replace />;
  return (
    <Page title="Training Data Complete">
      <Stack sx={{ gap: 2, maxWidth: 480, mx: 'auto', py: { xs: 4, md: 10 }, px: 2, alignItems: 'center' }}>
        <AppIcon icon="mdi:information" width={60} height={60} sx={{ color: 'info.main' }} />
        <Typography variant="h2" component="h1">
          Your Data is Saved!
        </Typography>
        <Typography align="center" color="textSecondary">
          Your training data has been successfully saved. You can update the training data any time. Would you
          like to proceed with setting up your meeting type now?
        </Typography>
        <Divider flexItem />
        <Stack direction="row" sx={{ gap: 1, width: '100%' }}>
          <Button
            fullWidth
            size="small"
            variant="outlined"
            color="grey"
            onClick={() => navigate(appRoutes.settings.start(teamId))}
          >
            Skip for Now
          </Button>
          <Button
            fullWidth
            size="small"
            variant="contained"
            onClick={() => navigate(appRoutes.createMeetingType(teamId))}
          >
            Yes, Continue
          </Button>
        </Stack>
      </Stack>
    </Page>
  );
}
