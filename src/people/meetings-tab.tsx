import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import Skeleton from '@mui/material/Skeleton';
import Stack from '@mui/material/Stack';
import Table from '@mui/material/Table';
import TableBody from '@mui/material/TableBody';
import TableCell from '@mui/material/TableCell';
import TableHead from '@mui/material/TableHead';
import TableRow from '@mui/material/TableRow';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { Link } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { MeetingLinkWithTooltip } from '../meetings/meeting-link.tsx';
import { MeetingStatusChips } from '../meetings/meeting-status-chips.tsx';
import { type Meeting, useMeetings } from '../meetings/meetings.ts';
import { MEMBER_OPTIONS_LIMIT } from '../members/member-options.ts';
import { useListTeamMembers } from '../members/team-members.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { getPaddedDate, getTimeOfDay } from '../ui/dates.ts';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { NULL_DISPLAY_VALUE } from '../ui/text.ts';
import { groupMeetings, type MeetingGroup } from './group-meetings.ts';

const MEETING_PAGE_LIMIT = 20;
const PLACEHOLDERS = 5;

const FROM_SM = { display: { xs: 'none', sm: 'table-cell' } };
const FROM_MD = { display: { xs: 'none', md: 'table-cell' } };

const COLUMNS = [
  { label: 'Meeting Details', sx: { width: { xs: '85%', sm: '65%', md: '50%' } } },
  { label: 'Duration', sx: { width: '20%', ...FROM_MD } },
  { label: 'Owner', sx: { width: '20%', ...FROM_SM } },
  { label: '', sx: { width: { xs: '15%', md: '10%' } } },
];

const TABLE = {
  tableLayout: 'fixed',
  '& td, & th': { px: { xs: 1, sm: 2 }, py: 1.5 },
  '& tbody > tr > td': { borderBottom: 1, borderColor: 'divider' },
} as const;

interface Props {
  teamId: string;
  personId: string;
}

/** Every talk with a person, the newest first. */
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
    () => groupMeetings(data?.pages.flatMap((page) => page.data.meetings) ?? []),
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
            <TableRow>
              {COLUMNS.map(({ label, sx }) => (
                <TableCell key={label} sx={{ ...sx, color: 'text.secondary', fontWeight: 600 }}>
                  {label}
                </TableCell>
              ))}
            </TableRow>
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
  const { data: members } = useListTeamMembers(teamId, 0, MEMBER_OPTIONS_LIMIT);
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

interface RowProps {
  meeting: Meeting;
  /** Unknown for somebody who has left the team. */
  owner: string | undefined;
  /** Stands before the name; its room is kept where there is none. */
  lead?: ReactNode;
  isNested?: boolean;
}

function MeetingRow({ meeting, owner, lead, isNested = false }: RowProps) {
  const { account } = useAccountContext();
  const { $id, teamId, description, startTime, deletionId } = meeting;
  return (
    <TableRow sx={isNested ? { bgcolor: '#F2ECE6' } : undefined}>
      <TableCell>
        <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
          <Box sx={{ width: isNested ? 56 : 32, flexShrink: 0 }}>{lead}</Box>
          <Box sx={{ minWidth: 0 }}>
            <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
              <MeetingLinkWithTooltip
                teamId={teamId}
                meetingId={$id}
                meetingStatus={meeting.status}
                meetingName={description}
                meetingOwnerId={meeting.accountId}
                accountId={account?.$id}
                isDescriptionGenerated={meeting.isDescriptionGenerated}
              />
              {deletionId && (
                <Tooltip title="This meeting is scheduled for deletion">
                  <Box
                    role="img"
                    aria-label="This meeting is scheduled for deletion"
                    sx={{ width: 8, height: 8, flexShrink: 0, borderRadius: '50%', bgcolor: 'error.light' }}
                  />
                </Tooltip>
              )}
            </Stack>
            <Typography variant="caption" sx={{ color: 'text.secondary' }}>
              {getPaddedDate(startTime)} • {getTimeOfDay(startTime)}
            </Typography>
          </Box>
        </Stack>
      </TableCell>
      <TableCell sx={FROM_MD}>
        <MeetingStatusChips
          meetingStatus={meeting.status}
          duration={meeting.duration}
          activeSource={meeting.activeSource}
        />
      </TableCell>
      <TableCell sx={FROM_SM}>
        {owner ?? (
          <Box component="span" sx={{ color: 'text.disabled' }}>
            {NULL_DISPLAY_VALUE}
          </Box>
        )}
      </TableCell>
      <TableCell align="right">
        <IconButton
          component={Link}
          to={appRoutes.meetingHistory(teamId, $id)}
          aria-label={`Open ${description}`}
        >
          <AppIcon icon="ri:arrow-right-s-line" />
        </IconButton>
      </TableCell>
    </TableRow>
  );
}

const PlaceholderRows = () =>
  Array.from({ length: PLACEHOLDERS }, (_, index) => (
    <TableRow key={index} aria-hidden>
      {COLUMNS.map(({ label, sx }) => (
        <TableCell key={label} sx={{ ...sx, width: undefined }}>
          <Skeleton animation={false} width={label ? '70%' : 24} sx={{ my: 1, ml: label ? 0 : 'auto' }} />
        </TableCell>
      ))}
    </TableRow>
  ));

type PageListProps = Pick<
  ReturnType<typeof useMeetings>,
  'fetchNextPage' | 'isFetching' | 'isFetchNextPageError'
>;

/** Closes a list that goes on, and asks for its next page when it comes into view. */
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
      <TableCell colSpan={COLUMNS.length} align="center" sx={{ '&&': { border: 0, p: 0, height: '1px' } }}>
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
      <img
        src={`${import.meta.env.BASE_URL}static/illustrations/no-meetings.svg`}
        alt=""
        style={{ width: '100%' }}
      />
      <Typography sx={{ color: 'text.secondary' }}>No meetings found for this person.</Typography>
    </Stack>
  );
}
