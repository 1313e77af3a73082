import {
  Box,
  Chip,
  Divider,
  GlobalStyles,
  Paper,
  Portal,
  Skeleton,
  Stack,
  Tooltip,
  Typography,
} from '@mui/material';
import type { Theme } from '@mui/material/styles';
import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { Suspense, useEffect, useState } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { useLocation } from 'react-router';
import { isActiveMeetingPath } from '../core/app-addresses.ts';
import { lazyPage } from '../core/page-loading.ts';
import { getContacts } from '../integrations/contacts.ts';
import { MemberAvatar } from '../members/member-avatar.tsx';
import { nameAtNumberQuery } from '../people/persons.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { formatTime } from '../ui/dates.ts';
import { HIDDEN_FROM_SIGHT } from '../ui/hidden-from-sight.ts';
import { LatePhoneNumber } from '../ui/late-phone-number.tsx';
import { useResizeObserver } from '../ui/use-resize-observer.ts';
import { COVERED_BELOW, VISIBLE_HEIGHT } from '../ui/visible-height.ts';
import { CallActions, RingingActions } from './call-buttons.tsx';
import {
  type ForeignEnd,
  isTalking,
  isUnheard,
  type OngoingCall,
  UNHEARD,
  useCalls,
  useForeignEnd,
  useRingTone,
} from './calls.ts';
import { LATE_SOUND, useLateSound } from './late-sound.ts';
import { Loadable } from './loadable.tsx';
import { callOf } from './phone-calls.ts';
import { CALL_KEY, useCallKey } from './use-call-key.ts';

const RecordingBanner = lazyPage(() => import('./recording-banner.tsx'), 'RecordingBanner');

/**
 * Chooses the calls that the window shows on a page. A meeting's live page has its own controls for the meeting's
 * call, and no call rings there.
 */
function findShownAt(pathname: string): (calls: readonly OngoingCall[]) => OngoingCall | undefined {
  if (!isActiveMeetingPath(pathname)) return (calls) => calls.at(-1);
  const onPage = callOf(pathname.slice(pathname.lastIndexOf('/') + 1));
  return (calls) => calls.findLast((call) => isTalking(call) && call !== onPage(calls));
}

const EDGE = { xs: 8, sm: 24 };

const CORNER = {
  position: 'fixed',
  right: EDGE,
  left: { xs: 8, sm: 'auto' },
  bottom: EDGE,
  width: { sm: 400 },
  // Above dialogs too, so that a call can be taken without closing one first.
  zIndex: ({ zIndex }: Theme) => zIndex.modal + 1,
} as const;

/** Dialogs but the one that fills the window, behind which no call is seen. */
const DIALOGS = 'body .MuiDialog-container:not(:has(> .MuiDialog-paperFullScreen))';

/** Keeps dialogs, whose buttons are at their end, from lying below the call: beside it or, in narrow windows, above it. */
const makeRoom = (height: number) => ({
  // A window that a keyboard has made low has room for one of both only.
  ':root': { [COVERED_BELOW]: `min(${height}px, 100dvh - 300px)` },
  [DIALOGS]: { maxHeight: VISIBLE_HEIGHT },
  '@media (min-width: 800px)': {
    ':root': { [COVERED_BELOW]: '0px' },
    [`${DIALOGS}::before, ${DIALOGS}::after`]: { content: '""', flex: '1 1 0', minWidth: 16 },
    [`${DIALOGS}::after`]: { minWidth: 440 },
  },
});

const KEY_NOTE = `Press ${CALL_KEY} to get to the buttons.`;

const Notice = ({ children }: { children: string }) => (
  <Typography role="status" variant="body2" sx={{ px: 2, py: 1, bgcolor: 'info.light' }}>
    {children}
  </Typography>
);

function formatForeignEnd({ endedBy, wasAway }: ForeignEnd): string {
  if (endedBy) return `${endedBy} has ended your phone call.`;
  return `Your phone call has ended${wasAway ? ' while your connection was away' : ''}.`;
}

/**
 * Window with the current or ringing phone call, on every page that doesn't show it itself. After a call, it stays as long as
 * its recording isn't stored.
 */
export function CallWindow() {
  const { pathname } = useLocation();
  const { showAlert } = useAlertContext();
  useEffect(
    () => useForeignEnd.subscribe(({ end }) => end && showAlert(formatForeignEnd(end), 'warning')),
    [showAlert],
  );
  const call = useCalls(findShownAt(pathname));
  const isLate = useLateSound();
  const isAboveBar = isActiveMeetingPath(pathname);
  useEffect(() => useRingTone.setState(!isAboveBar, true), [isAboveBar]);
  if (!call) {
    // A meeting's live page says it in its bar. Others have the dialer's button in the corner.
    if (!isLate || isAboveBar) return null;
    return (
      <Portal>
        <Paper elevation={8} sx={{ ...CORNER, bottom: 88, zIndex: 'drawer' }}>
          <Notice>{LATE_SOUND}</Notice>
        </Paper>
      </Portal>
    );
  }
  return (
    <>
      {/* Room below the page: on a phone the window covers its end, which can then be scrolled into view. */}
      <Box sx={{ height: 280, display: { sm: 'none' } }} />
      <Portal>
        <CallPopup key={call.id} call={call} isAboveBar={isAboveBar} />
      </Portal>
    </>
  );
}

