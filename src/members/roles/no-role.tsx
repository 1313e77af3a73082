import { Button, Stack, Typography } from '@mui/material';
import { Link } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';

/** Message for a role that was deleted or never existed. */
export function NoRole({ teamId }: { teamId: string }) {
  return (
    <Stack sx={{ alignItems: 'center', gap: 2, p: 6 }}>
      <Typography color="textSecondary">This role doesn't exist any more.</Typography>
      <Button
        component={Link}
        to={appRoutes.settings.roles(teamId)}
        variant="outlined"
        color="grey"
        size="small"
      >
        Back to the roles
      </Button>
    </Stack>
  );
}
