import { Box, Button, Stack, Typography } from '@mui/material';
import { useEffect, useEffectEvent, useState } from 'react';
import { useForm } from 'react-hook-form';
import { useNavigate, useSearchParams } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { Page } from '../../core/page.tsx';
import { useMeetingTypes, useSuggestedMeetingType } from '../../meeting-types/meeting-types.ts';
import { PersonalMeetingTypeChip } from '../../meeting-types/personal-meeting-type-chip.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { RHFRadioGroup } from '../../ui/form/rhf-radio-group.tsx';
import { StartCard, StartSpinner, StepsIndicator } from './start-card.tsx';

const TITLE = 'Start Meeting - Step 2';
const SECONDS = 15;
const GENERAL = { label: 'General', value: '', scope: 'team' };

/** Chooses the meeting's type, and goes on by itself with the one that fits best. */
export function StartTypeChoice() {
  const [query] = useSearchParams();
  const navigate = useNavigate();
  const teamId = query.get('teamId');
  const suggestion = useSuggestedMeetingType(teamId, query.get('description'));
  const { data: types = [] } = useMeetingTypes(teamId ?? undefined);
  const preselected = suggestion.data?.$id ?? types.find((type) => type.default)?.$id ?? GENERAL.value;
  const methods = useForm({ values: { meetingTypeId: preselected } });
  const [secondsLeft, setSecondsLeft] = useState(SECONDS);

  const advance = ({ meetingTypeId }: { meetingTypeId: string }) => {
    const completed = new URLSearchParams(query);
    completed.set('meetingTypeId', meetingTypeId);
    navigate(`${appRoutes.startMeetingStep('3')}?${completed}`, { replace: true });
  };
  const advanceByItself = useEffectEvent(() => advance(methods.getValues()));
  useEffect(() => {
    const timer = setInterval(() => setSecondsLeft((seconds) => seconds - 1), 1000);
    return () => clearInterval(timer);
  }, []);
  const isOver = secondsLeft < 0;
  useEffect(() => {
    if (isOver) advanceByItself();
  }, [isOver]);

  // Without a team or a name the types aren't read, so there is nothing to wait for.
  if (suggestion.isLoading) {
    return (
      <Page title={TITLE}>
        <StartSpinner />
      </Page>
    );
  }
  const options = [
    GENERAL,
    ...types.map(({ $id, name, scope }) => ({ label: name, value: $id, scope: String(scope) })),
  ];
  const shownSeconds = String(Math.max(secondsLeft, 0)).padStart(2, '0');
  return (
    <Page title={TITLE}>
      <StartCard>
        <Typography variant="h2" component="h1">
          Select a Meeting Type
        </Typography>
        <Typography>
          We have selected a meeting type for you based on your activity. You can change it in 15 seconds, or
          the meeting will start with that type.
        </Typography>
        <Typography color="text.secondary">
          No worries if you're not sure, you can always change it after the call. We'll fix things for you.
        </Typography>
        <StepsIndicator step={2} count={2} />
        <FormProvider methods={methods} onSubmit={advance}>
          <Box sx={{ maxHeight: 250, overflowY: 'auto', mb: 2 }}>
            <RHFRadioGroup
              name="meetingTypeId"
              aria-label="Meeting Type"
              options={options}
              renderOptionEndAdorment={({ scope }) => scope === 'account' && <PersonalMeetingTypeChip />}
            />
          </Box>
          <Stack direction="row" sx={{ justifyContent: 'flex-end', gap: 1 }}>
            <Button
              variant="outlined"
              color="grey"
              onClick={() => navigate(`${appRoutes.startMeetingStep('1')}?${query}`, { replace: true })}
            >
              Back
            </Button>
            <Button type="submit" variant="contained">
              Start Meeting (0:{shownSeconds})
            </Button>
          </Stack>
        </FormProvider>
      </StartCard>
    </Page>
  );
}
