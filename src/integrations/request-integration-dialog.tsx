import { yupResolver } from '@hookform/resolvers/yup';
import { Stack } from '@mui/material';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { openSupportMail } from '../core/support-mail.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';

const schema = object({
  name: string().required('Integration name is required'),
  website: string().required('Website is required'),
  description: string().defined(),
});

/** Dialog that prepares a mail to support, which the member sends. */
export function RequestIntegrationDialog({ onClose }: { onClose: () => void }) {
  const methods = useForm({
    resolver: yupResolver(schema),
    defaultValues: { name: '', website: '', description: '' },
  });
  return (
    <DialogFrame
      title="Request an Integration"
      onClose={onClose}
      methods={methods}
      keptAs="requested integration"
      submitLabel="Request Integration"
      onSubmit={({ name, website, description }) => {
        openSupportMail(
          `Request New Integration - ${name}`,
          `Integration Name: ${name}\nWebsite: ${website}\nDescription: ${description}`,
        );
        onClose();
      }}
    >
      <Stack sx={{ gap: 2 }}>
        <RHFTextField
          autoFocus
          name="name"
          label="Platform Name"
          placeholder="Enter the name of the platform"
        />
        <RHFTextField name="website" label="Website" placeholder="https://www.example.com" />
        <RHFTextField
          name="description"
          label="Description (optional)"
          placeholder="Describe the reason for the request"
          multiline
          rows={4}
        />
      </Stack>
    </DialogFrame>
  );
}
