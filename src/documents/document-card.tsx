import {
  ButtonBase,
  CircularProgress,
  IconButton,
  type IconButtonProps,
  Paper,
  Stack,
  Typography,
} from '@mui/material';
import { useChange } from '../core/change.ts';
import { PERMISSION_TOOLTIP, ReadOnlyTooltip } from '../core/permissions.tsx';
import { queryClient } from '../core/query-client.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { detailsKeys, type FollowUpDocument } from '../meetings/meeting-details.ts';
import { useMeetingPostHog } from '../meetings/meeting-tracking.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import { useCopyToClipboard } from '../ui/clipboard/clipboard.ts';
import { downloadBlob } from '../ui/downloads.ts';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { SteadyButton, SteadyIconButton } from '../ui/steady-button.tsx';
import {
  type DocumentIds,
  type DocumentMediaType,
  emailMeetingDocument,
  getMeetingDocument,
  meetingDocumentQuery,
  publishMeetingDocument,
} from './documents.ts';

const day = new Intl.DateTimeFormat('en-US', { day: '2-digit', timeZone: 'UTC' });
const monthAndYear = new Intl.DateTimeFormat('en-US', { month: 'short', year: 'numeric', timeZone: 'UTC' });

/** Formats a day as "04 Mar, 2025". */
function formatDay(dateTime: string): string {
  const date = new Date(dateTime);
  return `${day.format(date)} ${monthAndYear.format(date).replace(' ', ', ')}`;
}

/** Why a document isn't published that its template publishes, and what lets it go. */
function whyUnpublished({ hasGaps, mayBeOfAnother }: FollowUpDocument): string {
  if (hasGaps) return 'Not published by itself: fill in what stands in brackets, then publish it.';
  if (mayBeOfAnother)
    return 'Not published by itself, as somebody else may have said this: read it, then publish it.';
  return 'Not published yet.';
}

interface Props {
  meeting: MeetingIds;
  document: FollowUpDocument;
  readOnly: boolean;
  /** Whether the linked record takes documents. */
  canPublish: boolean;
  /** Whether the service is writing it anew. */
  isRenewing: boolean;
  onEdit: () => void;
  onRegenerate: () => void;
}

