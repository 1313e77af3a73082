import { CircularProgress, TextField } from '@mui/material';
import { useBrandingLayout } from '../branding/branding.ts';
import { useChange } from '../core/change.ts';
import { LONGEST_PAGE_TITLE } from '../core/text-limits.ts';
import { getMeetingDocument } from '../documents/documents.ts';
import type { RecordingSnippet } from '../meetings/meeting.ts';
import { useRecordingSnippetUrl, useSnippetThumbnail } from '../snippets/snippets.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { getLongDate } from '../ui/dates.ts';
import { downloadBlob, downloadFile } from '../ui/downloads.ts';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { OverflowToolTip } from '../ui/overflow-tooltip.tsx';
import { DocumentPicture, ItemCard, UnavailablePicture } from './item-card.tsx';
import { ItemPlayer } from './item-player.tsx';
import { hiddenNote, type PageItem } from './page-items.ts';

interface Props {
  teamId: string;
  item: PageItem;
  /** Changes the title; without it the title is read-only. */
  onRename?: (nickname: string) => void;
  /** Whether the card is too narrow for the buttons that skip some seconds. */
  isNarrow: boolean;
}

/** An item of a page as the team's members see it. */
export function PageItemCard({ teamId, item, onRename, isNarrow }: Props) {
  const { nickname, title, snippet, document, isHidden } = item;
  const shown = nickname || title;
  const { data: branding } = useBrandingLayout(teamId);
  return (
    <ItemCard
      label={shown}
      title={
        onRename && !isHidden ? (
          <TextField
            fullWidth
            size="small"
            value={nickname ?? title}
            placeholder={title}
            onChange={({ target }) => onRename(target.value)}
            slotProps={{ htmlInput: { 'aria-label': `Title of ${title}`, maxLength: LONGEST_PAGE_TITLE } }}
          />
        ) : (
          <OverflowToolTip fontWeight={700} sx={{ width: 'auto', minWidth: 0 }}>
            {shown}
          </OverflowToolTip>
        )
      }
      note={isHidden ? hiddenNote(item) : getLongDate(snippet?.$createdAt ?? document?.updatedAt)}
      action={
        <>
          {snippet && <SnippetDownload teamId={teamId} snippet={snippet} />}
          {document && <DocumentDownload teamId={teamId} item={item} />}
        </>
      }
    >
      {snippet && <SnippetPlayer {...{ teamId, snippet, isNarrow }} />}
      {item.type === 'document' && <DocumentPicture title={shown} look={branding?.document} />}
      {item.type === 'snippet' && isHidden && <UnavailablePicture />}
    </ItemCard>
  );
}

function SnippetPlayer({ teamId, snippet, isNarrow }: Pick<Props, 'teamId' | 'isNarrow'> & SnippetProps) {
  const query = useRecordingSnippetUrl(teamId, snippet);
  const { data: poster } = useSnippetThumbnail(teamId, snippet);
  const { mediaType, startTime, endTime } = snippet;
  return (
    <ItemPlayer
      {...{ query, mediaType, poster }}
      duration={endTime - startTime}
      showPlayBackButton={!isNarrow}
    />
  );
}

interface SnippetProps {
  snippet: RecordingSnippet;
}

function SnippetDownload({ teamId, snippet }: { teamId: string } & SnippetProps) {
  const { data: address } = useRecordingSnippetUrl(teamId, snippet);
  return <DownloadButton disabled={!address} onClick={() => address && downloadFile(address)} />;
}

function DocumentDownload({ teamId, item }: Pick<Props, 'teamId' | 'item'>) {
  const { mutate, isPending } = useChange(
    async () => {
      const ids = { teamId, meetingId: item.meetingId, filename: item.sourceId };
      const { blob, filename } = await getMeetingDocument({ ...ids, mediaType: 'application/pdf' });
      if (blob) downloadBlob(blob, filename);
    },
    { failure: 'Error downloading Files' },
  );
  return isPending ? (
    <CircularProgress size={20} aria-label="Loading" sx={{ m: 1 }} />
  ) : (
    <DownloadButton onClick={() => mutate()} />
  );
}

const DownloadButton = (props: { disabled?: boolean; onClick: () => void }) => (
  <IconButtonTooltip title="Download" {...props}>
    <AppIcon icon="material-symbols:download" />
  </IconButtonTooltip>
);
