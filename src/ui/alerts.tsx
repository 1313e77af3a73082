import { Alert, Button, Collapse, GlobalStyles, Portal, Snackbar } from '@mui/material';
import { createContext, type ReactNode, useContext, useMemo, useState, useSyncExternalStore } from 'react';
import { AppIcon, type IconName } from './app-icon.tsx';
import { CloseButton } from './close-button.tsx';
import { closeNotice, useNotice } from './notices.ts';

export type AlertSeverity = 'success' | 'error' | 'warning' | 'info';
type AlertTheme = 'dark' | 'light';

export interface OptionalAlertAction {
  label: string;
  onClick: () => void;
}

export type ShowAlert = (
  message?: string,
  severity?: AlertSeverity,
  alertTheme?: AlertTheme,
  action?: OptionalAlertAction,
) => void;

interface AlertContent {
  message: string;
  severity?: AlertSeverity;
  alertTheme?: AlertTheme;
  action?: OptionalAlertAction;
  /** Number of the alert, counted up so that each one is shown for its full time. */
  number: number;
}

const HIDE_AFTER_MS = 5000;

/** CSS anchor name of the navigation, which alerts must not cover. */
export const NAVIGATION_ANCHOR = '--navigation';

/** CSS anchor name of a form's head that stays in view, whose buttons alerts often speak of. */
export const FORM_HEAD_ANCHOR = '--form-head';

/** CSS anchor name of the free space in the navigation's first row. */
export const ROOM_ANCHOR = '--navigation-room';

/**
 * Where CSS anchors can be relied on. Firefox doesn't count how far the page was scrolled, and alerts would stand below the
 * window. Without anchors they stand at its top.
 */
const KNOWS_ANCHORS = '@supports (top: anchor(top)) and (not (-moz-appearance: none))';

/**
 * Position of an alert: in the free space of the navigation, where it covers nothing. A long alert takes the whole
 * first row, and in a narrow window it is below the navigation and the form's buttons. With an open dialog this doesn't apply, since the
 * navigation can't be used then.
 */
const PLACE = {
  transition: 'top 0.2s',
  [KNOWS_ANCHORS]: {
    'body:not(:has(> .MuiDialog-root)) > &': {
      top: `calc(anchor(${FORM_HEAD_ANCHOR} bottom, anchor(${NAVIGATION_ANCHOR} bottom, 16px)) + 8px)`,
      '@media (min-width: 960px)': {
        top: `calc(anchor(${ROOM_ANCHOR} top, anchor(${NAVIGATION_ANCHOR} bottom, 16px)) + 6px)`,
        // An alert with two lines ends just above the text of the second row.
        bottom: `calc(anchor(${ROOM_ANCHOR} bottom, 16px) - 16px)`,
        left: `anchor(${ROOM_ANCHOR} left, 0px)`,
        right: `anchor(${ROOM_ANCHOR} right, 0px)`,
        width: 'fit-content',
        maxWidth: `anchor-size(${ROOM_ANCHOR} width, 540px)`,
        height: 'fit-content',
        mx: 'auto',
        transform: 'none',
        positionTryFallbacks: '--first-row',
        '& .MuiAlert-root': { maxWidth: 'none' },
      },
    },
  },
};

/**
 * Position of a notice, which may stay for long: above the window's lower corner, where it covers no navigation and no
 * button of a recording. A phone has the window of a call there.
 */
const NOTICE_PLACE = {
  [KNOWS_ANCHORS]: { top: `calc(anchor(${NAVIGATION_ANCHOR} bottom, 16px) + 8px)` },
  '@media (min-width: 960px)': {
    inset: 'auto auto 112px 24px',
    maxWidth: 480,
    transform: 'none',
  },
};

const FALLBACK = (
  <GlobalStyles
    styles={{ '@position-try --first-row': { bottom: 0, left: 16, right: 16, maxWidth: 'none' } }}
  />
);

/** Texts for codes of the service that callers pass as they are. */
const errorCodes: Record<string, string> = {
  invalid_meeting_platform: 'Meeting platform not supported',
};

interface AlertColors {
  surface: string;
  border: string;
  text: string;
  close: string;
}

const COLORS: Record<AlertSeverity | AlertTheme, AlertColors> = {
  success: { surface: '#E0F5D6', border: '#A3E283', text: '#318500', close: '#59B62A' },
  info: { surface: '#CCE2FF', border: '#A3CAFF', text: '#0057CC', close: '#0068F5' },
  warning: { surface: '#FFF7CC', border: '#FFE666', text: '#857000', close: '#857000' },
  error: { surface: '#FFE0E0', border: '#FFADAD', text: '#E00000', close: '#E00000' },
  dark: { surface: '#E0E0E0', border: '#CCC', text: '#4D4D4D', close: '#666666' },
  light: { surface: '#FFF', border: '#E6E6E6', text: '#4D4D4D', close: '#666666' },
};

