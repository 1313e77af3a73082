import { useAddressRenewal, useMediaSource } from '../media/address-renewal.ts';
import { MediaProvider, useMediaContext } from '../media/media-context.tsx';
import type { RecordingSnippet } from '../meetings/meeting.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { Loading } from '../ui/loading.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { useRecordingSnippetUrl } from './snippets.ts';

interface Props {
  teamId: string;
  snippet: RecordingSnippet;
  onClose: () => void;
}

/** Dialog that starts to play a snippet when it opens. */
export function PlayingSnippetDialog({ teamId, snippet, onClose }: Props) {
  const isVideo = snippet.mediaType === 'video';
  const query = useRecordingSnippetUrl(teamId, snippet);
  const { data: address, isError, refetch } = query;
  const renewAddress = useAddressRenewal(query);
  return (
    <DialogFrame title={snippet.title} onClose={onClose} width={isVideo ? 700 : 492}>
      {address && (
        <MediaProvider>
          <Media address={address} isVideo={isVideo} onUnreadable={renewAddress} />
        </MediaProvider>
      )}
      {isError && <NotLoaded message="The snippet couldn't be loaded." onRetry={refetch} />}
      {!address && !isError && <Loading size={24} sx={{ height: 60 }} />}
    </DialogFrame>
  );
}

interface MediaProps {
  address: string;
  isVideo: boolean;
  onUnreadable: () => void;
}

function Media({ address, isVideo, onUnreadable }: MediaProps) {
  const source = useMediaSource(address, onUnreadable);
  // A player like the page's own, so that it pauses the recording.
  const { attach } = useMediaContext();
  return (
    <video
      key={source.crossOrigin}
      {...source}
      ref={attach}
      autoPlay
      controls
      playsInline
      style={{ display: 'block', width: '100%', height: isVideo ? undefined : 48, maxHeight: 400 }}
    />
  );
}
