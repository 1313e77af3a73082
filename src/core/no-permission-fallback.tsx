import { Button, Stack, Typography } from '@mui/material';
import { useNavigate } from 'react-router';
import { appRoutes } from './app-routes.ts';

interface NoPermissionFallbackProps {
  title?: string;
  message?: string;
}

/** Message in place of a page that the member's role doesn't allow. */
export function NoPermissionFallback({
  title = 'Access Restricted',
  message = "You don't have permission to access this page.",
}: NoPermissionFallbackProps) {
  const navigate = useNavigate();
  return (
    <Stack spacing={2} sx={{ alignItems: 'center', py: 8, px: 2, textAlign: 'center' }}>
      <Typography variant="h1" component="h2">
        {title}
      </Typography>
      <Typography color="textSecondary">{message}</Typography>
      <Button
        size="small"
        variant="outlined"
        color="grey"
        onClick={() => navigate(appRoutes.dashboard, { replace: true })}
      >
        Back To Dashboard
      </Button>
    </Stack>
  );
}
