import {
  Button,
  Checkbox,
  Paper,
  Skeleton,
  Stack,
  Table,
  TableBody,
  TableCell,
  TableContainer,
  TableHead,
  TableRow,
  Typography,
} from '@mui/material';
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useId, useState } from 'react';
import { useParams } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { findTeamPreference, useTeamPreferences } from '../core/team-preferences.ts';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import { useUnsavedText } from '../ui/typed-text/use-unsaved-text.ts';
import { useResponsive } from '../ui/use-responsive.ts';
import {
  type NotificationChoices,
  notificationsQuery,
  useUpdateNotificationsPreferences,
} from './notification-preferences.ts';
import { type NotificationType, notificationTypeMap } from './notification-types.ts';

const SECTIONS = ['Meetings', 'Integrations', 'Smart Notifications', 'VoIP & Phone'] as const;

interface Row {
  section: (typeof SECTIONS)[number];
  title: string;
  subtitle: string;
}

/** Where each type of e-mails stands, and its texts. */
const ROWS: Record<NotificationType, Row> = {
  MeetingTypeAutoAssigned: {
    section: 'Meetings',
    title: 'Meeting Type Predicted',
    subtitle: 'Get notified when we auto-assign a meeting type.',
  },
  MeetingFollowUpMaterial: {
    section: 'Meetings',
    title: 'Follow-up Materials',
    subtitle:
      'Automatically deliver selected follow-up materials once meetings are processed. They are selected in the meeting types.',
  },
  MeetingDatabaseNotes: {
    section: 'Meetings',
    title: 'Database Notes',
    subtitle:
      'Receive your database notes by email once your meeting finishes processing. Meetings that have a type follow its setting.',
  },
  MeetingPrivacyChanged: {
    section: 'Meetings',
    title: 'Meeting Privacy Changed',
    subtitle:
      'Get notified when the privacy setting of a meeting is changed (from private to team-wide visibility or vice versa).',
  },
  IntegrationValidationFailed: {
    section: 'Integrations',
    title: 'Integration Disconnected',
    subtitle:
      'Get notified when an integration stops working or needs to be reconnected. This applies to your calendar, ATS, VOIP and other integrations.',
  },
  MeetingFollowUpReminder: {
    section: 'Smart Notifications',
    title: 'Smart Reminders',
    subtitle:
      'Our system detects commitments and follow-ups mentioned in your meetings and delivers them as reminders you can act on.',
  },
  VoipVoicemail: {
    section: 'VoIP & Phone',
    title: 'Voicemail Received',
    subtitle:
      'Get notified when a voicemail is left on your Noterra number, including the transcript and a link to the meeting.',
  },
  VoipMissedCall: {
    section: 'VoIP & Phone',
    title: 'Missed Call',
    subtitle: 'Get notified when an inbound call to your Noterra number goes unanswered.',
  },
};

/** The settings tab in which members choose the e-mails that they get from the team. */
export function NotificationsTab() {
  const { teamId = '' } = useParams();
  const { account } = useAccountContext();
  const accountId = account?.$id;
  const { data: stored, isLoadingError, refetch } = useQuery(notificationsQuery({ teamId, accountId }));
  const { data: teamPreferences } = useTeamPreferences({ teamId });
  const save = useUpdateNotificationsPreferences();
  // Only the member's changes, so that all other rows follow what is loaded meanwhile.
  const [changes, setChanges] = useState<NotificationChoices>({});
  const isWide = useResponsive('up', 'sm');

  const isStored = (type: NotificationType) => stored?.find((one) => one.type === type)?.email === true;
  const isOn = (type: NotificationType) => changes[type] ?? isStored(type);
  const hasChanges = notificationTypeMap.some((type) => isOn(type) !== isStored(type));
  useUnsavedText(hasChanges);
  const isPredicted =
    findTeamPreference(teamPreferences, 'isMeetingTypeAutoAssignPredictionEnabled') === 'true';
  const shown = notificationTypeMap.filter((type) => type !== 'MeetingTypeAutoAssigned' || isPredicted);

  const submit = () => {
    if (!accountId) return;
    const isNew = ([type, email]: [string, boolean]) => changes[type as NotificationType] !== email;
    const forgetSaved = () =>
      setChanges((latest) => Object.fromEntries(Object.entries(latest).filter(isNew)));
    save.mutate({ teamId, accountId, changes }, { onSuccess: forgetSaved });
  };
  return (
    <>
      <PanelHead title="Notifications" isSticky>
        {stored && hasChanges && (
          <>
            <Button size="small" variant="outlined" color="grey" onClick={() => setChanges({})}>
              {isWide ? 'Discard Changes' : 'Cancel'}
            </Button>
            <LoadingButton size="small" variant="contained" loading={save.isPending} onClick={submit}>
              Save
            </LoadingButton>
          </>
        )}
      </PanelHead>
      {isLoadingError ? (
        <NotLoaded message="Your notification preferences couldn't be loaded." onRetry={refetch} />
      ) : (
        <Stack sx={{ gap: 4 }}>
          {isWide && (
            <div>
              <Typography variant="h4" component="h3">
                Essential Notifications
              </Typography>
              <Typography sx={{ mt: 0.75, color: 'text.secondary' }}>
                Noterra will always send you certain essential transactional emails (like password resets or
                billing updates), even if you turn off other notifications below.
              </Typography>
            </div>
          )}
          {SECTIONS.map((title) => (
            <NotificationSection key={title} title={title}>
              {shown
                .filter((type) => ROWS[type].section === title)
                .map((type) => (
                  <NotificationRow
                    key={type}
                    {...ROWS[type]}
                    isOn={stored && isOn(type)}
                    onChange={(email) => setChanges((known) => ({ ...known, [type]: email }))}
                  />
                ))}
            </NotificationSection>
          ))}
        </Stack>
      )}
    </>
  );
}

const NotificationSection = ({ title, children }: { title: string; children: ReactNode }) => (
  <TableContainer component={Paper} variant="outlined">
    <Table aria-label={`${title} notifications`} sx={{ '& tr:last-of-type > td': { borderBottom: 0 } }}>
      <TableHead>
        <TableRow>
          <TableCell>
            <Typography variant="h4" component="h3">
              {title}
            </Typography>
          </TableCell>
          <TableCell align="center" sx={{ width: 96 }}>
            Emails
          </TableCell>
        </TableRow>
      </TableHead>
      <TableBody>{children}</TableBody>
    </Table>
  </TableContainer>
);

interface NotificationRowProps extends Row {
  /** Whether the e-mails are wanted; undefined while loading. */
  isOn: boolean | undefined;
  onChange: (isOn: boolean) => void;
}

function NotificationRow({ title, subtitle, isOn, onChange }: NotificationRowProps) {
  const id = useId();
  return (
    <TableRow>
      <TableCell>
        <Typography component="label" htmlFor={id} sx={{ display: 'block', fontWeight: 600 }}>
          {title}
        </Typography>
        <Typography variant="body2" sx={{ display: { xs: 'none', sm: 'block' }, color: 'text.secondary' }}>
          {subtitle}
        </Typography>
      </TableCell>
      <TableCell align="center">
        {isOn === undefined ? (
          <Skeleton variant="rounded" width={20} height={20} sx={{ mx: 'auto', my: 1.25 }} />
        ) : (
          <Checkbox id={id} checked={isOn} onChange={(_, checked) => onChange(checked)} />
        )}
      </TableCell>
    </TableRow>
  );
}