export function DocumentCard({
  meeting,
  document,
  readOnly,
  canPublish,
  isRenewing,
  onEdit,
  onRegenerate,
}: Props) {
  const ids = { ...meeting, filename: document.name };
  const { trackFollowUpMaterialAction } = useMeetingPostHog(meeting);
  const mail = useChange(
    async () => {
      await emailMeetingDocument(ids);
      trackFollowUpMaterialAction('emailed', document.name);
    },
    { success: 'Follow-up material sent to your email' },
  );
  const publish = useChange(() => publishMeetingDocument(ids), { refresh: () => detailsKeys(ids) });
  const copy = useCopyDocument(ids);

  return (
    <Paper
      component="article"
      variant="outlined"
      aria-label={document.name}
      sx={{ display: 'flex', flexDirection: 'column' }}
    >
      <ButtonBase
        disabled={readOnly}
        onClick={onEdit}
        sx={{
          flexGrow: 1,
          flexDirection: 'column',
          alignItems: 'flex-start',
          justifyContent: 'flex-start',
          p: 2,
          pb: 1,
          textAlign: 'left',
          borderRadius: 1,
        }}
      >
        <Typography variant="h5" component="h3" sx={{ overflowWrap: 'anywhere' }}>
          {document.name}
        </Typography>
        <Typography variant="body2" sx={{ display: 'flex', alignItems: 'center', color: 'text.secondary' }}>
          {isRenewing ? (
            'Noterra is writing this anew.'
          ) : (
            <>
              Updated: &nbsp;{formatDay(document.updatedAt)}
              <AppIcon icon="lucide:dot" />
              {Math.floor(document.size / 1024)} KB
            </>
          )}
        </Typography>
        {document.isUnpublished && (
          <Typography variant="body2" sx={{ color: 'goldBase.10' }}>
            {whyUnpublished(document)}
          </Typography>
        )}
      </ButtonBase>
      <Stack
        direction={{ xs: 'column', sm: 'row', md: 'column' }}
        sx={{ p: 1, gap: 1, alignItems: { sm: 'center', md: 'stretch' } }}
      >
        <Stack direction="row" sx={{ px: 1, gap: 1 }}>
          <DownloadButton ids={ids} mediaType="application/pdf" label="pdf" />
          <DownloadButton ids={ids} mediaType="text/plain" label="txt" />
        </Stack>
        <Stack
          direction="row"
          sx={{ justifyContent: { xs: 'space-between', sm: 'flex-start', md: 'space-between' } }}
        >
          <IconButtonTooltip title="Email this document to yourself." onClick={() => mail.mutate()}>
            <AppIcon icon="material-symbols:mail-outline" />
          </IconButtonTooltip>
          {document.type === 'predefined' && (
            <IconButtonTooltip
              title={readOnly ? PERMISSION_TOOLTIP : 'Regenerate document'}
              aria-label="Regenerate document"
              disabled={readOnly}
              onClick={onRegenerate}
            >
              <AppIcon icon="ic:outline-autorenew" />
            </IconButtonTooltip>
          )}
          {canPublish && (
            <BusyIconButton
              aria-label="Publish"
              icon="material-symbols:publish"
              isBusy={publish.isPending}
              onClick={() => publish.mutate()}
            />
          )}
          <BusyIconButton
            aria-label="Copy"
            icon="material-symbols:copy-all-outline"
            isBusy={copy.isPending}
            onClick={() => copy.mutate()}
          />
          <ReadOnlyTooltip readOnly={readOnly}>
            <IconButton aria-label="Edit" disabled={readOnly} onClick={onEdit}>
              <AppIcon icon="mdi:pencil-outline" />
            </IconButton>
          </ReadOnlyTooltip>
        </Stack>
      </Stack>
    </Paper>
  );
}

function useCopyDocument(ids: DocumentIds) {
  const { showAlert } = useAlertContext();
  const [, copy] = useCopyToClipboard();
  return useChange(async () => {
    const { text } = await queryClient.fetchQuery(meetingDocumentQuery(ids));
    if (!(await copy(text))) showAlert('Failed to copy to clipboard', 'error');
  });
}

interface BusyIconButtonProps extends IconButtonProps {
  icon: IconName;
  isBusy: boolean;
}

const BusyIconButton = ({ icon, isBusy, ...button }: BusyIconButtonProps) => (
  <SteadyIconButton {...button} disabled={isBusy}>
    {isBusy ? <CircularProgress size={20} aria-label="Loading" /> : <AppIcon icon={icon} />}
  </SteadyIconButton>
);

interface DownloadProps {
  ids: DocumentIds;
  mediaType: DocumentMediaType;
  label: string;
}

function DownloadButton({ ids, mediaType, label }: DownloadProps) {
  const { trackFollowUpMaterialAction } = useMeetingPostHog(ids);
  const download = useChange(async () => {
    const { blob, filename } = await getMeetingDocument({ ...ids, mediaType });
    if (!blob) return;
    downloadBlob(blob, filename);
    trackFollowUpMaterialAction('downloaded', ids.filename);
  });
  // A text is there at once; typesetting a PDF takes a moment.
  const isBusy = download.isPending && mediaType === 'application/pdf';
  return (
    <SteadyButton
      size="small"
      variant="outlined"
      color="grey"
      aria-label={`Download as ${label}`}
      disabled={isBusy}
      endIcon={
        isBusy ? (
          <CircularProgress size={16} color="inherit" aria-label="Loading" />
        ) : (
          <AppIcon icon="material-symbols:download" />
        )
      }
      onClick={() => download.mutate()}
      sx={{ flex: 1, minHeight: 24, py: 0, lineHeight: 1.5, textTransform: 'uppercase' }}
    >
      {label}
    </SteadyButton>
  );
}
