import { yupResolver } from '@hookform/resolvers/yup';
import { Button, Stack, Typography } from '@mui/material';
import { useId } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { knowldgeHubUrls } from '../../../core/help-center.ts';
import { AppIcon } from '../../../ui/app-icon.tsx';
import { ContentPanel } from '../../../ui/content-panel.tsx';
import { FormProvider } from '../../../ui/form/form-provider.tsx';
import { RHFTextField } from '../../../ui/form/rhf-text-field.tsx';
import { LabelWithPaste } from './label-with-paste.tsx';
import { LearnMore, PopoverForm, SourcePopover, useOpening } from './source-popover.tsx';

const schema = object({
  path: string()
    .trim()
    .defined()
    .matches(/^https:\/\//, 'The url must start with "https://"'),
});

interface Props {
  isCompact: boolean;
  /** Address of the video meeting, if there is one. */
  defaultValue: string;
  defaultOpen: boolean;
  onConnect: (joinUrl: string, finishOnTermination: boolean) => void;
}

/** Form that sends a bot to a video meeting's address. */
export function ConnectBotCallPopover({ isCompact, defaultValue, defaultOpen, onConnect }: Props) {
  const [isOpen, setIsOpen] = useOpening(defaultOpen && defaultValue !== '');

  const methods = useForm({ defaultValues: { path: defaultValue }, resolver: yupResolver(schema) });
  const fieldId = useId();
  const close = () => setIsOpen(false);
  const submit = ({ path }: { path: string }) => {
    close();
    onConnect(path, false);
  };
  return (
    <SourcePopover
      icon="fluent:bot-add-24-regular"
      label="Connect Meeting Bot"
      isCompact={isCompact}
      open={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={close}
      heading="Connect a Bot"
    >
      <Typography sx={{ color: 'text.secondary' }}>
        A bot joins your video meeting, records it and takes notes.{' '}
        <LearnMore href={knowldgeHubUrls.connectBot} />
      </Typography>
      {methods.watch('path') !== '' && (
        <ContentPanel color="info" sx={{ mt: 2, px: 2 }}>
          <Stack direction="row" sx={{ gap: 1, alignItems: 'center' }}>
            <AppIcon icon="material-symbols:info" sx={{ color: 'info.main' }} />
            <Typography variant="body2">It may take up to 30 seconds to join the bot.</Typography>
          </Stack>
        </ContentPanel>
      )}
      <FormProvider methods={methods} onSubmit={submit}>
        <PopoverForm
          onCancel={close}
          submit={
            <Button type="submit" variant="contained" size="small">
              Connect Bot
            </Button>
          }
        >
          <LabelWithPaste
            label="Meeting Join URL"
            htmlFor={fieldId}
            onPaste={(text) => methods.setValue('path', text)}
          />
          <RHFTextField
            id={fieldId}
            name="path"
            placeholder="Paste Meeting URL"
            helperText="Paste meeting url from Google Meet, Zoom and Teams."
          />
        </PopoverForm>
      </FormProvider>
    </SourcePopover>
  );
}
