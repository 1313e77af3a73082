import { Box, Paper, Stack, Typography } from '@mui/material';
import { useCallback, useState } from 'react';
import { formatErrorCode } from '../core/api/error-texts.ts';
import { PERMISSION_TOOLTIP, ReadOnlyTooltip } from '../core/permissions.tsx';
import { DOCUMENT_PUBLISH_KEYS } from '../integrations/integration-catalog.ts';
import type { Meeting } from '../meetings/meeting.ts';
import type { FollowUpDocument, Renewal } from '../meetings/meeting-details.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { CreateDocumentDialog } from './create-document-dialog.tsx';
import { DocumentCard } from './document-card.tsx';
import { useRegenerateAllDocuments, useRegenerateNewMeetingDoc } from './documents.ts';
import { EditDocument } from './edit-document-dialog.tsx';
import { RegenerateDialog, regenerateDialogMetadata } from './regenerate-dialog.tsx';

interface Props {
  meeting: Meeting;
  documents: FollowUpDocument[];
  /** Whether the service is still writing what will stand here. */
  areTextsDue?: boolean;
  /** Whether a model has refused some of the meeting's texts. */
  areTextsRefused?: boolean;
  /** What people can do about texts that have not come so far. */
  advice?: string;
  renewal?: Renewal;
  readOnly: boolean;
}

const tellFailure = ({ code, message }: NonNullable<Renewal['failure']>) =>
  message.endsWith('.') ? message : formatErrorCode(code);

type OpenDialog =
  { action: 'create' | 'regenerateAll' } | { action: 'edit' | 'regenerate'; document: FollowUpDocument };

/** Tab with what the service wrote after the meeting for those who took part, and what members add to it. */
export function DocumentsTab({
  meeting,
  documents,
  areTextsDue,
  areTextsRefused,
  advice,
  renewal,
  readOnly,
}: Props) {
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const isWide = useResponsive('up', 'sm');
  const [dialog, setDialog] = useState<OpenDialog>();
  const close = useCallback(() => setDialog(undefined), []);
  const regenerateAll = useRegenerateAllDocuments();
  const regenerate = useRegenerateNewMeetingDoc({
    success: 'Follow-up material regenerated successfully',
    failure: 'Failed to regenerate follow-up material',
  });
  const written = renewal && `${renewal.all - renewal.left.length} of ${renewal.all}`;
  const isRenewing = renewal !== undefined && !renewal.failure;
  const canPublish = DOCUMENT_PUBLISH_KEYS.some((key) => meeting.externalContactId?.startsWith(key));
  const renew = <AppIcon icon="ic:outline-autorenew" />;

  return (
    <Paper component="section" aria-label="Follow-up Material" sx={{ p: 2 }}>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1, mb: 2 }}>
        <Typography variant="h3" component="h2" sx={{ flexGrow: 1 }}>
          Follow-up Material
        </Typography>
        <ReadOnlyTooltip readOnly={readOnly}>
          <SteadyButton
            size="small"
            variant={isWide ? 'outlined' : 'outlined-icon'}
            color="grey"
            aria-label="Regenerate all"
            startIcon={isWide && renew}
            disabled={readOnly || isRenewing}
            onClick={() => setDialog({ action: 'regenerateAll' })}
          >
            {isWide ? 'Regenerate all' : renew}
          </SteadyButton>
        </ReadOnlyTooltip>
        <IconButtonTooltip
          title={readOnly ? PERMISSION_TOOLTIP : 'Create Follow-up Material'}
          aria-label="create document"
          disabled={readOnly}
          onClick={() => setDialog({ action: 'create' })}
        >
          <AppIcon icon="mdi:plus" />
        </IconButtonTooltip>
      </Stack>
      {documents.length === 0 ? (
        <Box sx={{ display: 'grid', placeItems: 'center', height: 150, color: 'text.secondary' }}>
          {areTextsDue
            ? `${advice ?? 'Noterra is still writing.'} If there is follow-up material, it then appears here by itself.`
            : 'No follow-up material available'}
        </Box>
      ) : (
        <Box
          sx={{
            display: 'grid',
            gap: 2,
            gridTemplateColumns: { xs: '1fr', md: 'repeat(3, 1fr)', lg: 'repeat(2, 1fr)' },
          }}
        >
          {documents.map((document) => (
            <DocumentCard
              key={document.name}
              meeting={ids}
              document={document}
              readOnly={readOnly}
              canPublish={canPublish}
              isRenewing={isRenewing && renewal.left.includes(document.name)}
              onEdit={() => setDialog({ action: 'edit', document })}
              onRegenerate={() => setDialog({ action: 'regenerate', document })}
            />
          ))}
        </Box>
      )}
      {renewal && (
        <Typography
          role="status"
          variant="body2"
          sx={{ mt: 2, color: isRenewing ? 'text.secondary' : 'error.main' }}
        >
          {renewal.failure
            ? `Only ${written} could be written anew. ${tellFailure(renewal.failure)}`
            : `Noterra is writing follow-up material anew: ${written} done.`}
        </Typography>
      )}
      {(areTextsDue || areTextsRefused) && documents.length > 0 && (
        <Typography variant="body2" sx={{ mt: 2, color: 'text.secondary' }}>
          {areTextsDue
            ? 'Noterra is still writing: these texts are preliminary.'
            : (advice ??
              'The language model could not write all texts of this meeting. Have a look at these.')}
        </Typography>
      )}
      {dialog?.action === 'edit' && <EditDocument meeting={ids} document={dialog.document} onClose={close} />}
      {dialog?.action === 'create' && (
        <CreateDocumentDialog meeting={ids} taken={documents.map(({ name }) => name)} onClose={close} />
      )}
      {dialog?.action === 'regenerateAll' && (
        <RegenerateDialog
          metadata={regenerateDialogMetadata.allDocuments}
          progress={isRenewing ? written : undefined}
          onClose={close}
          onRegenerate={() => regenerateAll.mutate(ids, { onSuccess: close })}
        />
      )}
      {dialog?.action === 'regenerate' && (
        <RegenerateDialog
          metadata={regenerateDialogMetadata.document}
          onClose={close}
          onRegenerate={() =>
            regenerate.mutate({ ...ids, filename: dialog.document.name }, { onSuccess: close })
          }
        />
      )}
    </Paper>
  );
}
