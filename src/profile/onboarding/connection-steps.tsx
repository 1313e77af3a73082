import { Box, InputAdornment, TextField, Typography } from '@mui/material';
import { type ReactNode, useState } from 'react';
import { findTeamPreference, useTeamPreferences } from '../../core/team-preferences.ts';
import { type OfferedIntegration, offeredIntegrations } from '../../integrations/offered-integrations.ts';
import { useTeamIntegrations } from '../../integrations/team-integrations.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { containsText } from '../../ui/text.ts';
import { IntegrationCard } from './integration-card.tsx';
import { NextButton, OnboardingStepSkeleton, SkipButton, StepCard, type StepProps } from './step-card.tsx';

interface Props extends StepProps {
  teamId: string;
}

interface Kind {
  category: 'voip' | 'tracking';
  title: string;
  /** Team preference that names the system which members are to connect. */
  preference: string;
  searchLabel: string;
  /** Systems shown before a search; by default all. */
  suggested?: string[];
  description: [instruction: string, benefit: string];
  preferredDescription: [instruction: string, benefit: string];
}

const ATS: Kind = {
  category: 'tracking',
  title: 'Connect your ATS',
  preference: 'onboardingAtsPreferred',
  searchLabel: 'Search for an ATS',
  suggested: ['Bullhorn', 'Crelate', 'JobAdder', 'Loxo'],
  description: [
    'Select your ATS from the list below.',
    'Noterra will automatically update meeting notes and other materials into the correct candidate or job records. No manual copy-paste needed.',
  ],
  preferredDescription: [
    'We have pre-selected your ATS based on your team setup. You can keep this choice or search for a different one if needed.',
    'Connecting your ATS allows Noterra to automatically update meeting notes and other materials into the correct candidate or job records. No manual copy-paste needed.',
  ],
};

const VOIP: Kind = {
  category: 'voip',
  title: 'Connect Your Calling System',
  preference: 'onboardingVoipPreferred',
  searchLabel: 'Search for your calling system',
  description: [
    'Connect the calling system you use to make & record calls.',
    'This helps Noterra automatically receive call recordings and process them as meetings in your account.',
  ],
  preferredDescription: [
    'We have pre-selected your calling system based on your team setup. You can keep this choice or search for a different one if needed.',
    'Connecting your calling system allows Noterra to automatically receive call recordings and process them as meetings in your account.',
  ],
};

export const ATSConnection = (props: Props) => <ConnectionStep kind={ATS} {...props} />;
export const VoipConnection = (props: Props) => <ConnectionStep kind={VOIP} {...props} />;

/** Whether a system is connected. If it has a team's and a member's part, the member's counts. */
const isConnected = ({ states }: OfferedIntegration) => states.at(-1)?.connected === true;

const named = (systems: OfferedIntegration[], text: string) =>
  systems.filter(({ name }) => containsText(name, text));

/** The step that offers the systems of one kind, or shows the connected ones. */
function ConnectionStep({ kind, teamId, completeStep, skipStep }: Props & { kind: Kind }) {
  const { data, isPending, isLoadingError, refetch } = useTeamIntegrations({ teamId });
  const { data: preferences } = useTeamPreferences({ teamId });
  const [search, setSearch] = useState('');
  if (isPending) return <OnboardingStepSkeleton />;

  const systems = offeredIntegrations(data).filter(({ category }) => category === kind.category);
  const connected = systems.filter(isConnected);
  const preferred = findTeamPreference(preferences, kind.preference);
  const isSearching = search.trim() !== '';
  const isPreferred = connected.length === 0 && !isSearching && Boolean(preferred);
  const isSuggested = connected.length === 0 && !isSearching && !preferred && kind.suggested !== undefined;

  let shown = named(systems, search.trim());
  if (connected.length > 0) shown = connected;
  else if (isPreferred) shown = named(systems, preferred ?? '');
  else if (isSuggested) shown = systems.filter(({ name }) => kind.suggested?.includes(name));

  const description = isPreferred ? kind.preferredDescription : kind.description;
  return (
    <StepCard
      title={kind.title}
      description={description.map((text) => <Typography key={text}>{text}</Typography>)}
      actions={
        <>
          <NextButton onClick={completeStep}>Next</NextButton>
          <SkipButton onClick={skipStep} />
        </>
      }
    >
      {connected.length === 0 && !isLoadingError && (
        <TextField
          fullWidth
          value={search}
          placeholder={kind.searchLabel}
          onChange={({ target }) => setSearch(target.value)}
          slotProps={{
            htmlInput: { 'aria-label': kind.searchLabel },
            input: {
              endAdornment: (
                <InputAdornment position="end">
                  <AppIcon icon="mdi:magnify" />
                </InputAdornment>
              ),
            },
          }}
        />
      )}
      {isSuggested && !isLoadingError && (
        <Typography variant="h4" component="h2">
          Suggested for You
        </Typography>
      )}
      {isLoadingError && <NotLoaded message="The integrations couldn't be loaded." onRetry={refetch} />}
      {shown.length === 0 && !isLoadingError && <Typography>No integrations available.</Typography>}
      <Cards>
        {shown.map((integration) => (
          <IntegrationCard key={integration.name} teamId={teamId} integration={integration} />
        ))}
      </Cards>
    </StepCard>
  );
}

const Cards = ({ children }: { children: ReactNode }) => (
  <Box
    sx={{
      display: 'grid',
      gridTemplateColumns: 'repeat(auto-fit, minmax(160px, 1fr))',
      gap: 2,
      maxHeight: { sm: 300 },
      overflowY: { sm: 'auto' },
      // Room for the marks that reach over the cards' upper edges.
      pt: 1.5,
      mt: -1.5,
    }}
  >
    {children}
  </Box>
);
