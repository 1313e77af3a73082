import { Box, Button, Skeleton, Stack, Typography } from '@mui/material';
import { type ReactNode, useState } from 'react';
import { Link, useParams } from 'react-router';
import { isNotFound } from '../../core/api/errors.ts';
import { appRoutes } from '../../core/app-routes.ts';
import { VisibleMeetings } from '../../meetings/visible-meetings.tsx';
import { getLocalStorage } from '../../ui/local-storage.ts';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { type PageTab, TabSet } from '../../ui/tab-set.tsx';
import { useKeptTab } from '../../ui/use-kept-tab.ts';
import { useResponsive } from '../../ui/use-responsive.ts';
import { type Person, type PersonIds, useGetPersonById } from '../persons.ts';
import { EmailsDialog, PhoneNumbersDialog } from './contact-dialogs.tsx';
import { ContactInfoTab, type ContactListName, ContactPanel, ContactPanelSkeleton } from './contact-info.tsx';
import { DetailsTab } from './details-tab.tsx';
import { MeetingsTab } from './meetings-tab.tsx';
import { ProfileHeader, ProfileHeaderSkeleton } from './profile-header.tsx';

export function PersonProfile() {
  const { teamId = '', personId = '' } = useParams();
  return <PersonPage key={personId} teamId={teamId} personId={personId} />;
}

function PersonPage({ teamId, personId }: PersonIds) {
  const {
    data: person,
    error,
    refetch,
  } = useGetPersonById({ teamId, personId }, { refetchOnMount: 'always', gcTime: 0 });
  const [editedList, setEditedList] = useState<ContactListName>();
  if (person) {
    const contacts = { person, onEdit: setEditedList };
    const dialog = { teamId, person, onClose: () => setEditedList(undefined) };
    return (
      <>
        <ProfileHeader teamId={teamId} person={person} />
        <Columns side={<ContactPanel {...contacts} />}>
          <TabControl teamId={teamId} person={person} contacts={<ContactInfoTab {...contacts} />} />
        </Columns>
        {editedList === 'emails' && <EmailsDialog {...dialog} />}
        {editedList === 'phoneNumbers' && <PhoneNumbersDialog {...dialog} />}
      </>
    );
  }
  if (error) return <PersonNotLoaded teamId={teamId} error={error} onRetry={refetch} />;
  return (
    <>
      <ProfileHeaderSkeleton teamId={teamId} />
      <Columns side={<ContactPanelSkeleton />}>
        <TabControlSkeleton />
      </Columns>
    </>
  );
}

/** Page layout with a side column, which only wide windows have. */
function Columns({ side, children }: { side: ReactNode; children: ReactNode }) {
  const isWide = useResponsive('up', 'lg');
  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns: { xs: 'minmax(0, 1fr)', lg: 'minmax(0, 4fr) minmax(0, 8fr)' },
        alignItems: 'start',
        gap: 3,
        p: { xs: 2, md: 3 },
      }}
    >
      {isWide && side}
      {children}
    </Box>
  );
}

/**
 * Local storage key that shows the team's fields. The interface has no switch for it yet; teams are told how
 * to set it.
 */
const SHOWS_FIELDS = 'showPersonRecords';

interface TabControlProps {
  teamId: string;
  person: Person;
  /** Contact details, a tab in windows that are too narrow for the side column. */
  contacts: ReactNode;
}

function TabControl({ teamId, person, contacts }: TabControlProps) {
  const isWide = useResponsive('up', 'lg');
  const [selected, select] = useKeptTab('person-profile-tab');
  const tabs: (PageTab | false)[] = [
    !isWide && { index: 0, label: 'Contact Info', content: contacts },
    {
      index: 1,
      label: 'Meetings',
      content: (
        <VisibleMeetings>
          <MeetingsTab teamId={teamId} personId={person.$id} />
        </VisibleMeetings>
      ),
    },
    getLocalStorage<unknown>(SHOWS_FIELDS) === true && {
      index: 2,
      label: 'Details',
      content: <DetailsTab teamId={teamId} person={person} />,
    },
  ];
  return (
    <TabSet
      id="person-record"
      label="person-record-tabs"
      tabs={tabs.filter((tab) => tab !== false)}
      selected={selected}
      onSelect={select}
    />
  );
}

function TabControlSkeleton() {
  return (
    <Stack sx={{ gap: 2 }}>
      <Stack direction="row" sx={{ gap: 2, pb: 1, borderBottom: 1, borderColor: 'divider' }}>
        <Skeleton width={100} height={32} />
        <Skeleton width={100} height={32} />
      </Stack>
      <Skeleton width={200} height={28} />
      {Array.from({ length: 8 }, (_, index) => (
        <Skeleton key={index} height={24} />
      ))}
    </Stack>
  );
}

function PersonNotLoaded({ teamId, error, onRetry }: { teamId: string; error: Error; onRetry: () => void }) {
  return (
    <Stack sx={{ alignItems: 'center', py: 8 }}>
      {isNotFound(error) ? (
        <Typography sx={{ mb: 2, color: 'text.secondary' }}>This person could not be found.</Typography>
      ) : (
        <NotLoaded message="This person couldn't be loaded." onRetry={onRetry} />
      )}
      <Button component={Link} to={appRoutes.people(teamId)} size="small">
        Back to people
      </Button>
    </Stack>
  );
}