function CallPopup({ call, isAboveBar }: { call: OngoingCall; isAboveBar: boolean }) {
  const { direction, callStatus, from, to } = call;
  const isIncoming = direction === 'INCOMING';
  const isLate = useLateSound();
  const { ref: frame, height = 0 } = useResizeObserver<HTMLElement>();
  useCallKey(frame, callStatus);
  return (
    <Paper
      ref={frame}
      component="section"
      aria-label="Active call"
      elevation={8}
      sx={{ ...CORNER, bottom: isAboveBar ? 88 : EDGE }}
    >
      <GlobalStyles styles={makeRoom(height + (isAboveBar ? 88 : 24))} />
      <Stack
        direction="row"
        sx={{ justifyContent: 'space-between', flexWrap: 'wrap', gap: 1, px: 2, py: 1.5 }}
      >
        <Typography variant="h5" component="h2" aria-label="Call direction">
          {isIncoming ? 'Incoming Call' : 'Outbound Call'}
        </Typography>
        <Typography variant="body2" sx={{ color: 'text.secondary' }} aria-label="My phone number">
          My Number: <LatePhoneNumber value={(isIncoming ? to : from) || 'Unknown'} />
        </Typography>
      </Stack>
      <Divider />
      <Stack sx={{ alignItems: 'center', gap: 1, px: 2, py: 2 }}>
        <OtherSide call={call} />
        <Typography aria-label="Caller phone number">
          <LatePhoneNumber value={(isIncoming ? from : to) || 'Unknown'} />
        </Typography>
        <CallDuration call={call} />
      </Stack>
      <Divider />
      {callStatus === 'in-progress' && (
        // If the banner fails, the call's controls must stay.
        <ErrorBoundary fallback={null}>
          <Suspense fallback={null}>
            <RecordingBanner teamId={call.teamId} />
          </Suspense>
        </ErrorBoundary>
      )}
      {isUnheard(call) && <Notice>{UNHEARD}</Notice>}
      {isLate && <Notice>{LATE_SOUND}</Notice>}
      <Stack direction="row" sx={{ justifyContent: 'center', flexWrap: 'wrap', gap: 1, px: 2, py: 1.5 }}>
        {callStatus === 'ringing' ? <RingingActions call={call} /> : <CallActions call={call} />}
      </Stack>
    </Paper>
  );
}

const contactsByPhoneQuery = (teamId?: string, phoneNumber?: string) =>
  queryOptions({
    queryKey: ['contacts', 'byPhone', teamId, phoneNumber],
    queryFn:
      teamId && phoneNumber
        ? ({ signal }) => getContacts({ teamId, limit: 10, hint: phoneNumber }, signal)
        : skipToken,
    select: ({ data }) => data,
  });

/** Name of the other side from the applicant-tracking system, else from the team's people. A caller always has one. */
function OtherSide({ call }: { call: OngoingCall }) {
  const { teamId, direction, callStatus, from, to, callerName } = call;
  const isIncoming = direction === 'INCOMING';
  const contacts = useQuery(contactsByPhoneQuery(teamId, isIncoming ? from : to));
  const { data: [contact, ...others] = [], isLoading } = contacts;
  // The service tells who is calling.
  const { data: called } = useQuery(nameAtNumberQuery(isIncoming ? undefined : teamId, to));
  const name = contact?.name || (isIncoming ? callerName || 'Unknown Caller' : called);
  if (!name) return null;
  return (
    <Stack direction="row" sx={{ alignItems: 'center', gap: 1, maxWidth: '100%' }}>
      {callStatus === 'ringing' && (
        <Box role="alert" sx={HIDDEN_FROM_SIGHT}>
          Incoming call from {name}. {KEY_NOTE}
        </Box>
      )}
      <Loadable loading={isLoading} placeholder={<Skeleton variant="circular" width={40} height={40} />}>
        <MemberAvatar name={name} />
      </Loadable>
      <Typography variant="h4" component="p" noWrap aria-label="Caller name">
        <Loadable loading={isLoading} placeholder={<Skeleton width={160} />}>
          {name}
        </Loadable>
      </Typography>
      {others.length > 0 && (
        <Tooltip title={others.map((other) => other.name).join(', ')}>
          <Chip size="small" label={`+${others.length}`} />
        </Tooltip>
      )}
    </Stack>
  );
}

function useCallDuration({ callStatus, callStartTime }: OngoingCall): string | undefined {
  const [now, setNow] = useState(Date.now);
  const isRunning = callStatus === 'in-progress' && callStartTime !== undefined;
  useEffect(() => {
    if (!isRunning) return;
    setNow(Date.now());
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [isRunning]);
  return isRunning ? formatTime(Math.max(0, now - callStartTime) / 1000) : undefined;
}

function CallDuration({ call }: { call: OngoingCall }) {
  const duration = useCallDuration(call);
  return (
    <Box sx={{ height: 24, display: 'grid', placeItems: 'center', color: 'text.secondary' }}>
      {duration ? (
        <Chip size="small" role="timer" label={duration} sx={{ fontVariantNumeric: 'tabular-nums' }} />
      ) : (
        call.callStatus !== 'ringing' && 'Connecting…'
      )}
      {call.callStatus === 'ringing' && (
        // Only for those who have their hands on the keys.
        <Typography
          aria-hidden
          variant="body2"
          sx={{
            visibility: 'hidden',
            '@media (hover: hover)': { 'body:has(:focus-visible) &': { visibility: 'visible' } },
          }}
        >
          {KEY_NOTE}
        </Typography>
      )}
    </Box>
  );
}
