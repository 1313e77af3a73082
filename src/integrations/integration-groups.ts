import { keysOf } from './integration-catalog.ts';

/** The integrations' keys by what they are for. */

export const crmKeys = keysOf('tracking');
export const calendarKeys = ['googleCalendar', 'microsoftOutlook'];
export const notificationKeys = ['slack'];
export const bucketKeys = keysOf('data');
export const voipKeys = keysOf('voip');
export const videoKeys = keysOf('video');

export const INTEGRATION_GROUPS = {
  tracking: crmKeys,
  calendar: calendarKeys,
  notification: notificationKeys,
  data: bucketKeys,
  voip: voipKeys,
  video: videoKeys,
};

export type IntegrationGroup = keyof typeof INTEGRATION_GROUPS;

/** The keys that belong to the groups, group after group. */
export function filterIntegrationsByGroups(keys: string[], groups: IntegrationGroup[]): string[] {
  return groups.flatMap((group) => keys.filter((key) => INTEGRATION_GROUPS[group].includes(key)));
}
