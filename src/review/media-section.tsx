import Box from '@mui/material/Box';
import Skeleton from '@mui/material/Skeleton';
import type { Meeting } from '../capture/meetings.ts';
import { MediaPlayer } from '../media/media-player.tsx';
import { useGetRecordingUrl } from './recordings.ts';

export const MEDIA_HEIGHT = 165;

/** The meeting's recording, once there is one. */
export function MediaContent({ meeting }: { meeting: Meeting }) {
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const { data: media, isLoading } = useGetRecordingUrl({ ...ids, enabled: meeting.status === 'completed' });
  if (isLoading) return <Skeleton variant="rounded" height={MEDIA_HEIGHT} />;
  if (!media?.url) {
    return (
      <Box
        sx={{
          display: 'grid',
          placeItems: 'center',
          height: MEDIA_HEIGHT,
          borderRadius: 1,
          bgcolor: 'elevation.3',
          color: 'text.secondary',
        }}
      >
        No media available
      </Box>
    );
  }
  return (
    <MediaPlayer
      media={media.url}
      mediaType={media.type}
      showDownloadButton
      style={{ width: '100%', maxHeight: 400, objectFit: 'cover', borderRadius: 8 }}
    />
  );
}
