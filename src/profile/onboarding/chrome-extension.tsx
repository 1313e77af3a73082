import { Button, Typography } from '@mui/material';
import { useState } from 'react';
import { settings } from '../../core/settings.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { useOneAtATime } from '../../ui/use-one-at-a-time.ts';
import { NextButton, SkipButton, StepCard, type StepProps } from './step-card.tsx';

const EXTENSION_URL = `${settings.extensionStoreUrl}/${settings.extensionId}`;

interface Props extends StepProps {
  detectExtension: () => Promise<boolean>;
}

/** The step that opens the extension's store page and then checks whether it was installed. */
export function ChromeExtension({ detectExtension, completeStep, skipStep }: Props) {
  const [isInstalling, setIsInstalling] = useState(false);
  const verify = useOneAtATime(async () => ((await detectExtension()) ? completeStep() : skipStep()));
  return (
    <StepCard
      title="Install Noterra's Browser Extension"
      description={
        <>
          <Typography>
            Launch Noterra, start meetings, and keep recruiting moving, all without breaking your flow.
          </Typography>
          <Typography>
            With the browser extension, you can start meetings instantly, jump straight to your Noterra
            dashboard and conference your meeting bot into your calls.
          </Typography>
          <Typography>
            We recommend installing the extension and logging in now for the smoothest experience.
          </Typography>
        </>
      }
      actions={
        isInstalling ? (
          <NextButton onClick={verify}>Next</NextButton>
        ) : (
          <>
            <Button
              variant="contained"
              fullWidth
              href={EXTENSION_URL}
              target="_blank"
              rel="noopener noreferrer"
              endIcon={<AppIcon icon="material-symbols:open-in-new" />}
              onClick={() => setIsInstalling(true)}
            >
              Install Extension
            </Button>
            <SkipButton onClick={skipStep} />
          </>
        )
      }
    >
      <Typography>Once installed return here to continue onboarding.</Typography>
    </StepCard>
  );
}
