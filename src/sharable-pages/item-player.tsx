import { Skeleton } from '@mui/material';
import type { UseQueryResult } from '@tanstack/react-query';
import { useAddressRenewal } from '../media/address-renewal.ts';
import { MediaProvider } from '../media/media-context.tsx';
import { MediaPlayer } from '../media/media-player.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';

/** The picture of a video keeps its place while it is on its way. */
const PICTURE_STYLE = {
  width: '100%',
  aspectRatio: '16 / 9',
  maxHeight: 550,
  background: '#000',
  borderRadius: '4px 4px 0 0',
} as const;

interface Props {
  /** Reads the snippet's address. */
  query: UseQueryResult<string>;
  mediaType?: 'audio' | 'video';
  /** Seconds. */
  duration?: number;
  poster?: string;
  /** The buttons that skip some seconds. */
  showPlayBackButton?: boolean;
}

/** Plays a snippet on a page. A player that is there stays when a later address can't be read. */
export function ItemPlayer({ query, mediaType, duration, poster, showPlayBackButton }: Props) {
  const { data: address, isError, refetch } = query;
  const renewAddress = useAddressRenewal(query);
  if (!address) {
    return isError ? (
      <NotLoaded message="This couldn't be loaded." onRetry={refetch} />
    ) : (
      <Skeleton variant="rectangular" height={300} />
    );
  }
  return (
    <MediaProvider duration={duration}>
      <MediaPlayer
        media={address}
        mediaType={mediaType}
        onUnreadable={renewAddress}
        preload="none"
        poster={poster}
        showPlayBackButton={showPlayBackButton}
        style={mediaType === 'video' ? PICTURE_STYLE : undefined}
      />
    </MediaProvider>
  );
}
