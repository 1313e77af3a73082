import {
  IconButton,
  Stack,
  Table,
  TableBody,
  TableCell,
  TableHead,
  TableRow,
  Tooltip,
  Typography,
} from '@mui/material';
import { useEffect, useMemo, useRef, useState } from 'react';
import { joinPages } from '../../core/api/paged-lists.ts';
import type { Meeting } from '../../meetings/meeting.ts';
import { useMeetings } from '../../meetings/meetings.ts';
import { useTeamMembers } from '../../members/team-members.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { getIllustration } from '../../ui/illustrations.ts';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { groupMeetings, type MeetingGroup } from './group-meetings.ts';
import { COLUMN_COUNT, HeadRow, MeetingRow, PlaceholderRows } from './person-meeting-row.tsx';

const MEETING_PAGE_LIMIT = 20;

const TABLE = {
  tableLayout: 'fixed',
  '& td, & th': { px: { xs: 1, sm: 2 }, py: 1.5 },
  '& tbody > tr > td': { borderBottom: 1, borderColor: 'divider' },
} as const;

interface Props {
  teamId: string;
  personId: string;
}

/** The tab with a person's meetings, newest first. */
export function MeetingsTab({ teamId, personId }: Props) {
  const list = useMeetings({
    teamId,
    limit: MEETING_PAGE_LIMIT,
    orderBy: 'dateDESC',
    personIds: [personId],
    config: { refetchOnMount: 'always' },
  });
  const { data, isPending, isLoadingError, refetch } = list;
  const groups = useMemo(
    () => groupMeetings(joinPages(data?.pages.map((page) => page.data.meetings) ?? [])),
    [data],
  );
  return (
    <section>
      <Typography variant="h4" component="h2" sx={{ mb: 1 }}>
        Meetings
      </Typography>
      {isLoadingError && <NotLoaded message="The meetings couldn't be loaded." onRetry={refetch} />}
      {data && groups.length === 0 && <NoMeetings />}
      {(isPending || groups.length > 0) && (
        <Table aria-label="Meetings" aria-busy={isPending} sx={TABLE}>
          <TableHead>
            <HeadRow />
          </TableHead>
          <TableBody>
            <GroupRows teamId={teamId} groups={groups} />
            {(isPending || list.isFetchingNextPage) && <PlaceholderRows />}
            {list.hasNextPage && <NextPage {...list} />}
          </TableBody>
        </Table>
      )}
    </section>
  );
}

function GroupRows({ teamId, groups }: { teamId: string; groups: MeetingGroup[] }) {
  const { data: members } = useTeamMembers(teamId);
  const [expanded, setExpanded] = useState<Record<string, boolean>>({});
  const ownerOf = ({ accountId }: Meeting) =>
    members?.memberships.find((membership) => membership.accountId === accountId)?.name;

  return groups.flatMap(({ key, primary, others }) => {
    const isExpanded = expanded[key] ?? false;
    const toggle = () => setExpanded({ ...expanded, [key]: !isExpanded });
    return [
      <MeetingRow
        key={primary.$id}
        meeting={primary}
        owner={ownerOf(primary)}
        lead={others.length > 0 && <ExpandButton isExpanded={isExpanded} onClick={toggle} />}
      />,
      ...(isExpanded ? others : []).map((meeting) => (
        <MeetingRow key={meeting.$id} meeting={meeting} owner={ownerOf(meeting)} isNested />
      )),
    ];
  });
}

function ExpandButton({ isExpanded, onClick }: { isExpanded: boolean; onClick: () => void }) {
  return (
    <Tooltip
      title="This meeting contains multiple note-taker instances. Expand to view each instance separately."
      placement="top"
      describeChild
    >
      <IconButton size="small" aria-label="Note-takers" aria-expanded={isExpanded} onClick={onClick}>
        <AppIcon
          icon="mdi:subdirectory-arrow-right"
          sx={{ transition: 'transform 0.2s', transform: isExpanded ? 'rotate(90deg)' : undefined }}
        />
      </IconButton>
    </Tooltip>
  );
}

type PageListProps = Pick<
  ReturnType<typeof useMeetings>,
  'fetchNextPage' | 'isFetching' | 'isFetchNextPageError'
>;

/** Last row of an unfinished list; loads the next page when it comes into view. */
function NextPage({ fetchNextPage, isFetching, isFetchNextPageError }: PageListProps) {
  const row = useRef<HTMLTableRowElement>(null);
  const [isInView, setIsInView] = useState(false);
  useEffect(() => {
    const observer = new IntersectionObserver(([entry]) => setIsInView(entry?.isIntersecting ?? false));
    observer.observe(row.current!);
    return () => observer.disconnect();
  }, []);
  // After a failure the member decides when to try again.
  const wantsMore = isInView && !isFetching && !isFetchNextPageError;
  useEffect(() => {
    if (wantsMore) fetchNextPage({ cancelRefetch: false });
  }, [wantsMore, fetchNextPage]);
  return (
    <TableRow ref={row}>
      <TableCell colSpan={COLUMN_COUNT} align="center" sx={{ '&&': { border: 0, p: 0, height: '1px' } }}>
        {isFetchNextPageError && (
          <LoadingButton size="small" loading={isFetching} onClick={() => fetchNextPage()}>
            The next meetings couldn't be loaded. Try again
          </LoadingButton>
        )}
      </TableCell>
    </TableRow>
  );
}

function NoMeetings() {
  return (
    <Stack sx={{ alignItems: 'center', gap: 2, py: 2 }}>
      <img src={getIllustration('no-meetings')} alt="" style={{ width: '100%' }} />
      <Typography sx={{ color: 'text.secondary' }}>No meetings found for this person.</Typography>
    </Stack>
  );
}
