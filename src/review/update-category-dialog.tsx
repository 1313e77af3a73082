import { yupResolver } from '@hookform/resolvers/yup';
import Button from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import FormControlLabel from '@mui/material/FormControlLabel';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import ToggleButton from '@mui/material/ToggleButton';
import Typography from '@mui/material/Typography';
import { useId } from 'react';
import { useForm } from 'react-hook-form';
import { array, boolean, number, object, string } from 'yup';
import { DETAIL_BUTTONS, type NoteCategoryTemplate } from '../meeting-types/meeting-types.ts';
import type { MeetingNote } from '../meetings/meeting-details.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { ContentPanel } from '../ui/content-panel.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { RHFSwitch } from '../ui/form/rhf-switch.tsx';
import { RHFTextEditor } from '../ui/form/rhf-text-editor.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { RHFToggleButtonGroup } from '../ui/form/rhf-toggle-button-group.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { StyledDialog } from '../ui/styled-dialog.tsx';
import { hasText } from '../ui/text.ts';

const schema = object({
  name: string().trim().required('Category name is required'),
  manualOnly: boolean().required(),
  prompt: string()
    .default('')
    .when('manualOnly', ([manualOnly], prompt) =>
      manualOnly ? prompt : prompt.test('filled', 'Prompt is required', hasText),
    ),
  // A style that was taken back is sent as none.
  detailLevel: number()
    .transform((value, given) => (given === null ? -1 : value))
    .default(-1),
  externalFieldIds: array(string().required()).required(),
});

interface Props {
  category: MeetingNote;
  /** The update is being sent. */
  isUpdating: boolean;
  onClose: () => void;
  /** Resolves when the update has succeeded; the dialog then closes. */
  onUpdate: (category: NoteCategoryTemplate) => Promise<unknown>;
}

/** Changes what one category's note is about and how it is written. */
export function UpdateCategoryDialog({ category, isUpdating, onClose, onUpdate }: Props) {
  const titleId = useId();
  const { name, prompt, manualOnly, detailLevel, externalFieldIds } = category;
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { name, prompt: prompt ?? '', manualOnly, detailLevel, externalFieldIds },
  });
  const isManual = methods.watch('manualOnly');
  const update = (values: NoteCategoryTemplate) =>
    // The failure has been told; the values stay for another try.
    onUpdate(values).then(onClose, () => {});

  return (
    <StyledDialog open onClose={onClose} maxWidth="md" fullWidth aria-labelledby={titleId}>
      <FormProvider methods={methods} onSubmit={update}>
        <DialogTitle id={titleId}>Update Note</DialogTitle>
        <IconButton aria-label="close" onClick={onClose} sx={{ position: 'absolute', right: 12, top: 12 }}>
          <AppIcon icon="mdi:close" />
        </IconButton>
        <DialogContent sx={{ display: 'grid', gap: 2 }}>
          <ContentPanel color="warning" title="Attention!">
            Any manual notes added after the call may be lost if you update this category.
          </ContentPanel>
          <div>
            <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mb: 1 }}>
              <Typography component="label" htmlFor={`${titleId}-name`} sx={{ fontWeight: 600 }}>
                Note Title
              </Typography>
              <FormControlLabel
                control={<RHFSwitch name="manualOnly" />}
                label="Manual Only"
                labelPlacement="start"
                sx={{ gap: 1, mx: 0 }}
              />
            </Stack>
            <RHFTextField
              id={`${titleId}-name`}
              name="name"
              placeholder="Enter a name for your category"
              size="small"
            />
          </div>
          <div>
            <Typography sx={{ mb: 1, fontWeight: 600 }}>Prompt</Typography>
            <RHFTextEditor
              name="prompt"
              label="Prompt"
              placeholder="Enter a prompt for your category"
              disabled={isManual}
              style={{ height: 'max(72px, 100vh - 650px)' }}
            />
          </div>
          <div>
            <Typography sx={{ mb: 1, fontWeight: 600 }}>Note Style</Typography>
            <RHFToggleButtonGroup
              name="detailLevel"
              size="large"
              fullWidth
              disabled={isManual}
              aria-label="Note Style"
            >
              {DETAIL_BUTTONS.map(({ value, label, icon }) => (
                <ToggleButton key={value} value={value} sx={{ gap: 1 }}>
                  <AppIcon icon={icon} />
                  {label}
                </ToggleButton>
              ))}
            </RHFToggleButtonGroup>
          </div>
        </DialogContent>
        <DialogActions>
          <Button size="small" variant="outlined" color="grey" onClick={onClose}>
            Cancel
          </Button>
          <LoadingButton
            type="submit"
            size="small"
            variant="contained"
            loading={isUpdating}
            disabled={isUpdating}
          >
            Update
          </LoadingButton>
        </DialogActions>
      </FormProvider>
    </StyledDialog>
  );
}
