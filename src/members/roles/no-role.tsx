import { Button, Stack, Typography } from '@mui/material';
import { Link } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';

/** The role of the address was deleted, or never was. */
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
