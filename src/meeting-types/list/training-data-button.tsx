import { Button, Skeleton, Typography } from '@mui/material';
import { Link } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { useTrainingDataList } from '../content-library.ts';

/** Opens the team's content library, or creates the first one. */
export function TrainingDataButton({ teamId }: { teamId: string }) {
  const { data: libraries, isFetching, refetch } = useTrainingDataList(teamId, { refetchOnMount: 'always' });
  if (!libraries && isFetching) return <Skeleton variant="rounded" width={150} height={32} />;
  if (!libraries) {
    return (
      <Typography variant="body2" color="error">
        Error fetching training data
        <Button size="small" color="grey" onClick={() => refetch()}>
          Try again
        </Button>
      </Typography>
    );
  }
  const [library] = libraries;
  return (
    <Button
      size="small"
      variant="outlined"
      component={Link}
      to={library ? appRoutes.trainingData(teamId, library.$id) : appRoutes.trainingDataList(teamId)}
    >
      {library ? 'Add Training Data' : 'Add Content Library'}
    </Button>
  );
}
