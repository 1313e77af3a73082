/*
 * Shows one shared item with its title, its content and a download button. The item's id leads to
 * a query for the address of its media, and that one address feeds both the player and the
 * download. When the player can't read the media, it calls back to have the address renewed.
 */
import Skeleton from '@mui/material/Skeleton';
import { useQuery } from '@tanstack/react-query';
import { useAddressRenewal } from '../media/address-renewal.ts';
import { MediaProvider } from '../media/media-context.tsx';
import { MediaPlayer } from '../media/media-player.tsx';
import { UNAVAILABLE } from '../sharing/page-tables.ts';
import {
  type PublicItem,
  publicItemQuery,
  publicThumbnailQuery,
  type SharedPageIds,
} from '../sharing/public-pages.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { OverflowToolTip } from '../ui/overflow-tooltip.tsx';
import { DocumentPicture, ItemCard, PICTURE_STYLE, UnavailablePicture } from './item-card.tsx';

/** One item of a page that is open to people outside the team. */
export function PublicItemCard({ ids, item }: { ids: SharedPageIds; item: PublicItem }) {
  const { nickname, type, mediaType, duration } = item;
  const isGone = nickname === UNAVAILABLE;
  // An item that is gone has no address to ask for, so the query stays off and the card shows a
  // fixed picture.
  const query = useQuery({ ...publicItemQuery(ids, item.$id), enabled: !isGone });
  const { data: address, isError, refetch } = query;
  const renewAddress = useAddressRenewal(query);
  // Only videos have a poster; it loads apart from the address, so the player doesn't wait for it.
  const { data: poster } = useQuery({
    ...publicThumbnailQuery(ids, item.$id),
    enabled: mediaType === 'video',
  });

  const content = () => {
    if (isGone) return <UnavailablePicture />;
    if (type === 'document') return <DocumentPicture />;
    // The error shows only while there is no address. If a later fetch fails, the address already
    // held keeps the player on screen instead of replacing it in the middle of playback.
    if (isError && !address) return <NotLoaded message="This couldn't be loaded." onRetry={refetch} />;
    if (!address) return <Skeleton variant="rectangular" height={300} />;
    return (
      <MediaProvider duration={duration}>
        <MediaPlayer
          media={address}
          mediaType={mediaType}
          onUnreadable={renewAddress}
          preload="none"
          poster={poster}
          style={mediaType === 'video' ? PICTURE_STYLE : undefined}
        />
      </MediaProvider>
    );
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
        !isGone && (
          <IconButtonTooltip
            title={`Download ${nickname}`}
            href={address}
            target="_blank"
            rel="noreferrer"
            disabled={!address}
          >
            <AppIcon icon="material-symbols:download" />
          </IconButtonTooltip>
        )
      }
    >
      {content()}
    </ItemCard>
  );
}
