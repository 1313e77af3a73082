import { Box, Typography } from '@mui/material';
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { getCallerId, refreshCallerIds } from '../../telephony/caller-ids.ts';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { SteadyButton } from '../../ui/steady-button.tsx';
import { SkipButton, StepCard, type StepProps } from './step-card.tsx';
import { usePoll } from './use-poll.ts';

const CODE_LIFETIME_SECONDS = 60;

interface Props extends StepProps {
  teamId: string;
  /** Code to type on the phone; undefined while another call is being placed. */
  code?: string;
  isCalling: boolean;
  onCallAgain: () => void;
}

/** Shows the code for the verification call and waits until it was typed on the phone. */
export function VerificationCall({ teamId, code, isCalling, onCallAgain, completeStep, skipStep }: Props) {
  const queryClient = useQueryClient();
  const [secondsLeft, setSecondsLeft] = useState(CODE_LIFETIME_SECONDS);
  // If the call couldn't be placed, there is no code to wait for.
  const isOver = secondsLeft === 0 || (!code && !isCalling);
  useEffect(() => {
    if (isOver) return;
    const timer = setInterval(() => setSecondsLeft((seconds) => Math.max(0, seconds - 1)), 1000);
    return () => clearInterval(timer);
  }, [isOver]);
  const { start, isPolling } = usePoll({
    interval: 2000,
    timeout: 15_000,
    isThere: async () => (await getCallerId({ teamId })).data.phoneNumbers.length > 0,
    onSuccess: async () => {
      await refreshCallerIds(queryClient, teamId);
      completeStep();
    },
    onTimeout: skipStep,
  });
  return (
    <StepCard
      title="Verify Your Phone Number"
      description={
        <Typography>
          You should be receiving a call right now. When prompted, enter the code below on your phone to
          verify your number.
        </Typography>
      }
      actions={
        <>
          <LoadingButton
            variant="contained"
            fullWidth
            loading={isPolling}
            disabled={isPolling}
            onClick={start}
          >
            Next
          </LoadingButton>
          <SkipButton onClick={skipStep} />
        </>
      }
    >
      <Box sx={{ p: 2, borderRadius: 1, bgcolor: 'elevation.3', textAlign: 'center' }}>
        <Typography sx={{ fontSize: 20, fontWeight: 600, letterSpacing: 2 }}>{code ?? '******'}</Typography>
      </Box>
      <Typography component="div" align="center" sx={{ minHeight: 56 }}>
        {isOver ? (
          <>
            Did not receive the call?{' '}
            <SteadyButton
              size="small"
              disabled={isCalling}
              onClick={() => {
                setSecondsLeft(CODE_LIFETIME_SECONDS);
                onCallAgain();
              }}
            >
              Request another call
            </SteadyButton>
          </>
        ) : (
          `This code will expire in ${secondsLeft} seconds.`
        )}
      </Typography>
    </StepCard>
  );
}
