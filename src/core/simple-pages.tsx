import { Box, Button, Stack, Typography } from '@mui/material';
import { Link, Outlet } from 'react-router';
import { getIllustration } from '../ui/illustrations.ts';
import { appRoutes } from './app-routes.ts';
import { Logo } from './logo.tsx';
import { Page } from './page.tsx';

export function LogoOnlyLayout() {
  return (
    <Stack sx={{ minHeight: '100vh' }}>
      <Box component="header" sx={{ p: 3 }}>
        <Logo />
      </Box>
      <Box component="main" sx={{ flex: 1, display: 'grid', placeItems: 'center', p: 2 }}>
        <Outlet />
      </Box>
    </Stack>
  );
}

export function Page404() {
  return (
    <Page title="404 Page Not Found">
      <Stack spacing={3} sx={{ maxWidth: 480, alignItems: 'center', textAlign: 'center' }}>
        <Typography variant="h1">Sorry, page not found!</Typography>
        <Typography color="textSecondary">
          Sorry, we couldn’t find the page you’re looking for. Perhaps you’ve mistyped the URL? Be sure to
          check your spelling.
        </Typography>
        <Box component="img" alt="" src={getIllustration('illustration_404')} sx={{ height: 260 }} />
        <Button component={Link} to={appRoutes.home} size="large" variant="contained">
          Go Home
        </Button>
      </Stack>
    </Page>
  );
}
