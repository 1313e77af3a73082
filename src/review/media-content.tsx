import { Box, Skeleton } from '@mui/material';
import { formatErrorCode } from '../core/api/error-texts.ts';
import { isNotFound } from '../core/api/errors.ts';
import { useAddressRenewal } from '../media/address-renewal.ts';
import { MediaPlayer } from '../media/media-player.tsx';
import type { Meeting } from '../meetings/meeting.ts';
import { useGetRecordingUrl } from '../meetings/recordings.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';

export const MEDIA_HEIGHT = 165;

/** Reasons for a missing recording, by the service's error code. */
const MISSING: Record<string, string> = {
  recording_lost: formatErrorCode('recording_lost'),
  recording_not_uploaded: formatErrorCode('recording_not_uploaded'),
  recording_discarded: 'This recording was discarded after processing.',
};

export const useRecordingOf = ({ teamId, $id, status }: Meeting) =>
  useGetRecordingUrl({ teamId, meetingId: $id, enabled: status === 'completed' });

interface Props {
  meeting: Meeting;
  onCrop: () => void;
  cropRefusal?: string;
}

/** The meeting's recording in a player, or the reason why there is none. */
export function MediaContent({ meeting, onCrop, cropRefusal }: Props) {
  const recording = useRecordingOf(meeting);
  const { data: media, isLoading, error, refetch } = recording;
  const renewAddress = useAddressRenewal(recording);
  const isMissing = isNotFound(error);
  if (isLoading) return <Skeleton variant="rounded" height={MEDIA_HEIGHT} />;
  if (!media && error && !isMissing) {
    return <NotLoaded message="The recording couldn't be loaded." onRetry={refetch} />;
  }
  if (isMissing || !media?.url) {
    return (
      <Box
        sx={{
          display: 'grid',
          placeItems: 'center',
          height: MEDIA_HEIGHT,
          px: 2,
          textAlign: 'center',
          borderRadius: 1,
          bgcolor: 'elevation.3',
          color: 'text.secondary',
        }}
      >
        {MISSING[error?.message ?? ''] ?? 'No media available'}
      </Box>
    );
  }
  return (
    <MediaPlayer
      media={media.url}
      mediaType={media.type}
      title={meeting.description}
      onUnreadable={renewAddress}
      onCrop={onCrop}
      cropRefusal={cropRefusal}
      showDownloadButton
      // On a phone, it would take the room of the first words.
      showSpectrum={false}
      style={{ width: '100%', maxHeight: 400, objectFit: 'cover', borderRadius: 8 }}
    />
  );
}
