/*
 * Lists the submittals of a meeting, each with its own menu, and lets members create another.
 * Rights to the pages of the meeting's owner decide whether the list is read at all and whether
 * creating is allowed. The list then passes through loading, error, empty and filled states. On
 * return from a submittal, the matching row is scrolled into view.
 */
import { Box, Button, Divider, Paper, Stack, Typography } from '@mui/material';
import { Fragment } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { PERMISSION_TOOLTIP, usePermissions } from '../core/permissions.tsx';
import type { Meeting } from '../meetings/meeting.ts';
import { whyNotShared } from '../meetings/why-not-shared.ts';
import { getSharablePageScope } from '../sharing/page-tables.ts';
import { useGetSharablePage } from '../sharing/sharable-pages.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { Explained } from '../ui/explained.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { Loading } from '../ui/loading.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { OverflowToolTip } from '../ui/overflow-tooltip.tsx';
import submittal from './pictures/submittal.svg';
import { SharablePageMenu } from './sharable-page-menu.tsx';
import { useOpenSubmittal, useShownSubmittal } from './way-back.ts';

const PRIVATE =
  "You can't create submittals for a private meeting. To create a submittal, please change the meeting privacy setting first.";

/**
 * Used as a ref, so React calls it with the element once it is in the document and with null when
 * it goes. It is defined outside the component to stay the same function between renders; a new
 * one each time would scroll again on every render. With "nearest", a row that is already visible
 * doesn't move.
 */
const showElement = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'nearest' });

interface Props {
  meeting: Meeting;
  readOnly?: boolean;
}

/** The tab with the submittals that contain something of the meeting. */
export function SharablePageTab({ meeting, readOnly = false }: Props) {
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const open = useOpenSubmittal();
  // Both rights are judged by the meeting's owner, whereas the menu of a row goes by the owner of
  // that page. A member may therefore be refused to create here and still be able to edit a page
  // of their own.
  const scope = (action: 'view' | 'edit') => getSharablePageScope(action, meeting.accountId, account?.$id);
  const mayView = hasScope(scope('view'));
  const list = useMeetingSubmittals(meeting);
  const shown = useShownSubmittal();

  const isForbidden = readOnly || !hasScope(scope('edit'));
  // The first reason that applies wins. For a private meeting seen by a member without the right
  // to edit, the tooltip speaks of permission, as changing the privacy wouldn't be enough.
  // Undefined leaves both create buttons enabled.
  const refusal = isForbidden ? PERMISSION_TOOLTIP : meeting.private ? PRIVATE : whyNotShared(meeting);
  // There is no submittal id to hand over yet, unlike when the menu opens an existing one.
  const create = () =>
    open(
      `${appRoutes.sharablePage(meeting.teamId)}?${new URLSearchParams({ referenceMeetingId: meeting.$id })}`,
    );
  // Undefined until a list has been read, which is different from an empty list: only the latter
  // shows the invitation to create one. A list that was read stays on screen even if a later fetch
  // fails, since the error shows only without it.
  const pages = list.data?.sharablePages;

  return (
    <Paper component="section" aria-label="Submittals" sx={{ p: 2 }}>
      <Stack
        direction="row"
        sx={{ alignItems: 'center', justifyContent: 'space-between', minHeight: 40, mb: 1 }}
      >
        <Typography variant="h3" component="h2">
          Submittals
        </Typography>
        {mayView && (
          <IconButtonTooltip
            title={refusal ?? 'Create a submittal'}
            aria-label="create submittal"
            disabled={refusal !== undefined}
            onClick={create}
          >
            <AppIcon icon="mdi:plus" />
          </IconButtonTooltip>
        )}
      </Stack>
      {!mayView && <NotAllowed />}
      {mayView && list.isLoading && <Loading sx={{ my: 3 }} />}
      {!pages && list.isError && (
        <NotLoaded message="The submittals couldn't be loaded." onRetry={list.refetch} />
      )}
      {pages?.length === 0 && (
        <Stack sx={{ alignItems: 'center', textAlign: 'center', gap: 2, py: 3 }}>
          <Typography color="textSecondary">
            This meeting doesnt have any shareable pages created yet.
          </Typography>
          <img src={submittal} alt="" width={70} height={70} />
          <Explained by={refusal ?? ''}>
            <Button
              variant="outlined"
              startIcon={<AppIcon icon="mdi:plus" />}
              disabled={refusal !== undefined}
              onClick={create}
            >
              Create
            </Button>
          </Explained>
        </Stack>
      )}
      {pages?.map((page, index) => (
        <Fragment key={page.$id}>
          <Stack
            component="article"
            aria-label={page.title}
            ref={shown === page.$id || (shown === '' && index === 0) ? showElement : undefined}
            direction="row"
            sx={{ alignItems: 'center', gap: 1.5, py: 1.5 }}
          >
            <img src={submittal} alt="" width={40} height={40} />
            <Box sx={{ flexGrow: 1, minWidth: 0 }}>
              <OverflowToolTip fontWeight={700} sx={{ width: 1 }}>
                {page.title}
              </OverflowToolTip>
              <Typography variant="body2" color="textSecondary">
                {page.datasources.length} {page.datasources.length === 1 ? 'item' : 'items'}
              </Typography>
            </Box>
            <SharablePageMenu {...{ meeting, page, readOnly }} />
          </Stack>
          <Divider />
        </Fragment>
      ))}
    </Paper>
  );
}

/** A meeting's submittals; only read for members who may see those of the meeting's owner. */
export function useMeetingSubmittals({ teamId, $id, accountId }: Meeting) {
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  // Without the right the request isn't sent, so there is neither data nor an error, and callers
  // have to check the right themselves to explain the gap, as the tab does.
  const enabled = hasScope(getSharablePageScope('view', accountId, account?.$id));
  return useGetSharablePage({ teamId, meetingId: $id, config: { enabled } });
}

/**
 * Can stand below the tab that uses it, because the tab's body runs only after the whole module
 * has been evaluated.
 */
const NotAllowed = () => (
  <Stack sx={{ alignItems: 'center', textAlign: 'center', gap: 0.5, py: 3, color: 'text.secondary' }}>
    <AppIcon icon="mdi:lock-outline" width={40} height={40} />
    <Typography>You don't have permission to view submittals for this meeting.</Typography>
    <Typography>Contact your admin for access.</Typography>
  </Stack>
);
