import { yupResolver } from '@hookform/resolvers/yup';
import { Backdrop, CircularProgress, IconButton, Stack, Typography } from '@mui/material';
import { useEffect, useRef, useState } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { useChange } from '../core/change.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import type { FollowUpDocument } from '../meetings/meeting-details.ts';
import { useMeetingPostHog } from '../meetings/meeting-tracking.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { sanitizeRichText } from '../ui/clipboard/clipboard.ts';
import { useCopyAndTell } from '../ui/clipboard/copy-and-tell.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import type { EditorAccess } from '../ui/editor/editor.tsx';
import { RHFPromptField } from '../ui/form/rhf-prompt-field.tsx';
import { RHFTextEditor } from '../ui/form/rhf-text-editor.tsx';
import { KEEP_TYPED } from '../ui/form/stored-form.ts';
import { LoadingButton } from '../ui/loading-button.tsx';
import { Logger } from '../ui/logger.ts';
import { useKeptForm, useKeptText } from '../ui/typed-text/kept-text.ts';
import {
  regenerateExistingMeetingDocument,
  useDeleteMeetingDocument,
  useDraftMeetingDocument,
  useMeetingDocument,
  useUploadMeetingDocument,
} from './documents.ts';
import { RegenerateDialog, regenerateDialogMetadata } from './regenerate-dialog.tsx';

interface Props {
  meeting: MeetingIds;
  document: FollowUpDocument;
  onClose: () => void;
}

/** Reads a document's text, then opens it for editing. */
export function EditDocument({ meeting, document, onClose }: Props) {
  const { showAlert } = useAlertContext();
  const { data, error } = useMeetingDocument({ ...meeting, filename: document.name });
  // The form stays while the text is read anew.
  const [text, setText] = useState(data?.text);
  if (data && data.text !== text) setText(data.text);

  const isFailed = error !== null && text === undefined;
  useEffect(() => {
    if (!isFailed) return;
    Logger.error('Error fetching document', error);
    showAlert(formatErrorMessage(error), 'error');
    onClose();
  }, [isFailed, error, showAlert, onClose]);

  if (text !== undefined) return <EditDocumentDialog {...{ meeting, document, text, onClose }} />;
  return (
    <Backdrop open onClick={onClose} sx={{ zIndex: 'modal' }}>
      <CircularProgress aria-label="Loading" />
    </Backdrop>
  );
}

const schema = object({
  text: string().required('Document text is required'),
  prompt: string().default(''),
});

function EditDocumentDialog({ meeting, document, text, onClose }: Props & { text: string }) {
  const ids = { ...meeting, filename: document.name };
  const { showAlert } = useAlertContext();
  const { trackFollowUpMaterialAction } = useMeetingPostHog(meeting);
  const methods = useForm({
    resolver: yupResolver(schema),
    // A text that was read meanwhile replaces only an untouched one.
    values: { text, prompt: '' },
    resetOptions: KEEP_TYPED,
  });
  const { isDirty, dirtyFields } = methods.formState;
  const place = `document ${meeting.meetingId} ${document.name}`;
  useKeptForm(place, isDirty, methods);
  const [basis, setBasis] = useState([text]);
  useKeptText(`${place} basis`, { isUnsaved: isDirty, read: () => basis, restore: setBasis });
  if (!dirtyFields.text && basis.join() !== text) setBasis([text]);
  const editor = useRef<EditorAccess>(null);
  const [isAsking, setIsAsking] = useState(false);
  const copy = useCopyAndTell();
  const upload = useUploadMeetingDocument();
  const remove = useDeleteMeetingDocument();
  const sync = useDraftMeetingDocument();
  const rewriting = useChange(
    async (prompt: string) => {
      const edited = await regenerateExistingMeetingDocument({
        ...meeting,
        document: methods.getValues('text'),
        prompt,
      });
      trackFollowUpMaterialAction('ai_edited', document.name);
      return edited;
    },
    // A refusal tells what helps, and stays for as long as it takes to read.
    { showsError: true },
  );
  const isWriting = sync.isPending || rewriting.isPending;

  const takeText = (written: string) => methods.setValue('text', written, { shouldDirty: true });
  const syncText = () => sync.mutate(ids, { onSuccess: takeText });
  const rewrite = () => {
    const prompt = methods.getValues('prompt');
    if (!prompt) return showAlert('Prompt is required to mutate document', 'error');
    rewriting.mutate(prompt, {
      onSuccess: (edited) => {
        takeText(edited);
        // The next one may have been typed meanwhile.
        if (methods.getValues('prompt') === prompt) methods.resetField('prompt');
      },
    });
  };

  const copyText = () => {
    const html = methods.getValues('text');
    copy(html, editor.current?.getText() ?? sanitizeRichText(html));
  };

  return (
    <DialogFrame
      title="Edit Document"
      onClose={onClose}
      methods={methods}
      keptAs={undefined}
      submitLabel="Update"
      canSubmit={!isWriting}
      onSubmit={(values) =>
        upload.mutate(
          { ...ids, text: values.text, basis },
          {
            onSuccess: onClose,
            // The text may have arrived in spite of the error.
            onSettled: (_, error) => error && setBasis([...basis, values.text]),
          },
        )
      }
      width={1200}
      error={isWriting ? undefined : rewriting.errorText}
      aside={
        <LoadingButton
          size="small"
          color="error"
          loading={remove.isPending}
          disabled={remove.isPending}
          onClick={() => remove.mutate(ids, { onSuccess: onClose })}
        >
          Delete
        </LoadingButton>
      }
    >
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1, mb: 1 }}>
        <Typography variant="h4" component="h3" sx={{ flexGrow: 1, overflowWrap: 'anywhere' }}>
          {document.name}
        </Typography>
        {document.type === 'predefined' && (
          <LoadingButton
            size="small"
            startIcon={<AppIcon icon="mdi:sync" />}
            loading={isWriting}
            disabled={isWriting}
            // The typed text is not stored anywhere yet, so the member is asked first.
            onClick={() => (dirtyFields.text ? setIsAsking(true) : syncText())}
          >
            Sync
          </LoadingButton>
        )}
        <IconButton aria-label="Copy" onClick={copyText}>
          <AppIcon icon="material-symbols:copy-all-outline" />
        </IconButton>
      </Stack>
      <RHFTextEditor
        name="text"
        label={document.name}
        reference={editor}
        disabled={isWriting}
        style={{ height: 'min(35vh, 100vh - 550px)', minHeight: 96 }}
      />
      <RHFPromptField
        name="prompt"
        placeholder="Ask Noterra AI to edit the document..."
        isPending={isWriting}
        onSend={rewrite}
      />
      {isAsking && (
        <RegenerateDialog
          metadata={regenerateDialogMetadata.document}
          onClose={() => setIsAsking(false)}
          onRegenerate={async () => {
            setIsAsking(false);
            await syncText();
          }}
        />
      )}
    </DialogFrame>
  );
}
