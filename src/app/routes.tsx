import type { ReactNode } from 'react';
import { Navigate, type RouteObject, useRoutes } from 'react-router';
import { appPaths } from '../core/app-paths.ts';
import { appRoutes, toRoutePath } from '../core/app-routes.ts';
import { RedirectWithParams } from '../core/guards.tsx';
import { lazyPage, prepareRoutes } from '../core/page-loading.ts';
import { AuthorizedDashboard } from '../frame/authorized-dashboard.tsx';

/** Waits for unsaved drafts as well, so that a screen with notes opens with them. */
async function withDrafts<Page>(loading: Promise<Page>): Promise<Page> {
  const [page, { draftsRead }] = await Promise.all([loading, import('../notes/draft-store.ts')]);
  await draftsRead;
  return page;
}

const loadCompleted = () => import('../capture/recording/meeting-call-completed.tsx');
const MeetingCallCompleted = lazyPage(loadCompleted, 'MeetingCallCompleted');
const MeetingCall = lazyPage(async () => {
  // A recording must also end well after an update has replaced the interface's files.
  const [page] = await Promise.all([
    withDrafts(import('../capture/recording/meeting-call.tsx')),
    loadCompleted(),
  ]);
  return page;
}, 'MeetingCall');
const StartMeeting = lazyPage(() => import('../capture/start/start-meeting.tsx'), 'StartMeeting');
const CallLogs = lazyPage(() => import('../calls/call-logs.tsx'), 'CallLogs');
const Dashboard = lazyPage(() => import('../dashboard/dashboard.tsx'), 'Dashboard');
const MeetingHistory = lazyPage(() => withDrafts(import('../review/meeting-history.tsx')), 'MeetingHistory');

const Analytics = lazyPage(() => import('../analytics/analytics-page.tsx'), 'Analytics');
const People = lazyPage(() => import('../people/list/people.tsx'), 'People');
const PersonProfile = lazyPage(() => import('../people/person/person-profile.tsx'), 'PersonProfile');
const MeetingTypeWizard = lazyPage(
  () => import('../meeting-types/create/meeting-type-wizard.tsx'),
  'MeetingTypeWizard',
);
const MeetingTypeFlow = lazyPage(
  () => import('../meeting-types/editor/meeting-type-flow.tsx'),
  'MeetingTypeFlow',
);
const TrainingDataFlow = lazyPage(
  () => import('../meeting-types/library/training-data-flow.tsx'),
  'TrainingDataFlow',
);
const TrainingDataComplete = lazyPage(
  () => import('../meeting-types/library/training-data-complete.tsx'),
  'TrainingDataComplete',
);

const TeamSettings = lazyPage(() => import('../settings/team-settings.tsx'), 'TeamSettings');

const SharablePage = lazyPage(() => import('../sharable-pages/sharable-page.tsx'), 'SharablePage');
const ViewSharablePage = lazyPage(
  () => import('../sharable-pages/view-sharable-page.tsx'),
  'ViewSharablePage',
);
const ExternalSharablePage = lazyPage(
  () => import('../sharable-pages/external-sharable-page.tsx'),
  'ExternalSharablePage',
);

const Onboarding = lazyPage(() => import('../profile/onboarding/onboarding.tsx'), 'Onboarding');
const Profile = lazyPage(() => import('../profile/page/profile.tsx'), 'Profile');

/** Route within the signed-in area, whose path begins where the area's own ends. */
const screen = (path: string, element: ReactNode): RouteObject => ({
  path: toRoutePath(path).replace(`${appPaths.dashboard}/`, ''),
  element,
});

const settingsNames = Object.keys(appPaths.settings) as (keyof typeof appPaths.settings)[];

/** Routes of all screens that need a sign-in. */
export const signedInRoutes: RouteObject[] = [
  { index: true, element: <Dashboard /> },
  screen(appPaths.calls, <CallLogs />),
  screen(appPaths.profile, <Profile />),
  screen(appPaths.onboarding, <Onboarding />),
  screen(`${appPaths.startMeeting}/*`, <StartMeeting />),
  screen(appPaths.startMeetingLink, <RedirectWithParams to={appRoutes.startMeeting} />),
  screen(appPaths.meetingHistorySingular, <MeetingHistory />),
  screen(appPaths.meetingHistory, <MeetingHistory />),
  ...settingsNames.map((name) => screen(appPaths.settings[name], <TeamSettings tabName={name} />)),
  screen(appPaths.analytics, <Analytics />),
  screen(appPaths.people, <People />),
  screen(appPaths.person, <PersonProfile />),
  screen(appPaths.trainingDataList, <TrainingDataFlow />),
  screen(appPaths.trainingData, <TrainingDataFlow />),
  screen(appPaths.trainingDataComplete, <TrainingDataComplete />),
  screen(appPaths.createMeetingType, <MeetingTypeWizard />),
  screen(appPaths.meetingType, <MeetingTypeFlow />),
  screen(appPaths.meeting, <MeetingCall />),
  screen(appPaths.meetingCompleted, <MeetingCallCompleted />),
  screen(appPaths.meetingCompanion, <MeetingCall />),
  screen(appPaths.sharablePage, <SharablePage />),
  screen(appPaths.sharablePageView, <ViewSharablePage />),
  screen(appPaths.sharablePageExternal, <ExternalSharablePage />),
  screen(appPaths.sharablePageEdit, <SharablePage />),
  screen('*', <Navigate to={appRoutes.notFound} replace />),
];

/** Loads the code of the signed-in screen at an address. */
export const prepareScreen = (address: string) =>
  prepareRoutes([{ path: toRoutePath(appPaths.dashboard), children: signedInRoutes }], address);

const area: RouteObject[] = [{ element: <AuthorizedDashboard />, children: signedInRoutes }];

export const SignedInArea = () => useRoutes(area);
