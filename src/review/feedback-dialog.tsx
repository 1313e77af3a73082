import { yupResolver } from '@hookform/resolvers/yup';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Checkbox from '@mui/material/Checkbox';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import FormControlLabel from '@mui/material/FormControlLabel';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useId } from 'react';
import { useForm } from 'react-hook-form';
import { array, boolean, object, string } from 'yup';
import { useAccountContext } from '../core/account.tsx';
import type { Meeting } from '../meetings/meetings.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { ErrorBox } from '../ui/error-box.tsx';
import { formatErrorMessage } from '../ui/error-texts.ts';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { RHFCheckbox } from '../ui/form/rhf-checkbox.tsx';
import { RHFMultiCheckbox } from '../ui/form/rhf-multi-checkbox.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { StyledDialog } from '../ui/styled-dialog.tsx';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import { type FeedbackMode, feedbackOptions, issueTypes, useSubmitFeedback } from './feedback.ts';

const LONGEST_TEXT = 500;

const schema = object({
  selectedFeedbackMode: string<FeedbackMode>().required('Please select a feedback mode'),
  selectedIssues: array(string().required()).required(),
  justification: string()
    .trim()
    .default('')
    .max(LONGEST_TEXT, 'Justification must be at most 500 characters'),
  contactMe: boolean().required(),
});

interface Props {
  meeting: Meeting;
  /** The survey came by itself, so it can be told to stay away. */
  isDialogAutoOpened: boolean;
  onClose: () => void;
  onDialogOptOut: () => void;
}

/** Asks how the meeting went. */
export function FeedbackDialog({ meeting, isDialogAutoOpened, onClose, onDialogOptOut }: Props) {
  const titleId = useId();
  const { account } = useAccountContext();
  const { mutateAsync, isPending, error } = useSubmitFeedback();
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { selectedIssues: [] as string[], justification: '', contactMe: false },
  });
  const mode = methods.watch('selectedFeedbackMode');
  const mood = feedbackOptions.find((option) => option.mode === mode);

  const submit = useOneAtATime(async (values: typeof schema.__outputType) => {
    if (!account || !meeting.teamId) return;
    const { selectedFeedbackMode: value, selectedIssues: sources, justification, contactMe } = values;
    const ids = { teamId: meeting.teamId, accountId: account.$id, meetingId: meeting.$id };
    // A failure shows in the survey, which then stays.
    await mutateAsync({ ...ids, value, sources, justification, contactMe }).then(onClose, () => {});
  });

  return (
    <StyledDialog
      open
      fullWidth
      maxWidth="sm"
      aria-labelledby={titleId}
      sx={{ '& .MuiDialog-paper': { maxHeight: 710 } }}
    >
      <FormProvider methods={methods} onSubmit={submit}>
        <DialogTitle id={titleId}>How was your experience?</DialogTitle>
        <IconButton aria-label="close" onClick={onClose} sx={{ position: 'absolute', right: 12, top: 12 }}>
          <AppIcon icon="mdi:close" />
        </IconButton>
        <DialogContent>
          <Typography sx={{ color: 'text.secondary' }}>
            Your feedback will help us improve Noterra.
          </Typography>
          <Stack
            direction="row"
            role="radiogroup"
            aria-labelledby={titleId}
            sx={{ justifyContent: 'center', gap: 3, my: 3 }}
          >
            {feedbackOptions.map((option) => (
              <Tooltip
                key={option.mode}
                title={
                  <>
                    {option.tooltip} <AppIcon icon={option.emoji} fontSize="small" />
                  </>
                }
              >
                <ButtonBase
                  disableRipple
                  role="radio"
                  aria-checked={option.mode === mode}
                  aria-label={option.name}
                  onClick={() => methods.setValue('selectedFeedbackMode', option.mode)}
                  sx={{
                    p: 1,
                    borderRadius: 1,
                    bgcolor: option.mode === mode ? 'primary.lightest' : undefined,
                  }}
                >
                  <AppIcon icon={option.picture} width={56} height={56} />
                </ButtonBase>
              </Tooltip>
            ))}
          </Stack>
          {mood && (
            <Stack spacing={1}>
              <Typography sx={{ fontWeight: 600 }}>{mood.question} (select all that apply)</Typography>
              <RHFMultiCheckbox
                name="selectedIssues"
                options={issueTypes.map((issue) => ({ label: issue, value: issue }))}
              />
              <RHFTextField
                name="justification"
                multiline
                rows={3}
                placeholder={mood.placeholder}
                maxCharacters={LONGEST_TEXT}
                slotProps={{ htmlInput: { 'aria-label': mood.question } }}
              />
            </Stack>
          )}
          {error && <ErrorBox privacyErrorCode={formatErrorMessage(error)} />}
        </DialogContent>
        <DialogActions sx={{ flexWrap: 'wrap', justifyContent: 'flex-start' }}>
          {mode === 'BAD' ? (
            <RHFCheckbox name="contactMe" label="Contact me about this issue" />
          ) : (
            isDialogAutoOpened && (
              <FormControlLabel
                control={<Checkbox onChange={(_, checked) => checked && onDialogOptOut()} />}
                label="Don't auto show this modal for next 7 days."
              />
            )
          )}
          <Button size="small" variant="outlined" color="grey" onClick={onClose} sx={{ ml: 'auto' }}>
            Cancel
          </Button>
          <LoadingButton
            type="submit"
            size="small"
            variant="contained"
            loading={isPending}
            disabled={!mode || isPending}
          >
            Submit
          </LoadingButton>
        </DialogActions>
      </FormProvider>
    </StyledDialog>
  );
}