const ACTION_COLORS: Record<AlertSeverity, { background: string; text: string }> = {
  success: { background: '#F2FFEB', text: '#43841F' },
  info: { background: '#EBF3FF', text: '#0068F5' },
  warning: { background: '#FFFCEB', text: '#857000' },
  error: { background: '#E00000', text: '#FFEBEB' },
};

const ICONS: Record<AlertSeverity, IconName> = {
  success: 'mdi:check-circle',
  info: 'mdi:information',
  warning: 'mdi:alert',
  error: 'mdi:alert-circle',
};

const AlertContext = createContext<{ showAlert: ShowAlert }>({ showAlert: () => {} });

/** Provides `showAlert`, with which every screen reports the result of an action. */
export const useAlertContext = () => useContext(AlertContext);

function actionLook({ severity, alertTheme }: AlertContent) {
  if (severity)
    return { backgroundColor: ACTION_COLORS[severity].background, color: ACTION_COLORS[severity].text };
  return alertTheme ? { color: '#666' } : {};
}

/** Shows one alert at the top of the window; a new one replaces it. A notice stands beside it. */
export function AlertProvider({ children }: { children: ReactNode }) {
  const [alert, setAlert] = useState<AlertContent>({ message: '', number: 0 });
  const close = () => setAlert((current) => ({ ...current, message: '' }));

  const context = useMemo(() => {
    const showAlert: ShowAlert = (message, severity, alertTheme, action) => {
      const known = Object.hasOwn(errorCodes, message ?? '') ? errorCodes[message ?? ''] : undefined;
      const text = known ?? message ?? "We can't complete your request right now.";
      setAlert(({ number }) => ({ message: text, severity, alertTheme, action, number: number + 1 }));
    };
    return { showAlert };
  }, []);

  return (
    <AlertContext value={context}>
      {children}
      <NoticeView />
      {/* At the end of the page, where an open dialog doesn't hide it from screen readers. */}
      <Portal>
        {FALLBACK}
        <AlertView alert={alert} onClose={close} />
      </Portal>
    </AlertContext>
  );
}

function NoticeView() {
  const { notice } = useNotice();
  return notice && <AlertView alert={{ ...notice, number: 0 }} stays onClose={closeNotice} />;
}

function listenToVisibility(listener: () => void): () => void {
  document.addEventListener('visibilitychange', listener);
  return () => document.removeEventListener('visibilitychange', listener);
}

interface ViewProps {
  alert: AlertContent;
  /** Whether only its button closes it. */
  stays?: boolean;
  onClose: () => void;
}

function AlertView({ alert, stays = false, onClose }: ViewProps) {
  const { action, alertTheme, message, severity } = alert;
  const colors = COLORS[alertTheme ?? severity ?? 'success'];
  // Alerts wait until the window is seen: one may tell that nothing is recorded any more.
  const isSeen = useSyncExternalStore(listenToVisibility, () => document.visibilityState === 'visible');
  // Keeps the text while the alert folds away.
  const [shown, setShown] = useState(message);
  if (message && message !== shown) setShown(message);

  return (
    <Snackbar
      key={alert.number}
      open={message !== ''}
      autoHideDuration={isSeen && !stays ? HIDE_AFTER_MS : null}
      onClose={stays ? undefined : onClose}
      anchorOrigin={{ vertical: 'top', horizontal: 'center' }}
      slots={{ transition: Collapse }}
      sx={stays ? NOTICE_PLACE : PLACE}
    >
      <Alert
        severity={severity ?? 'success'}
        icon={<AppIcon icon={severity ? ICONS[severity] : 'mdi:bell-outline'} />}
        action={
          <>
            {action && (
              <Button
                size="small"
                onClick={action.onClick}
                sx={{ textTransform: 'none', minWidth: 'max-content', ...actionLook(alert) }}
              >
                {action.label}
              </Button>
            )}
            <CloseButton size="small" onClick={onClose} sx={{ color: colors.close }} />
          </>
        }
        sx={{
          minHeight: 56,
          py: 0,
          alignItems: 'center',
          borderRadius: 1,
          border: `1px solid ${colors.border}`,
          backgroundColor: colors.surface,
          transition: 'background-color 0.3s, border-color 0.3s, color 0.3s',
          '& .MuiAlert-message, & .MuiAlert-icon': { color: colors.text },
          '& .MuiAlert-icon': { opacity: 1 },
          position: 'relative',
          overflow: 'hidden',
          '&::after': {
            content: '""',
            position: 'absolute',
            inset: 0,
            pointerEvents: 'none',
            background:
              'linear-gradient(115deg, transparent 40%, rgba(255, 255, 255, 0.5) 50%, transparent 60%)',
            transform: 'translateX(-100%)',
          },
          '&:hover::after': { transform: 'translateX(100%)', transition: 'transform 1.1s' },
        }}
      >
        {shown}
      </Alert>
    </Snackbar>
  );
}
