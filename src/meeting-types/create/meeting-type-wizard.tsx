import { Box, Button, Card, CardActionArea, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useLocation, useNavigate, useParams } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { NoPermissionFallback } from '../../core/no-permission-fallback.tsx';
import { Page } from '../../core/page.tsx';
import { usePermissions } from '../../core/permissions.tsx';
import { AppIcon, type IconName } from '../../ui/app-icon.tsx';
import { Loading } from '../../ui/loading.tsx';
import { useGoBack } from '../../ui/use-go-back.ts';
import { useTrainingDataList } from '../content-library.ts';
import { CreateStep } from './create-step.tsx';

export type CreationMode = 'trainingData' | 'scratch' | 'jobDescription';

const MODES: { id: CreationMode; title: string; description: string; icon: IconName }[] = [
  {
    id: 'trainingData',
    title: 'From Content Library',
    description:
      'Generate a meeting type using your saved questions and follow-up templates from the Content Library.',
    icon: 'mdi:bookshelf',
  },
  {
    id: 'scratch',
    title: 'From Scratch',
    description: 'Start creating a meeting type from complete scratch independent of the training data.',
    icon: 'mdi:pencil-ruler',
  },
  {
    id: 'jobDescription',
    title: 'From Job Description',
    description: 'Create a meeting type tailored to a specific job’s responsibilities and needs.',
    icon: 'mdi:briefcase-outline',
  },
];

/** The two steps that make a meeting type: the choice of a starting point, then the name. */
export function MeetingTypeWizard() {
  const { teamId = '' } = useParams();
  const { hasScope, isLoading } = usePermissions();
  const [mode, setMode] = useState<CreationMode>();
  if (!isLoading && !hasScope('meeting-types.edit')) return <NoPermissionFallback />;
  return (
    <Page title="Create Meeting Type">
      <Box sx={{ maxWidth: 1100, mx: 'auto', p: { xs: 2, md: 4 } }}>
        {mode ? (
          <CreateStep teamId={teamId} mode={mode} onBack={() => setMode(undefined)} />
        ) : (
          <ModeChoice teamId={teamId} onChoose={setMode} />
        )}
      </Box>
    </Page>
  );
}

function ModeChoice({ teamId, onChoose }: { teamId: string; onChoose: (mode: CreationMode) => void }) {
  const navigate = useNavigate();
  const goBack = useGoBack();
  // Without an earlier page in the history there is nowhere to go back to.
  const isFirst = useLocation().key === 'default';
  const {
    data: libraries = [],
    isFetching,
    isFetchedAfterMount,
  } = useTrainingDataList(teamId, { refetchOnMount: 'always' });
  const offered = MODES.filter(({ id }) => id !== 'trainingData' || libraries.length > 0);
  return (
    <>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', gap: 1, mb: 3 }}>
        <Typography variant="h2" component="h1">
          Create a Meeting Type
        </Typography>
        <Button
          size="small"
          color="grey"
          startIcon={<AppIcon icon="mdi:close" />}
          onClick={() => (isFirst ? navigate(appRoutes.settings.meetingTypes(teamId)) : goBack())}
        >
          Close
        </Button>
      </Stack>
      {/*
       * Waits for the library, since a card that appears later would push the others from under the pointer.
       */}
      {isFetching && !isFetchedAfterMount ? (
        <Loading sx={{ my: 12 }} />
      ) : (
        <Box
          sx={{
            display: 'grid',
            gap: 2,
            gridTemplateColumns: 'repeat(auto-fit, minmax(min(280px, 100%), 1fr))',
          }}
        >
          {offered.map((mode) => (
            <MeetingTypeCard key={mode.id} {...mode} onClick={() => onChoose(mode.id)} />
          ))}
        </Box>
      )}
    </>
  );
}

interface CardProps {
  title: string;
  description: string;
  icon: IconName;
  onClick: () => void;
}

function MeetingTypeCard({ title, description, icon, onClick }: CardProps) {
  return (
    <Card>
      <CardActionArea
        onClick={onClick}
        // Aligned at the top, so that the pictures of all cards stand in one line.
        sx={{ display: 'flex', alignItems: 'flex-start', justifyContent: 'center', height: '100%', p: 3 }}
      >
        <Stack sx={{ alignItems: 'center', gap: 1.5, textAlign: 'center' }}>
          <Box
            sx={{
              display: 'grid',
              placeItems: 'center',
              width: 96,
              height: 96,
              borderRadius: '50%',
              bgcolor: 'purpleBase.98',
              color: 'primary.main',
            }}
          >
            <AppIcon icon={icon} width={48} height={48} />
          </Box>
          <Typography variant="h3" component="h2">
            {title}
          </Typography>
          <Typography color="textSecondary">{description}</Typography>
        </Stack>
      </CardActionArea>
    </Card>
  );
}
