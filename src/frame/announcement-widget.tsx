import { IconButton } from '@mui/material';
import type { ReactNode } from 'react';
import type { Account, Team } from '../core/records.ts';
import { calendarKeys, keysOf } from '../integrations/integration-catalog.ts';
import { useTeamIntegrations } from '../integrations/team-integrations.ts';
import { useGetPrivacy, useRecordingMode } from '../preferences/member-preferences.ts';
import { useGetReferralLinkQuery } from '../profile/referral-link.ts';
import { AnnounceKit } from './announce-kit.tsx';

/** Facts about member and team by which announcements are chosen. */
function useAnnouncementData(account: Account, team: Team) {
  const member = { accountId: account.$id, teamId: team.$id };
  const privacy = useGetPrivacy(member);
  const recordingMode = useRecordingMode(member);
  const integrations = useTeamIntegrations(member);
  const { data: referralLink } = useGetReferralLinkQuery(member);
  if (![privacy, recordingMode, integrations].every(({ isFetched }) => isFetched)) return undefined;

  const connected = (keys: string[]) => keys.filter((key) => integrations.data?.[key]?.connected);
  const [crmNames, calendarTypes] = [connected(keysOf('tracking')), connected(calendarKeys)];
  const [voipPlatforms, videoPlatforms] = [connected(keysOf('voip')), connected(keysOf('video'))];
  return {
    region: account.prefs?.defaultRegion?.name,
    teamId: team.$id,
    teamName: team.name,
    referralLinkStatus: referralLink ? 'Generated' : 'Not-Generated',
    meetingsSetToPrivate: String(privacy.data?.value === true),
    recordingMode: recordingMode.data?.value ?? '',
    crmConnected: crmNames.length > 0,
    crmNames,
    calendarConnected: calendarTypes.length > 0,
    calendarTypes,
    voipConnected: voipPlatforms.length > 0,
    voipPlatforms,
    videoConnected: videoPlatforms.length > 0,
    videoPlatforms,
  };
}

interface Props {
  account: Account;
  team: Team;
  /** Picture of the bell. */
  children: ReactNode;
}

/** Bell with the announcement service's feed behind it. */
export function AnnouncementWidget({ account, team, children }: Props) {
  const data = useAnnouncementData(account, team);
  if (!data) return children;
  return (
    <AnnounceKit audience={{ user: { id: account.$id }, data }}>
      <IconButton size="small" aria-label="Announcements">
        {children}
      </IconButton>
    </AnnounceKit>
  );
}
