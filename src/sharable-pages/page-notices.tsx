import { Box, Button, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { Page } from '../core/page.tsx';
import type { Meeting } from '../meetings/meeting.ts';
import { getIllustration } from '../ui/illustrations.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import linkExpired from './pictures/link-expired.svg';

interface NoticeProps {
  title: string;
  text: string;
  picture: string;
  /** Clients see the notice alone, members within the frame, which has the page's landmark. */
  isPublic?: boolean;
  children?: ReactNode;
}

function Notice({ title, text, picture, isPublic, children }: NoticeProps) {
  return (
    <Page title="Submittal">
      <Stack
        component={isPublic ? 'main' : 'div'}
        sx={{
          maxWidth: 480,
          minHeight: '100vh',
          mx: 'auto',
          p: 2,
          gap: 3,
          alignItems: 'center',
          justifyContent: 'center',
          textAlign: 'center',
        }}
      >
        <Typography variant="h1">{title}</Typography>
        <Typography color="textSecondary">{text}</Typography>
        <Box component="img" alt="" src={picture} sx={{ height: 260, maxWidth: 1 }} />
        {children}
      </Stack>
    </Page>
  );
}

/**
 * Message for a missing page. With `isPublic` it is for people outside the team and has no link into the
 * application.
 */
export function PageNotFound({ isPublic = false }: { isPublic?: boolean }) {
  const text = isPublic
    ? 'It may be expired or deleted. We recommend reaching out to the submittal owner for a new link'
    : 'Please check the url and try again later.';
  return (
    <Notice
      isPublic={isPublic}
      title="Sorry, Page Not found!"
      text={`Sorry, we could not find the submittal you are looking for. ${text}`}
      picture={getIllustration('illustration_404')}
    >
      {!isPublic && (
        <Button component={Link} to={appRoutes.home} size="large" variant="contained">
          Go Home
        </Button>
      )}
    </Notice>
  );
}

/** Message in place of the editor, so that nobody composes a submittal that can't be published. */
export const PageNotAllowed = ({ meeting, mayMakeOwn }: { meeting: Meeting; mayMakeOwn: boolean }) => (
  <Notice
    title={mayMakeOwn ? "This Meeting Isn't Yours" : 'Access Restricted'}
    text={
      mayMakeOwn
        ? "Your role lets you make submittals of your own meetings only. Ask the meeting's owner or a team admin to make this one."
        : "Your role doesn't let you make submittals. Ask a team admin to make this one."
    }
    picture={getIllustration('no-files')}
  >
    <Button
      component={Link}
      to={appRoutes.meetingHistory(meeting.teamId, meeting.$id)}
      size="large"
      variant="contained"
    >
      Back to the Meeting
    </Button>
  </Notice>
);

export const LinkExpired = () => (
  <Notice
    isPublic
    title="Sorry, Link has expired!"
    text="Unfortunately, this link has expired. Please contact the account owenr to get a new link."
    picture={linkExpired}
  />
);

/** Message for a page that couldn't be loaded, though it may exist. */
export const PageNotRead = ({ onRetry }: { onRetry: () => void }) => (
  <Box sx={{ pt: 16 }}>
    <NotLoaded message="The submittal couldn't be loaded." onRetry={onRetry} />
  </Box>
);
