import { yupResolver } from '@hookform/resolvers/yup';
import { ButtonBase, Checkbox, FormControlLabel, Stack, Tooltip, Typography } from '@mui/material';
import { useForm } from 'react-hook-form';
import { array, boolean, object, string } from 'yup';
import { useAccountContext } from '../core/account.tsx';
import { LONGEST_FEEDBACK } from '../core/text-limits.ts';
import type { Meeting } from '../meetings/meeting.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFCheckbox } from '../ui/form/rhf-checkbox.tsx';
import { RHFMultiCheckbox } from '../ui/form/rhf-multi-checkbox.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { type FeedbackMode, feedbackOptions, issueTypes, useSubmitFeedback } from './feedback.ts';

const schema = object({
  selectedFeedbackMode: string<FeedbackMode>().required('Please select a feedback mode'),
  selectedIssues: array(string().required()).required(),
  justification: string()
    .trim()
    .default('')
    .max(LONGEST_FEEDBACK, `Justification must be at most ${LONGEST_FEEDBACK} characters`),
  contactMe: boolean().required(),
});

interface Props {
  meeting: Meeting;
  /** Whether the survey opened by itself, and so offers to stay away for a week. */
  isDialogAutoOpened: boolean;
  onClose: () => void;
  onDialogOptOut: () => void;
}

export function FeedbackDialog({ meeting, isDialogAutoOpened, onClose, onDialogOptOut }: Props) {
  const { account } = useAccountContext();
  const { mutate, errorText } = useSubmitFeedback();
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { selectedIssues: [] as string[], justification: '', contactMe: false },
  });
  const mode = methods.watch('selectedFeedbackMode');
  const mood = feedbackOptions.find((option) => option.mode === mode);

  const submit = (values: typeof schema.__outputType) => {
    if (!account || !meeting.teamId) return;
    const { selectedFeedbackMode: value, selectedIssues: sources, justification, contactMe } = values;
    const ids = { teamId: meeting.teamId, accountId: account.$id, meetingId: meeting.$id };
    return mutate({ ...ids, value, sources, justification, contactMe }, { onSuccess: onClose });
  };

  return (
    <DialogFrame
      title="How was your experience?"
      onClose={onClose}
      isPersistent
      methods={methods}
      keptAs={`feedback ${meeting.$id}`}
      submitLabel="Submit"
      canSubmit={Boolean(mode)}
      onSubmit={submit}
      error={errorText}
      aside={
        mode === 'BAD' ? (
          <RHFCheckbox name="contactMe" label="Contact me about this issue" />
        ) : (
          isDialogAutoOpened && (
            <FormControlLabel
              control={<Checkbox onChange={(_, checked) => checked && onDialogOptOut()} />}
              label="Don't auto show this modal for next 7 days."
            />
          )
        )
      }
    >
      <Typography sx={{ color: 'text.secondary' }}>Your feedback will help us improve Noterra.</Typography>
      <Stack
        direction="row"
        role="radiogroup"
        aria-label="How was your experience?"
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
            maxCharacters={LONGEST_FEEDBACK}
            slotProps={{ htmlInput: { 'aria-label': mood.question } }}
          />
        </Stack>
      )}
    </DialogFrame>
  );
}
