import { CircularProgress } from '@mui/material';
import { useQuery } from '@tanstack/react-query';
import type { DocumentLook } from '../branding/branding.ts';
import { isRefused } from '../core/api/errors.ts';
import {
  type ExternalItem,
  externalItemQuery,
  externalThumbnailQuery,
  type SharedPageIds,
} from '../sharing/external-pages.ts';
import { UNAVAILABLE } from '../sharing/page-tables.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { OverflowToolTip } from '../ui/overflow-tooltip.tsx';
import { DocumentPicture, ItemCard, UnavailablePicture } from './item-card.tsx';
import { ItemPlayer } from './item-player.tsx';

interface Props {
  ids: SharedPageIds;
  item: ExternalItem;
  /** Look of the team's documents. */
  look?: DocumentLook;
}

/** An item of a page that people outside the team can open. */
export function ExternalMediaCard({ ids, item, look }: Props) {
  const { nickname, type, mediaType, duration } = item;
  const isGone = nickname === UNAVAILABLE;
  const query = useQuery({ ...externalItemQuery(ids, item.$id), enabled: !isGone });
  const { data: address, isLoading, isError, error, refetch } = query;
  const { data: poster } = useQuery({
    ...externalThumbnailQuery(ids, item.$id),
    enabled: mediaType === 'video',
  });

  const content = () => {
    if (isGone) return <UnavailablePicture />;
    if (type === 'snippet') return <ItemPlayer {...{ query, mediaType, duration, poster }} />;
    if (address || !isError) return <DocumentPicture title={nickname} look={look} />;
    const message =
      isRefused(error) && error.status === 422
        ? 'This document is too long to be shown. Please ask its sender for a shorter one.'
        : "This couldn't be loaded.";
    return <NotLoaded message={message} onRetry={refetch} />;
  };
  return (
    <ItemCard
      label={nickname}
      title={
        <OverflowToolTip fontWeight={700} sx={{ width: 'auto', minWidth: 0 }}>
          {nickname}
        </OverflowToolTip>
      }
      action={
        !isGone &&
        (isLoading ? (
          <CircularProgress size={20} aria-label="Loading" sx={{ m: 1 }} />
        ) : (
          <IconButtonTooltip
            title={`Download ${nickname}`}
            href={address}
            target="_blank"
            rel="noreferrer"
            disabled={!address}
          >
            <AppIcon icon="material-symbols:download" />
          </IconButtonTooltip>
        ))
      }
    >
      {content()}
    </ItemCard>
  );
}
