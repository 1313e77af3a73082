import { Box, Button, IconButton, Stack, Typography } from '@mui/material';
import { useFormContext, useWatch } from 'react-hook-form';
import { AppIcon } from '../../ui/app-icon.tsx';
import { ADDRESS_KEYBOARD, RHFTextField } from '../../ui/form/rhf-text-field.tsx';

const ILLUSTRATION_WIDTH = 252;

/** An empty row. Its id keeps its text in place while other rows are removed. */
export const newInvitee = () => ({ id: crypto.randomUUID(), name: '', email: '' });

interface InviteForm {
  invitees: ReturnType<typeof newInvitee>[];
}

/** Rows for people to invite. The form around them validates and sends them. */
export function InvitePanel({ maxInvitees }: { maxInvitees: number }) {
  const { setValue, formState } = useFormContext<InviteForm>();
  const invitees = useWatch<InviteForm, 'invitees'>({ name: 'invitees' });
  const change = (rows: InviteForm['invitees']) =>
    setValue('invitees', rows, { shouldValidate: formState.isSubmitted });

  return (
    <Box
      sx={{
        display: 'flex',
        borderRadius: 2,
        overflow: 'hidden',
        background: 'linear-gradient(100deg, #FDEBFF, #F3E8FF 60%, #EBE4FF)',
      }}
    >
      <InviteIllustration />
      <Stack sx={{ flex: 1, minWidth: 0, gap: 2, p: { xs: 2, sm: 3 } }}>
        <Box sx={{ maxWidth: 350 }}>
          <Typography variant="h4" component="h3">
            Invite
          </Typography>
          <Typography variant="body2" sx={{ mt: 0.5 }}>
            Invite up to {maxInvitees} people at a time, and they will receive an email invitation at the
            address you provide.
          </Typography>
        </Box>
        {invitees.map(({ id }, index) => (
          <Stack key={id} direction="row" sx={{ alignItems: 'flex-start', gap: 1, maxWidth: 640 }}>
            <Stack
              direction={{ xs: 'column', sm: 'row' }}
              sx={{ flex: 1, minWidth: 0, gap: { xs: 1, sm: 0 }, alignItems: 'flex-start' }}
            >
              {/* Focused at once in a new row, so that the member can go on typing. */}
              <InviteeField name={`invitees.${index}.name`} label="Name" width={4} autoFocus={index > 0} />
              <JoinConnector />
              <InviteeField name={`invitees.${index}.email`} label="Email address" width={5} isAddress />
            </Stack>
            {invitees.length > 1 && (
              <IconButton
                aria-label={`Remove person ${index + 1}`}
                onClick={() => change(invitees.toSpliced(index, 1))}
              >
                <AppIcon icon="mdi:close" />
              </IconButton>
            )}
          </Stack>
        ))}
        {invitees.length < maxInvitees && (
          <Button
            size="small"
            startIcon={<AppIcon icon="mdi:plus" />}
            onClick={() => change([...invitees, newInvitee()])}
            sx={{ alignSelf: 'flex-start' }}
          >
            Add Another
          </Button>
        )}
      </Stack>
    </Box>
  );
}

interface FieldProps {
  name: string;
  label: string;
  width: number;
  isAddress?: boolean;
  autoFocus?: boolean;
}

const InviteeField = ({ label, width, isAddress = false, ...field }: FieldProps) => (
  <RHFTextField
    {...field}
    placeholder={label}
    size="small"
    slotProps={{ htmlInput: { 'aria-label': label, ...(isAddress && ADDRESS_KEYBOARD) } }}
    boxSx={{ flex: { sm: width }, minWidth: 0 }}
    sx={{ '& .MuiInputBase-root': { bgcolor: 'background.paper' } }}
  />
);

/** Shape that joins the two fields of a row. */
const JoinConnector = () => (
  <Box
    component="svg"
    viewBox="0 0 16 12"
    aria-hidden
    sx={{ flex: 'none', width: 16, height: 12, mt: '14px', display: { xs: 'none', sm: 'block' } }}
  >
    <path d="M0 0c3 4 13 4 16 0v12c-3-4-13-4-16 0z" fill="#fff" />
  </Box>
);

/** Decoration, shown only on wide screens. */
const InviteIllustration = () => (
  <Box
    aria-hidden
    sx={{
      display: { xs: 'none', lg: 'grid' },
      placeItems: 'center',
      flex: 'none',
      width: ILLUSTRATION_WIDTH,
      color: 'primary.main',
      background:
        'linear-gradient(#fff8 1px, transparent 1px) 0 0 / 28px 28px, linear-gradient(90deg, #fff8 1px, transparent 1px) 0 0 / 28px 28px',
    }}
  >
    <Box
      sx={{
        display: 'grid',
        placeItems: 'center',
        width: 88,
        height: 88,
        borderRadius: '50%',
        border: '2px dashed',
        bgcolor: 'background.paper',
      }}
    >
      <AppIcon icon="mdi:email-plus-outline" width={40} height={40} />
    </Box>
  </Box>
);
