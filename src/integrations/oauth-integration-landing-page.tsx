import { Box, Button, CircularProgress, MenuItem, Paper, Stack, TextField, Typography } from '@mui/material';
import { useState } from 'react';
import { Link, useLocation, useSearchParams } from 'react-router';
import { useQueryAccountDetails } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { Page } from '../core/page.tsx';
import type { Team } from '../core/records.ts';
import { isSignedIn } from '../core/session.ts';
import { findTeamById, useTeams } from '../core/teams.tsx';
import { ContactLine, TermsPrivacyFooter } from '../sign-in/login.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { useConnect, useDisconnect } from './connect.ts';
import { findPart } from './integration-catalog.ts';
import { IntegrationLogo } from './integration-logo.tsx';
import { useTeamIntegrations } from './team-integrations.ts';

interface Props {
  integrationKey: 'zoomVideo' | 'zoomPhone';
}

/** Page on which people who come from Zoom connect it to one of their teams, or disconnect it. */
export function OAuthIntegrationLandingPage({ integrationKey }: Props) {
  const part = findPart(integrationKey)!;
  const name = `Tolv for ${part.integration}`;
  return (
    <Page title={`${name} - Noterra Integration`}>
      <Stack sx={{ width: '100%', maxWidth: 600, gap: 3 }}>
        <Paper variant="outlined" sx={{ p: { xs: 3, sm: 4 } }}>
          <Stack sx={{ gap: 2, textAlign: 'center' }}>
            <Box sx={{ mx: 'auto' }}>
              <IntegrationLogo name={part.integration} size={96} />
            </Box>
            <Typography variant="h1">{name}</Typography>
            <Typography>
              Modernize workflows with Zoom's trusted collaboration tools: including video meetings, team
              chat, VoIP phone, webinars, whiteboard and contact center.
            </Typography>
            <Typography color="textSecondary">
              Eliminate manual note-taking with Noterra. Record meetings, generate transcripts, note summaries
              and automatically update your ATS. Noterra provides the tools needed to make your life as a
              recruiter easier. Fully customizable and tailored to your needs.
            </Typography>
            {isSignedIn() ? <TeamSection integrationKey={integrationKey} name={name} /> : <SignInSection />}
            <Button component={Link} to={appRoutes.dashboard}>
              Open Noterra
            </Button>
          </Stack>
        </Paper>
        <TermsPrivacyFooter color="text.secondary" dotColor="text.secondary" />
      </Stack>
    </Page>
  );
}

function SignInSection() {
  const { pathname } = useLocation();
  return (
    <>
      <Button
        component={Link}
        to={`${appRoutes.login}?${new URLSearchParams({ returnUrl: pathname })}`}
        variant="contained"
        sx={{ textTransform: 'none' }}
      >
        Sign into Noterra
      </Button>
      <ContactLine />
    </>
  );
}

const Spinner = () => <CircularProgress aria-label="Loading" sx={{ mx: 'auto' }} />;

function TeamSection(props: Props & { name: string }) {
  const { data: account, isLoading } = useQueryAccountDetails();
  const teams = useTeams({ enabled: Boolean(account) });
  if (isLoading || teams.isLoading) return <Spinner />;
  if (!account) return <SignInSection />;
  if (teams.isLoadingError) {
    return <NotLoaded message="Your teams couldn't be loaded." onRetry={teams.refetch} />;
  }
  if (!teams.data?.length) {
    return (
      <Typography sx={{ color: 'error.dark' }}>
        This account does not have any teams. A team is required to connect.
      </Typography>
    );
  }
  return <ConnectTeam {...props} teams={teams.data} />;
}

function ConnectTeam({ integrationKey, name, teams }: Props & { name: string; teams: Team[] }) {
  const part = findPart(integrationKey)!;
  const [query, setQuery] = useSearchParams();
  // The consent page leads back to this address, and so to the same team.
  const [teamId, setTeamId] = useState(() => (findTeamById(query.get('team'), teams) ?? teams[0]!).$id);
  const choose = (id: string) => {
    setTeamId(id);
    setQuery({ team: id }, { replace: true });
  };
  const { data: integrations, isLoadingError, refetch } = useTeamIntegrations({ teamId });
  const { connect, isPending: isConnecting } = useConnect();
  const disconnect = useDisconnect();
  const isConnected = integrations?.[integrationKey]?.connected;
  return (
    <Stack sx={{ gap: 2, textAlign: 'left', '& .MuiButton-root': { textTransform: 'none' } }}>
      <TextField select label="Select a Team" value={teamId} onChange={({ target }) => choose(target.value)}>
        {teams.map((team) => (
          <MenuItem key={team.$id} value={team.$id}>
            {team.name}
          </MenuItem>
        ))}
      </TextField>
      {isLoadingError && <NotLoaded message="The integration couldn't be loaded." onRetry={refetch} />}
      {!integrations && !isLoadingError && <Spinner />}
      {integrations && isConnected && (
        <LoadingButton
          variant="outlined"
          color="error"
          loading={disconnect.isPending}
          onClick={() => disconnect.mutate({ teamId, type: integrationKey })}
        >
          Disconnect {name}
        </LoadingButton>
      )}
      {integrations && !isConnected && (
        <LoadingButton
          variant="contained"
          loading={isConnecting}
          onClick={() => connect({ teamId, part, values: {} })}
        >
          Connect {name}
        </LoadingButton>
      )}
    </Stack>
  );
}
