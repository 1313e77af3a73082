import { Button, Stack, Typography } from '@mui/material';
import { useEffect, useEffectEvent, useRef } from 'react';
import { Navigate, Route, Routes, useNavigate, useSearchParams } from 'react-router';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { isRefusedForGood } from '../../core/api/errors.ts';
import { appRoutes } from '../../core/app-routes.ts';
import { NoTeam } from '../../core/no-team.tsx';
import { Page } from '../../core/page.tsx';
import { useTeamStore } from '../../core/selected-team.ts';
import { desktopPreferencesActions, store } from '../../core/store.ts';
import { useTeamsContext } from '../../core/teams.tsx';
import { useCreateMeeting } from '../../meetings/meetings.ts';
import { Logger } from '../../ui/logger.ts';
import { StartCard, StartSpinner } from './start-card.tsx';
import { Step1 } from './start-form.tsx';
import { getCreationQuery, isStartGoingOn } from './start-request.ts';
import { StartTypeChoice } from './start-type-choice.tsx';

/**
 * The steps from a request for a meeting to its live page. Each replaces the one before in the history, since stepping
 * back would make another meeting.
 */
export function StartMeeting() {
  const [query] = useSearchParams();
  const { teams, isInitialized } = useTeamsContext();
  useEffect(
    () => () => {
      // Recording at once is wanted for the meeting that is started here, not for later ones.
      setTimeout(() => {
        if (!isStartGoingOn()) store.dispatch(desktopPreferencesActions.setAutoStartRecording(false));
      });
    },
    [],
  );
  if (isInitialized && teams.length === 0) {
    return (
      <Page title="Start Meeting">
        <NoTeam />
      </Page>
    );
  }
  return (
    <Routes>
      <Route index element={<Entry />} />
      <Route path="1" element={<Step1 />} />
      <Route path="2" element={<StartTypeChoice />} />
      <Route path="3" element={<Creation />} />
      <Route path="*" element={<Navigate to={`${appRoutes.home}?${query}`} replace />} />
    </Routes>
  );
}

/** Runs once for each time that a step is opened, also where React opens it twice for a trial. */
function useOnce(isReady: boolean, run: () => void): void {
  const hasRun = useRef(false);
  const start = useEffectEvent(() => {
    if (hasRun.current) return;
    hasRun.current = true;
    run();
  });
  useEffect(() => {
    if (!isReady) return;
    const timer = setTimeout(start);
    return () => clearTimeout(timer);
  }, [isReady]);
}

/** Settles the team, the name and the linked record. */
function Entry() {
  const [query] = useSearchParams();
  const navigate = useNavigate();
  const { teams } = useTeamsContext();
  const { selectedTeam, setSelectedTeam } = useTeamStore();

  useOnce(teams.length > 0, async () => {
    const wanted = query.get('teamId');
    const named = wanted ? (teams.find(({ $id }) => $id === wanted) ?? teams[0]) : undefined;
    const team = named ?? selectedTeam ?? teams[0];
    if (!team) return;
    if (team !== selectedTeam) setSelectedTeam(team);
    try {
      const next = await getCreationQuery(query, team);
      navigate(`${appRoutes.startMeetingStep('3')}?${next}`, { replace: true });
    } catch (error) {
      Logger.error('step_0_routing_error', error);
    }
  });
  return (
    <Page title="Start Meeting">
      <StartSpinner />
    </Page>
  );
}

/** Makes the meeting and opens its live page. */
function Creation() {
  const [query] = useSearchParams();
  const navigate = useNavigate();
  const { mutate, error } = useCreateMeeting();
  const teamId = query.get('teamId');
  const description = query.get('description');

  const create = () => {
    if (!teamId || !description) return navigate(appRoutes.startMeeting, { replace: true });
    const joinUrl = query.get('joinUrl');
    mutate(
      {
        teamId,
        description,
        participants: query.getAll('participant'),
        phoneNumbers: query.getAll('phoneNumber'),
        meetingTypeId: query.get('meetingTypeId') ?? undefined,
        contactId: query.get('contactId') ?? undefined,
      },
      {
        onSuccess: ({ data: { meeting } }) => {
          const search = joinUrl ? `?${new URLSearchParams({ joinUrl })}` : '';
          // The dashboard is one step back, also for members who came by a link from outside.
          const isFirstPage = window.history.state?.idx === 0;
          if (isFirstPage) navigate(appRoutes.dashboard, { replace: true });
          navigate(appRoutes.meeting(teamId, meeting.$id) + search, { replace: !isFirstPage });
        },
      },
    );
  };
  useOnce(true, create);
  return (
    <Page title="Start Meeting">
      {error ? (
        <CreationFailed
          error={error}
          onRetry={create}
          onBack={() => navigate(appRoutes.dashboard, { replace: true })}
        />
      ) : (
        <StartSpinner />
      )}
    </Page>
  );
}

interface FailureProps {
  error: Error;
  onRetry: () => void;
  onBack: () => void;
}

function CreationFailed({ error, onRetry, onBack }: FailureProps) {
  const refusal = isRefusedForGood(error) ? formatErrorMessage(error) : undefined;
  return (
    <StartCard>
      <Stack sx={{ flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 2 }}>
        <Typography variant="h2">{refusal ? 'No meeting was started.' : 'Something went wrong.'}</Typography>
        <Typography color="text.secondary" sx={{ maxWidth: 480, textAlign: 'center' }}>
          {refusal ?? 'Please try again.'}
        </Typography>
        {!refusal && (
          <Button variant="contained" onClick={onRetry}>
            Retry
          </Button>
        )}
        <Button variant="text" onClick={onBack}>
          Back
        </Button>
      </Stack>
    </StartCard>
  );
}
