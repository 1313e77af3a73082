/**
 * Addresses of all screens, once. The route table (src/app/routes.tsx) takes its paths from here, and every link is
 * made with `appRoutes`, which has the same names. Names in braces are parameters.
 */
export const appPaths = {
  /** Leads on to the dashboard or to the sign-in. */
  home: '/',
  notFound: '/404',
  acceptInvite: '/accept-invite',
  desktopRouting: '/desktop-routing',

  login: '/login',
  loginWithPassword: '/login/password',
  magicLinkSent: '/login/magic-link-sent',
  magicLinkConfirmation: '/login/magic-link-confirmation',
  magicLink: '/auth/magic-link',
  forgotPassword: '/forgot-password',
  resetPassword: '/reset-password',

  oauthAuthorize: '/oauth2/authorize',
  oauthCallback: '/oauth-callback',
  oauthIntegrationCallback:
    '/oauth-callback/teams/{teamId}/accounts/{accountId}/integrations/{integrationId}',
  /** Shows the logo alone; the pages below it are for outside links. */
  landings: '/integrations',
  zoomVideoLanding: '/integrations/zoom-video',
  zoomPhoneLanding: '/integrations/zoom-phone',

  dashboard: '/app',
  calls: '/app/calls',
  profile: '/app/profile',
  onboarding: '/app/teams/{teamId}/onboarding',
  analytics: '/app/teams/{teamId}/analytics',
  people: '/app/teams/{teamId}/people',
  person: '/app/teams/{teamId}/persons/{personId}',

  /** Older address, which the browser extension opens. */
  startMeetingLink: '/app/start-meeting',
  startMeeting: '/app/start-meeting/steps',
  startMeetingStep: '/app/start-meeting/steps/{step}',
  meeting: '/app/teams/{teamId}/meetings/{meetingId}',
  meetingCompleted: '/app/teams/{teamId}/meetings/{meetingId}/completed',
  meetingHistory: '/app/teams/{teamId}/meetings/{meetingId}/history',
  /** The same page with the singular "team", as the dashboard and the end of a meeting open it. */
  meetingHistorySingular: '/app/team/{teamId}/meetings/{meetingId}/history',
  meetingCompanion: '/app/team/{teamId}/meetings/{meetingId}/companion',

  sharablePage: '/app/teams/{teamId}/sharable-pages',
  sharablePageView: '/app/teams/{teamId}/sharable-pages/view/{referenceId}',
  sharablePageEdit: '/app/teams/{teamId}/sharable-pages/edit/{sharablePageId}',
  sharablePageExternal: '/app/teams/{teamId}/sharable-pages/view/{referenceId}/external?token={token}',

  trainingDataList: '/app/teams/{teamId}/settings/training-data',
  trainingData: '/app/teams/{teamId}/settings/training-data/{trainingDataId}',
  trainingDataComplete: '/app/teams/{teamId}/settings/training-data/complete',
  createMeetingType: '/app/teams/{teamId}/settings/meeting-types/create',
  meetingType: '/app/teams/{teamId}/settings/meeting-types/{meetingTypeId}',

  /** Tabs of the team's settings. */
  settings: {
    start: '/app/teams/{teamId}/settings',
    general: '/app/teams/{teamId}/settings/general',
    customDictionary: '/app/teams/{teamId}/settings/general/custom-dictionary',
    integrations: '/app/teams/{teamId}/settings/integrations',
    integration: '/app/teams/{teamId}/settings/integrations/{integrationName}',
    meetingTypes: '/app/teams/{teamId}/settings/meeting-types',
    teamMembers: '/app/teams/{teamId}/settings/team-members',
    documentBranding: '/app/teams/{teamId}/settings/document-branding',
    notifications: '/app/teams/{teamId}/settings/notifications',
    billing: '/app/teams/{teamId}/settings/billing',
    voip: '/app/teams/{teamId}/settings/voip',
    packages: '/app/teams/{teamId}/settings/packages',
    webhooks: '/app/teams/{teamId}/settings/webhooks',
    webhook: '/app/teams/{teamId}/settings/webhooks/{webhookId}',
    configurePersonRecords: '/app/teams/{teamId}/settings/configure-person-records',
    roles: '/app/teams/{teamId}/settings/roles',
    role: '/app/teams/{teamId}/settings/roles/{roleId}',
    roleMembers: '/app/teams/{teamId}/settings/roles/{roleId}/members',
    teamDefaults: '/app/teams/{teamId}/settings/team-defaults',
  },
} as const;

/** Addresses of all screens of a team. */
export const teamPaths = { plural: '/app/teams/{teamId}/*', singular: '/app/team/{teamId}/*' };
