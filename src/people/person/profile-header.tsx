import { IconButton, Skeleton, Stack, Typography } from '@mui/material';
import { type ReactNode, useState } from 'react';
import { Link, useLocation } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { MemberAvatar } from '../../members/member-avatar.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { formatDate } from '../../ui/dates.ts';
import { useGoBack } from '../../ui/use-go-back.ts';
import { getPersonName, type Person } from '../persons.ts';
import { TypeChips } from '../type-chips.tsx';
import { MetaDataDialog } from './meta-data-dialog.tsx';

/** Cuts the longest names of linked records, which would push the page out of the window. */
const LONG_NAME = {
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 3,
  overflow: 'hidden',
} as const;

const GRID_LINE = 'rgba(163, 48, 228, 0.08) 1px, transparent 1px';

/** The strip at the top of a person's page, with the way back. */
function Banner({ teamId, picture, children }: { teamId: string; picture: ReactNode; children: ReactNode }) {
  return (
    <Stack
      component="header"
      direction="row"
      sx={{
        alignItems: 'center',
        gap: { xs: 1, sm: 2 },
        minHeight: 140,
        px: { xs: 1, sm: 2 },
        py: 1.5,
        borderBottom: 1,
        borderColor: 'divider',
        bgcolor: 'background.paper',
        backgroundImage: `linear-gradient(${GRID_LINE}), linear-gradient(90deg, ${GRID_LINE})`,
        backgroundSize: '28px 28px',
      }}
    >
      <BackButton teamId={teamId} />
      {picture}
      <Stack sx={{ gap: 0.75, minWidth: 0 }}>{children}</Stack>
    </Stack>
  );
}

/** Link to the list of persons. Members who came from there return to their place in it. */
function BackButton({ teamId }: { teamId: string }) {
  const { state } = useLocation();
  const goBack = useGoBack();
  const way = state?.isFromList ? { onClick: goBack } : { component: Link, to: appRoutes.people(teamId) };
  return (
    <IconButton aria-label="Back to people" {...way}>
      <AppIcon icon="mdi:arrow-left" />
    </IconButton>
  );
}

export function ProfileHeader({ teamId, person }: { teamId: string; person: Person }) {
  const [isEditing, setIsEditing] = useState(false);
  const name = getPersonName(person);
  return (
    <Banner
      teamId={teamId}
      picture={
        <MemberAvatar
          name={name || '-'}
          colorKey={`${person.firstName ?? ''}${person.lastName ?? ''}`}
          size={96}
        />
      }
    >
      <Stack direction="row" sx={{ alignItems: 'center', gap: 0.5 }}>
        <Typography variant="h2" component="h1" sx={{ overflowWrap: 'anywhere', ...LONG_NAME }}>
          {name || 'Unknown'}
        </Typography>
        <IconButton size="small" aria-label="Edit person" onClick={() => setIsEditing(true)}>
          <AppIcon icon="mdi:pencil-outline" />
        </IconButton>
      </Stack>
      <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 0.5 }}>
        <TypeChips types={person.tags ?? []} />
      </Stack>
      <Typography variant="body2" sx={{ color: 'text.secondary' }}>
        Last Update: {formatDate(person.$updatedAt)}
      </Typography>
      {isEditing && <MetaDataDialog teamId={teamId} person={person} onClose={() => setIsEditing(false)} />}
    </Banner>
  );
}

export const ProfileHeaderSkeleton = ({ teamId }: { teamId: string }) => (
  <Banner
    teamId={teamId}
    picture={<Skeleton variant="circular" width={96} height={96} sx={{ flexShrink: 0 }} />}
  >
    <Skeleton variant="rounded" width={200} height={32} />
    <Stack direction="row" sx={{ gap: 0.5 }}>
      <Skeleton variant="rounded" width={80} height={24} />
      <Skeleton variant="rounded" width={60} height={24} />
    </Stack>
    <Skeleton width={180} height={20} />
  </Banner>
);
