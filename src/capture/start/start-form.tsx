import { yupResolver } from '@hookform/resolvers/yup';
import { Button, MenuItem, Stack, Typography } from '@mui/material';
import { useId, useState } from 'react';
import { useForm } from 'react-hook-form';
import { useNavigate, useSearchParams } from 'react-router';
import { object, string } from 'yup';
import { appRoutes } from '../../core/app-routes.ts';
import { Page } from '../../core/page.tsx';
import { useTeamStore } from '../../core/selected-team.ts';
import { useTeamsContext } from '../../core/teams.tsx';
import { LONGEST_MEETING_NAME } from '../../core/text-limits.ts';
import { useSuggestedMeetings } from '../../meetings/meetings.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { ContentPanel } from '../../ui/content-panel.tsx';
import { FormProvider } from '../../ui/form/form-provider.tsx';
import { RHFSelect } from '../../ui/form/rhf-select.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { hasVisibleText } from '../../ui/text.ts';
import { useHeldText } from '../../ui/typed-text/held-text.ts';
import { Banner } from './banner.tsx';
import { StartCard, StepsIndicator } from './start-card.tsx';
import { MeetingItem, SuggestedMeetingsModal } from './suggested-meetings-modal.tsx';

const schema = object({
  meetingName: string()
    .trim()
    .defined()
    .test('visible', 'Meeting name is required', (name) => hasVisibleText(name)),
  teamId: string().defined().required('Team is required'),
});

/** Form for the new meeting's name and team. Offers planned meetings that may be the same one. */
export function Step1() {
  const [query] = useSearchParams();
  const navigate = useNavigate();
  const { teams } = useTeamsContext();
  const selectedTeamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const [openedAt] = useState(() => new Date().toISOString());
  const nameId = useId();
  const teamLabelId = useId();

  const methods = useForm({
    defaultValues: {
      meetingName: query.get('description') ?? '',
      teamId: query.get('teamId') || selectedTeamId || '',
    },
    resolver: yupResolver(schema),
  });
  useHeldText(methods.formState.isDirty);
  const teamId = methods.watch('teamId');
  const meetingName = query.get('description') ?? undefined;
  const { data: suggested = [] } = useSuggestedMeetings({ teamId, meetingName, currentTime: openedAt });
  const [first] = suggested;

  const next = (form: { meetingName: string; teamId: string }) => {
    const completed = new URLSearchParams(query);
    completed.set('teamId', form.teamId);
    completed.set('description', form.meetingName);
    navigate(`${appRoutes.startMeetingStep('3')}?${completed}`, { replace: true });
  };
  return (
    <Page title="Start Meeting - Step 1">
      {first && teamId && <SuggestionsBanner teamId={teamId} meetings={suggested} />}
      <StartCard>
        <Typography variant="h2" component="h1">
          Start a Meeting
        </Typography>
        <Typography color="text.secondary">
          Provide a name or description for the meeting to get started.
        </Typography>
        {first && (
          <ContentPanel color="error">
            <MeetingItem teamId={first.teamId} meeting={first} />
          </ContentPanel>
        )}
        {query.get('integrationError') && (
          <ContentPanel color="warning" title="Integration Not Connected">
            <Typography variant="body2" sx={{ mb: 1 }}>
              Please connect integration to sync contacts with your meetings.
            </Typography>
            <Button
              variant="outlined"
              color="grey"
              size="small"
              onClick={() => navigate(appRoutes.settings.start(teamId))}
            >
              View Settings
            </Button>
          </ContentPanel>
        )}
        <StepsIndicator step={1} count={2} />
        <FormProvider methods={methods} onSubmit={next}>
          <Stack sx={{ gap: 2 }}>
            <div>
              <Typography
                component="label"
                htmlFor={nameId}
                sx={{ display: 'block', mb: 1, fontWeight: 600 }}
              >
                Call Name
              </Typography>
              <RHFTextField
                id={nameId}
                name="meetingName"
                placeholder="Give this meeting a unique name"
                slotProps={{ htmlInput: { maxLength: LONGEST_MEETING_NAME } }}
              />
            </div>
            <div>
              <Typography id={teamLabelId} sx={{ mb: 1, fontWeight: 600 }}>
                Team
              </Typography>
              <RHFSelect
                name="teamId"
                labelId={teamLabelId}
                placeholder="Select a team"
                disabled={teams.length <= 1}
              >
                {teams.map(({ $id, name }) => (
                  <MenuItem key={$id} value={$id}>
                    {name}
                  </MenuItem>
                ))}
              </RHFSelect>
            </div>
            <Stack direction="row" sx={{ justifyContent: 'flex-end', gap: 1 }}>
              <Button variant="outlined" color="grey" onClick={() => navigate(appRoutes.dashboard)}>
                Cancel
              </Button>
              <Button type="submit" variant="contained">
                Next
              </Button>
            </Stack>
          </Stack>
        </FormProvider>
      </StartCard>
    </Page>
  );
}

type SuggestionsProps = Pick<Parameters<typeof SuggestedMeetingsModal>[0], 'teamId' | 'meetings'>;

function SuggestionsBanner(props: SuggestionsProps) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <Banner sx={{ top: 72, textAlign: 'center' }}>
        <Button color="inherit" endIcon={<AppIcon icon="mdi:chevron-down" />} onClick={() => setIsOpen(true)}>
          Suggested Meetings
        </Button>
      </Banner>
      <SuggestedMeetingsModal open={isOpen} onClose={() => setIsOpen(false)} {...props} />
    </>
  );
}
