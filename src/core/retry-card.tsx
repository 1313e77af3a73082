import { Card, Collapse, Stack, Typography } from '@mui/material';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useAlertContext } from '../ui/alerts.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { instance } from './api/client.ts';
import { endpoints } from './api/endpoints.ts';

const MAX_RETRIES = 12;
const SECONDS_BETWEEN_PINGS = 5;

async function ping(): Promise<unknown> {
  return (await instance.get(endpoints.v1.ping)).data;
}

interface PingCountdown {
  onSuccess?: () => void;
  onAttemptLimitReached?: () => void;
}

/** Counts down and asks the service every 5 s whether it is back, until that has failed too often. */
function usePingCountdown({ onSuccess, onAttemptLimitReached }: PingCountdown) {
  const [countDown, setCountDown] = useState(SECONDS_BETWEEN_PINGS);
  const failures = useRef(0);
  const ticker = useRef<ReturnType<typeof setInterval>>(undefined);
  const stopRetries = () => clearInterval(ticker.current);

  const askAfterService = useEffectEvent(async () => {
    const answer = await ping().catch(() => undefined);
    if (answer === 'Pong') return onSuccess?.();
    failures.current++;
    if (failures.current === MAX_RETRIES) onAttemptLimitReached?.();
  });

  useEffect(() => {
    let left = SECONDS_BETWEEN_PINGS;
    ticker.current = setInterval(() => {
      if (failures.current >= MAX_RETRIES) return;
      left--;
      if (left === 0) {
        left = SECONDS_BETWEEN_PINGS;
        askAfterService();
      }
      setCountDown(left);
    }, 1000);
    return () => clearInterval(ticker.current);
  }, []);

  return { countDown, stopRetries };
}

/** Countdown that reloads the page as soon as the service answers again. */
function RetryTimer() {
  const { showAlert } = useAlertContext();
  const [gaveUp, setGaveUp] = useState(false);
  const { countDown, stopRetries } = usePingCountdown({
    onSuccess: () => window.location.reload(),
    onAttemptLimitReached: () => {
      showAlert('Maximum retries attempted. Please reload the page', 'error');
      stopRetries();
      setGaveUp(true);
    },
  });
  return (
    <Collapse in={!gaveUp}>
      <Typography color="textSecondary">Page will reload in {countDown} seconds</Typography>
    </Collapse>
  );
}

interface MessageCardProps {
  title: string;
  message: ReactNode;
  action?: string;
  onAction: () => Promise<unknown>;
  secondaryAction?: string;
  onSecondaryAction?: () => Promise<unknown>;
}

/** Message in place of the application when it can't go on without the service. */
function MessageCard(props: MessageCardProps) {
  const { title, message, action, onAction, secondaryAction, onSecondaryAction } = props;
  const [busy, setBusy] = useState(false);
  const run = async (operation?: () => Promise<unknown>) => {
    setBusy(true);
    await operation?.();
    setBusy(false);
  };

  return (
    <Stack role="alert" sx={{ minHeight: '100%', alignItems: 'center', justifyContent: 'center', p: 2 }}>
      <Card sx={{ width: 600, maxWidth: '100%', p: 4 }}>
        <Stack spacing={2} sx={{ alignItems: 'center', textAlign: 'center' }}>
          <Stack spacing={1} sx={{ alignItems: 'center' }}>
            <Typography variant="h2" component="h1">
              {title}
            </Typography>
            <Typography>{message}</Typography>
            <RetryTimer />
          </Stack>
          {action && (
            <SteadyButton variant="contained" disabled={busy} onClick={() => run(onAction)}>
              {action}
            </SteadyButton>
          )}
          {secondaryAction && (
            <SteadyButton disabled={busy} onClick={() => run(onSecondaryAction)}>
              {secondaryAction}
            </SteadyButton>
          )}
        </Stack>
      </Card>
    </Stack>
  );
}

interface LoadingFailedCardProps {
  onReload: () => Promise<unknown>;
  onReset: () => Promise<unknown>;
}

/** Message for when the data that every screen needs can't be read. */
export function LoadingFailedCard({ onReload, onReset }: LoadingFailedCardProps) {
  return (
    <MessageCard
      title="Something went wrong"
      message={
        <>
          We couldn't load some required information. <br />
          Please reload or try again later.
        </>
      }
      action="Reload"
      onAction={onReload}
      secondaryAction="Reset Application"
      onSecondaryAction={onReset}
    />
  );
}
