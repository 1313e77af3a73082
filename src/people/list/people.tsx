import { Box, Card, Typography } from '@mui/material';
import { keepPreviousData } from '@tanstack/react-query';
import { useMemo } from 'react';
import { joinPages, LIST_READS, useListProgress } from '../../core/api/paged-lists.ts';
import { Page } from '../../core/page.tsx';
import { useTeamStore } from '../../core/selected-team.ts';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { NoRecords } from '../no-records.tsx';
import { PERSONS_PAGE_LIMIT, usePersons } from '../persons.ts';
import { usePeopleStore } from './people-store.ts';
import { PersonRecordsFilter } from './person-records-filter.tsx';
import { PersonRecordsListTable } from './person-records-list-table.tsx';

/** The page that lists everybody with whom the team has spoken. */
export function People() {
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  return <PeopleOfTeam key={teamId} teamId={teamId} />;
}

function PeopleOfTeam({ teamId }: { teamId: string | undefined }) {
  const { description, tag, orderBy } = usePeopleStore(({ filters }) => filters);
  const list = usePersons({
    teamId,
    limit: PERSONS_PAGE_LIMIT,
    orderBy,
    hint: description,
    tag,
    config: { ...LIST_READS, enabled: Boolean(teamId), placeholderData: keepPreviousData },
  });
  const { data, isPlaceholderData, isFetching } = list;
  const persons = useMemo(() => joinPages(data?.pages.map((page) => page.data.items) ?? []), [data]);
  const { onRetry, ...progress } = useListProgress(list);
  return (
    <Page title="People">
      <Box sx={{ px: { xs: 2, md: 3 }, py: 2 }}>
        <Typography variant="h2" component="h1">
          People
        </Typography>
        <Typography sx={{ mt: 0.5, color: 'text.secondary' }}>
          A unified record of every person your team has spoken with.
        </Typography>
        <Card sx={{ mt: 2 }}>
          <PersonRecordsFilter isFetching={isFetching} />
          {onRetry && <NotLoaded message="The persons couldn't be loaded." onRetry={onRetry} />}
          {data && persons.length === 0 && <NoRecords />}
          {!onRetry && (progress.isLoading || persons.length > 0) && (
            <PersonRecordsListTable
              {...progress}
              teamId={teamId ?? ''}
              personsList={persons}
              total={data?.pages[0]?.data.total ?? 0}
              isOutdated={isPlaceholderData}
            />
          )}
        </Card>
      </Box>
    </Page>
  );
}
