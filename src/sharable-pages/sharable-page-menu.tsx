/*
 * Offers the actions on one submittal: a share button beside a menu to view, edit, share and
 * delete it. Rights are worked out first and become a refusal text, which both disables an action
 * and explains why. Viewing and sharing each request a token for the page's reference id, while
 * editing goes to the editor's address.
 */
import { useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { useChange } from '../core/change.ts';
import { PERMISSION_TOOLTIP, usePermissions } from '../core/permissions.tsx';
import type { Meeting } from '../meetings/meeting.ts';
import { whyNotShared } from '../meetings/why-not-shared.ts';
import { EXPIRY_OPTIONS, getSharablePageScope } from '../sharing/page-tables.ts';
import {
  getSharablePageToken,
  type SharablePageRecord,
  useDeleteSharablePage,
} from '../sharing/sharable-pages.ts';
import { ShareDialog } from '../sharing/share-dialog.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { type RowAction, RowMenu } from '../ui/menus/row-menu.tsx';
import { useOpenSubmittal } from './way-back.ts';

interface Props {
  meeting: Meeting;
  page: SharablePageRecord;
  readOnly: boolean;
}

/** The menu of a submittal. Its actions depend on the member's rights to the owner's pages. */
export function SharablePageMenu({ meeting, page, readOnly }: Props) {
  const { teamId, $id: meetingId } = meeting;
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const open = useOpenSubmittal();
  const [isSharing, setIsSharing] = useState(false);
  // Judged by the account that owns the page, which may differ from the owner of the meeting in
  // which the menu is shown.
  const may = (action: 'edit' | 'delete') =>
    hasScope(getSharablePageScope(action, page.accountId, account?.$id));

  const { referenceId } = page;
  const askForToken = useChange(getSharablePageToken, {
    failure: 'An error occured. Please try again later.',
  });
  // The page opens through the same external address that clients use, so a token has to be
  // fetched before there is anywhere to go. It gets the first of the expiry options, as nobody is
  // asked here.
  const view = () =>
    askForToken.mutate(
      { teamId, referenceId, expiresIn: EXPIRY_OPTIONS[0].value },
      // Runs only while the menu is on screen, so a member who has left the page stays where they are.
      {
        onSuccess: ({ token }) => open(appRoutes.sharablePageExternal(teamId, referenceId, token), page.$id),
      },
    );
  const remove = useDeleteSharablePage();

  const privacy = whyNotShared(meeting);
  // A lack of rights takes precedence over the meeting's privacy, since changing the privacy
  // wouldn't help this member. Undefined means that the action is allowed.
  const refusal = readOnly || !may('edit') ? PERMISSION_TOOLTIP : privacy;
  // Viewing depends on privacy alone, so members without the right to edit can still look at the
  // page.
  const actions: RowAction[] = [
    { label: 'View', icon: 'mdi:eye-outline', refusal: privacy, onClick: view },
    {
      label: 'Edit',
      icon: 'mdi:pencil-outline',
      refusal,
      // The editor needs the meeting in the address and shows "not found" without it.
      onClick: () =>
        open(
          `${appRoutes.sharablePageEdit(teamId, page.$id)}?${new URLSearchParams({ referenceMeetingId: meetingId })}`,
          page.$id,
        ),
    },
    { label: 'Share', icon: 'mdi:share-outline', refusal, onClick: () => setIsSharing(true) },
  ];
  // Deleting is left out of the menu for members without the right, whereas refused actions above
  // stay visible with their reason.
  if (may('delete')) {
    actions.push({
      label: 'Delete',
      icon: 'mdi:delete-outline',
      danger: true,
      onClick: () => remove.mutate({ teamId, sharablePageId: page.$id }),
    });
  }
  return (
    <>
      <IconButtonTooltip
        title={refusal ?? 'Share'}
        aria-label={`Share ${page.title}`}
        disabled={refusal !== undefined}
        onClick={() => setIsSharing(true)}
      >
        <AppIcon icon="mdi:share-outline" />
      </IconButtonTooltip>
      <RowMenu label={page.title} actions={actions} isPending={askForToken.isPending || remove.isPending} />
      {isSharing && (
        <ShareDialog
          teamId={teamId}
          submitLabel="Copy link"
          createLink={(expiresIn) => getSharablePageToken({ teamId, referenceId, expiresIn })}
          failure="Failed to generate token"
          onClose={() => setIsSharing(false)}
        />
      )}
    </>
  );
}
