import { Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { calendarKeys } from '../../integrations/integration-catalog.ts';
import { offeredIntegrations } from '../../integrations/offered-integrations.ts';
import { useTeamIntegrations } from '../../integrations/team-integrations.ts';
import { useConfigIntegration } from '../../integrations/use-config-integration.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { IntegrationCard } from './integration-card.tsx';
import { NextButton, OnboardingStepSkeleton, SkipButton, StepCard, type StepProps } from './step-card.tsx';

const DESCRIPTIONS: Record<string, string> = {
  googleCalendar:
    'Allow Noterra to access your Google Calendar so it can find your meetings, join video calls, and capture everything for you.',
  microsoftOutlook:
    'Let Noterra sync with your Outlook calendar to automatically find and track meetings, join calls, and push notes to your ATS.',
};

const BENEFIT = (
  <Typography>
    By syncing your calendar, Noterra's AI notetaker can auto-join your meetings, capture notes and follow-ups
    and automatically update your ATS. This keeps your recruiting workflow smooth and fully automated.
  </Typography>
);

interface Props extends StepProps {
  teamId: string;
}

/** The step that connects a calendar and then sets it up. */
export function CalendarConnection({ teamId, completeStep, skipStep }: Props) {
  const { data, isPending, isLoadingError, refetch } = useTeamIntegrations({ teamId });
  const [isSettingUp, setIsSettingUp] = useState(false);
  const calendars = offeredIntegrations(data).filter(({ parts }) => calendarKeys.includes(parts[0].key));
  const connected = calendars.find(({ states }) => states[0].connected);
  // Read ahead for the second part of the step.
  const { methods, flags, content, save, isSaving } = useConfigIntegration({
    teamId,
    integrationType: connected?.parts[0].key,
  });
  if (isPending) return <OnboardingStepSkeleton />;

  if (connected && isSettingUp) {
    return (
      <FormProvider
        methods={methods}
        onSubmit={(values) => save(values, completeStep)}
        style={{ display: 'contents' }}
      >
        <StepCard
          title={`${connected.name} Configuration`}
          description={BENEFIT}
          actions={
            <>
              <LoadingButton type="submit" variant="contained" fullWidth disabled={!flags} loading={isSaving}>
                Next
              </LoadingButton>
              <SkipButton onClick={completeStep} />
            </>
          }
        >
          {content}
        </StepCard>
      </FormProvider>
    );
  }
  return (
    <StepCard
      title="Calendar Integration"
      description={BENEFIT}
      actions={
        <>
          <NextButton disabled={!connected} onClick={() => setIsSettingUp(true)}>
            Next
          </NextButton>
          <SkipButton onClick={skipStep} />
        </>
      }
    >
      {isLoadingError && <NotLoaded message="The calendars couldn't be loaded." onRetry={refetch} />}
      <Stack sx={{ gap: 2.5 }}>
        {calendars.map((calendar) => (
          <IntegrationCard
            key={calendar.name}
            teamId={teamId}
            integration={calendar}
            description={DESCRIPTIONS[calendar.parts[0].key]}
          />
        ))}
      </Stack>
    </StepCard>
  );
}
