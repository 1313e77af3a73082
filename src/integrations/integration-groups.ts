/** The integrations' keys by what they are for. */

export const crmKeys = [
  'salesforce',
  'hubspot',
  'salesloft',
  'pipedrive',
  'lever',
  'crelate',
  'zohoRecruit',
  'close',
  'recruiterFlow',
  'ashby',
  'thriveTRM',
  'copper',
  'jobAdder',
  'bullhorn',
  'clockwork',
  'act',
  'loxo',
  'greenhouse',
  'jobDiva',
  'teamtailor',
  'topEchelon',
  'trackerRms',
  'pcRecruiter',
  'ezekia',
  'recruitCRM',
  'vincere',
  'invenias',
  'firefish',
  'exelare',
  'cats',
  'manatal',
  'spott',
  'stardex',
  'cluen',
  'colleague',
  'jobin',
  'catsOauth',
  'justRecruit',
  'shortlists',
];
export const calendarKeys = ['googleCalendar', 'microsoftOutlook'];
export const notificationKeys = ['slack'];
export const bucketKeys = ['awsS3'];
export const voipKeys = [
  'callMantra',
  'dialpad',
  'ringCentral',
  'zoomPhone',
  'aircallTeam',
  'aircallMember',
  'ringoverTeam',
  'ringoverMember',
  'eightByEightTeam',
  'eightByEightMember',
  'threeCXTeam',
  'threeCXMember',
];
export const videoKeys = ['webex', 'zoomVideo'];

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
