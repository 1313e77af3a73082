import { Alert, Avatar, Box, Button, Divider, Link, Paper, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { Link as RouterLink, useSearchParams } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { Page } from '../core/page.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { Loading } from '../ui/loading.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { toWebAddress } from '../ui/web-address.ts';
import {
  type AccessRequest,
  describeScopes,
  findFault,
  type OAuthClient,
  readAccessRequest,
  useGetOAuthClient,
  usePostOAuthAuthorize,
} from './applications.ts';

/** Consent page, which asks the member whether an outside application may have the access that it wants. */
export function OAuthAuthorize() {
  const [query] = useSearchParams();
  const request = readAccessRequest(query);
  const fault = findFault(request);
  const { data: client, isLoadingError } = useGetOAuthClient(request.clientId, !fault);
  const error = fault ?? (isLoadingError ? 'Failed to load client information' : undefined);
  return (
    <Page title={error ? 'Authorization Error' : 'Authorize Application'}>
      <Paper variant="outlined" sx={{ maxWidth: 480, mx: 'auto', p: { xs: 3, sm: 4 } }}>
        {error && <ErrorDisplay message={error} />}
        {!error && !client && <Loading sx={{ my: 12 }} />}
        {!error && client && <Consent request={request} client={client} />}
      </Paper>
    </Page>
  );
}

const ErrorDisplay = ({ message }: { message: string }) => (
  <Stack sx={{ alignItems: 'center', gap: 2, textAlign: 'center' }}>
    <AppIcon icon="mdi:shield-alert-outline" sx={{ fontSize: 64, color: 'error.main' }} />
    <Typography variant="h2" component="h1" sx={{ color: 'error.main' }}>
      Authorization Error
    </Typography>
    <Alert severity="error" sx={{ width: '100%', minWidth: 0 }}>
      {message}
    </Alert>
    <Button component={RouterLink} to={appRoutes.dashboard}>
      Open Noterra
    </Button>
  </Stack>
);

function Consent({ request, client }: { request: AccessRequest; client: OAuthClient }) {
  const { account } = useAccountContext();
  const { mutate, isPending } = usePostOAuthAuthorize();
  const homePage = toWebAddress(client.client_uri);
  return (
    <Stack sx={{ gap: 2.5 }}>
      <Stack sx={{ alignItems: 'center', gap: 1, textAlign: 'center', overflowWrap: 'anywhere' }}>
        <Avatar
          src={toWebAddress(client.logo_uri)}
          alt={client.client_name}
          sx={{ width: 64, height: 64, fontSize: 28, bgcolor: 'primary.main' }}
        >
          {client.client_name?.charAt(0).toUpperCase()}
        </Avatar>
        <Typography variant="h2" component="h1">
          {client.client_name}
        </Typography>
        <Typography color="textSecondary">wants to access your account</Typography>
      </Stack>
      {account && (
        <Entry
          icon={<AppIcon icon="mdi:account-outline" />}
          name={account.name || account.email}
          text={account.email}
          isShaded
        />
      )}
      <Divider />
      <Typography sx={{ fontWeight: 600 }}>This application will be able to:</Typography>
      <Stack component="ul" sx={{ gap: 1.5, m: 0, p: 0, listStyle: 'none' }}>
        {describeScopes(request.scope).map(({ name, description }) => (
          <li key={name}>
            <Entry
              icon={<AppIcon icon="mdi:check" sx={{ color: 'success.dark' }} />}
              name={name}
              text={description}
            />
          </li>
        ))}
      </Stack>
      <Divider />
      <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 2 }}>
        <SteadyButton
          variant="outlined"
          disabled={isPending}
          onClick={() => mutate({ ...request, consent: 'deny' })}
        >
          Deny
        </SteadyButton>
        <SteadyButton
          variant="contained"
          disabled={isPending}
          onClick={() => mutate({ ...request, consent: 'approve' })}
        >
          {isPending ? 'Authorizing...' : 'Allow'}
        </SteadyButton>
      </Box>
      {homePage && (
        <Typography variant="body2" sx={{ textAlign: 'center', color: 'text.secondary' }}>
          By clicking Allow, you authorize this application to access your data as described above.{' '}
          <Link href={homePage} target="_blank" rel="noopener noreferrer">
            Learn more about {client.client_name}
          </Link>
        </Typography>
      )}
    </Stack>
  );
}

interface EntryProps {
  icon: ReactNode;
  name: string;
  text: string;
  isShaded?: boolean;
}

const Entry = ({ icon, name, text, isShaded }: EntryProps) => (
  <Stack
    direction="row"
    sx={{ gap: 1.5, ...(isShaded && { p: 2, borderRadius: 1, bgcolor: 'background.default' }) }}
  >
    {icon}
    <Box sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
      <Typography sx={{ fontWeight: 600 }}>{name}</Typography>
      <Typography variant="body2" color="textSecondary">
        {text}
      </Typography>
    </Box>
  </Stack>
);
