import { Skeleton } from '@mui/material';
import type { UseQueryResult } from '@tanstack/react-query';
import { useAddressRenewal } from '../media/address-renewal.ts';
import { MediaProvider } from '../media/media-context.tsx';
import { MediaPlayer } from '../media/media-player.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';

/** Fixed size, so that a video's place is kept while its picture is loading. */
const PICTURE_STYLE = {
  width: '100%',
  aspectRatio: '16 / 9',
  maxHeight: 550,
  background: '#000',
  borderRadius: '4px 4px 0 0',
} as const;

interface Props {
  /** Query of the snippet's address. */
  query: UseQueryResult<string>;
  mediaType?: 'audio' | 'video';
  /** Length in seconds. */
  duration?: number;
  poster?: string;
  /** Whether to show the buttons that skip some seconds. */
  showPlayBackButton?: boolean;
}

/** Player for a page's snippet. A loaded player stays when a later read of the address fails. */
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
