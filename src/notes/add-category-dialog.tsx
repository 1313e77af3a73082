import { yupResolver } from '@hookform/resolvers/yup';
import Button from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import ToggleButton from '@mui/material/ToggleButton';
import Typography from '@mui/material/Typography';
import { useId } from 'react';
import { useForm } from 'react-hook-form';
import { array, boolean, number, object, string } from 'yup';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { RHFSwitch } from '../ui/form/rhf-switch.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { RHFToggleButtonGroup } from '../ui/form/rhf-toggle-button-group.tsx';
import { Logger } from '../ui/logger.ts';
import { StyledDialog } from '../ui/styled-dialog.tsx';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';

export interface NewCategory {
  name: string;
  /** What the service is to write about. */
  prompt: string;
  /** The note's style; -1 is none. */
  detailLevel: number;
  /** The service writes nothing for it. */
  manualOnly: boolean;
  externalFieldIds: string[];
}

interface Props {
  open: boolean;
  onClose: () => void;
  /** Sends the new category and reports what came of it. */
  /** Fails, once the member was told, when the category can't be added; the dialog then keeps what was typed. */
  onAddCategory: (category: NewCategory) => Promise<unknown>;
  noteStyles: readonly { value: number; label: string; icon: IconName }[];
}

const NO_STYLE = -1;

const schema = object({
  name: string().trim().defined().required('Category name is required'),
  prompt: string()
    .defined()
    .when('manualOnly', ([isManual], prompt) =>
      isManual ? prompt : prompt.trim().required('Prompt is required'),
    ),
  detailLevel: number()
    .defined()
    .transform((value, given) => (given === null ? NO_STYLE : value))
    .min(NO_STYLE)
    .max(1),
  manualOnly: boolean().defined(),
  externalFieldIds: array(string().required()).defined(),
});

const EMPTY: NewCategory = {
  name: '',
  prompt: '',
  detailLevel: 0.5,
  manualOnly: false,
  externalFieldIds: [],
};

export function AddCategoryDialog({ open, onClose, ...form }: Props) {
  const titleId = useId();
  return (
    <StyledDialog
      open={open}
      onClose={onClose}
      aria-labelledby={titleId}
      sx={{ '& .MuiDialog-paper': { minWidth: { xs: 'min(380px, calc(100% - 32px))', md: 600 } } }}
    >
      <DialogTitle id={titleId}>Add a Database Note</DialogTitle>
      <IconButton aria-label="close" onClick={onClose} sx={{ position: 'absolute', right: 12, top: 12 }}>
        <AppIcon icon="mdi:close" />
      </IconButton>
      {open && <CategoryForm onClose={onClose} {...form} />}
    </StyledDialog>
  );
}

function CategoryForm({ onClose, onAddCategory, noteStyles }: Omit<Props, 'open'>) {
  const methods = useForm({ defaultValues: EMPTY, resolver: yupResolver(schema) });
  const isManual = methods.watch('manualOnly');
  const promptId = useId();
  const submit = useOneAtATime(async (category: NewCategory) => {
    try {
      await onAddCategory(category);
      onClose();
    } catch (error) {
      Logger.warn('The category was not added:', error);
    }
  });
  return (
    <FormProvider methods={methods} onSubmit={submit}>
      <DialogContent sx={{ display: 'grid', gap: 2 }}>
        <Typography sx={{ color: 'text.secondary' }}>
          Add a database note just for this call. We will takes notes for you.
        </Typography>
        <div>
          <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mb: 1 }}>
            <Typography sx={{ fontWeight: 600 }}>Note Title</Typography>
            <Stack direction="row" component="label" sx={{ alignItems: 'center', gap: 1 }}>
              <RHFSwitch name="manualOnly" />
              <Typography variant="body2">Manual Only</Typography>
            </Stack>
          </Stack>
          <RHFTextField
            name="name"
            placeholder="Enter a title of your note"
            slotProps={{ htmlInput: { 'aria-label': 'Note Title' } }}
          />
        </div>
        <div>
          <Typography component="label" htmlFor={promptId} sx={{ display: 'block', mb: 1, fontWeight: 600 }}>
            Prompt
          </Typography>
          <RHFTextField
            id={promptId}
            name="prompt"
            multiline
            rows={5}
            disabled={isManual}
            placeholder="Describe what you want this note to be about? e.g What is the participants expected compensation range?"
          />
        </div>
        <div>
          <Typography sx={{ fontWeight: 600, mb: 1 }}>Note Style</Typography>
          <RHFToggleButtonGroup
            name="detailLevel"
            aria-label="Note Style"
            size="large"
            fullWidth
            disabled={isManual}
          >
            {noteStyles.map(({ value, label, icon }) => (
              <ToggleButton key={value} value={value} sx={{ gap: 1 }}>
                <AppIcon icon={icon} />
                {label}
              </ToggleButton>
            ))}
          </RHFToggleButtonGroup>
        </div>
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" color="grey" size="small" onClick={onClose}>
          Cancel
        </Button>
        <Button type="submit" variant="contained" size="small">
          Add Note
        </Button>
      </DialogActions>
    </FormProvider>
  );
}
