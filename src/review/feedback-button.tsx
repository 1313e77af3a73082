import { Button, Tooltip } from '@mui/material';
import { useEffect, useState } from 'react';
import type { Meeting } from '../meetings/meeting.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { getLocalStorage, setLocalStorage } from '../ui/local-storage.ts';
import { getSessionStorage, setSessionStorage } from '../ui/session-storage.ts';
import { feedbackOptions } from './feedback.ts';
import { FeedbackDialog } from './feedback-dialog.tsx';
import { useIdleTimeout } from './use-idle-timeout.ts';

const IDLE_MS = 30_000;
const WEEK_MS = 7 * 24 * 3_600_000;
const SHOWN = 'feedback-dialog-shown';
const OPTED_OUT_UNTIL = 'feedback-optout-until';

/** Whether the survey may open by itself: once a session, for a recent meeting without feedback. */
function mayOpenByItself({ status, startTime, tags }: Meeting): boolean {
  const optedOut = Date.parse(getLocalStorage(OPTED_OUT_UNTIL, '')) > Date.now();
  return (
    status === 'completed' &&
    Date.parse(startTime) > Date.now() - WEEK_MS &&
    !tags.includes('feedbackSubmitted') &&
    !optedOut &&
    !getSessionStorage(SHOWN, false)
  );
}

export function FeedbackButton({ meeting }: { meeting: Meeting }) {
  const [opened, setOpened] = useState<'by-member' | 'by-itself'>();
  const isIdle = useIdleTimeout(IDLE_MS);

  useEffect(() => {
    // Members who are reading in another dialog are not interrupted.
    const isReading = document.querySelector('[role="dialog"]') !== null;
    if (!isIdle || isReading || !mayOpenByItself(meeting)) return;
    setSessionStorage(SHOWN, true);
    setOpened((before) => before ?? 'by-itself');
  }, [isIdle, meeting]);

  const optOut = () => {
    setLocalStorage(OPTED_OUT_UNTIL, new Date(Date.now() + WEEK_MS).toISOString());
    setOpened(undefined);
  };

  return (
    <>
      <Tooltip describeChild title="Got a sec? Help us improve Noterra">
        <Button
          variant="outlined"
          color="grey"
          onClick={() => setOpened('by-member')}
          sx={{ flexShrink: 0, height: 42, gap: 0.5, textTransform: 'none', whiteSpace: 'nowrap' }}
        >
          How did we do?
          {feedbackOptions.map(({ mode, picture }) => (
            <AppIcon key={mode} icon={picture} fontSize="large" />
          ))}
        </Button>
      </Tooltip>
      {opened && (
        <FeedbackDialog
          meeting={meeting}
          isDialogAutoOpened={opened === 'by-itself'}
          onClose={() => setOpened(undefined)}
          onDialogOptOut={optOut}
        />
      )}
    </>
  );
}
