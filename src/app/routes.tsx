import type { ReactNode } from 'react';
import { Navigate, Outlet, type RouteObject, useRoutes } from 'react-router';
import { appPaths } from '../core/app-paths.ts';
import { appRoutes, toRoutePath } from '../core/app-routes.ts';
import { isDesktopApp } from '../core/desktop-form.ts';
import {
  AuthorizedMinimal,
  DesktopRouting,
  IndexRouting,
  RedirectAuthenticated,
  RedirectWithParams,
} from '../core/guards.tsx';
import { lazyPage } from '../core/page-loading.ts';
import { ComingPage, LogoOnlyLayout, Page404 } from '../core/simple-pages.tsx';
import { SETTINGS_TABS } from '../settings/settings-tabs.ts';
import { Login } from '../sign-in/login.tsx';
import { LoginWithEmail } from '../sign-in/login-with-email.tsx';
import { LoginWithPassword } from '../sign-in/login-with-password.tsx';
import { MagicLinkHandler } from '../sign-in/magic-link-handler.tsx';
import { MagicLinkConfirmation, MagicLinkStep } from '../sign-in/magic-link-step.tsx';

/** Loaded apart, so that the sign-in page comes quickly. */
const AuthorizedDashboard = lazyPage(
  () => import('../frame/authorized-dashboard.tsx'),
  'AuthorizedDashboard',
);

const MeetingCall = lazyPage(() => import('../capture/recording/meeting-call.tsx'), 'MeetingCall');
const MeetingCallCompleted = lazyPage(
  () => import('../capture/recording/meeting-call-completed.tsx'),
  'MeetingCallCompleted',
);
const StartMeeting = lazyPage(() => import('../capture/start/start-meeting.tsx'), 'StartMeeting');
const CallLogs = lazyPage(() => import('../calls/call-logs.tsx'), 'CallLogs');
const Dashboard = lazyPage(() => import('../dashboard/dashboard.tsx'), 'Dashboard');
const MeetingHistory = lazyPage(() => import('../review/meeting-history.tsx'), 'MeetingHistory');

const PasswordRecovery = lazyPage(() => import('../sign-in/password-recovery.tsx'), 'PasswordRecovery');
const PasswordReset = lazyPage(() => import('../sign-in/password-reset.tsx'), 'PasswordReset');

const TeamSettings = lazyPage(() => import('../settings/team-settings.tsx'), 'TeamSettings');

const Profile = lazyPage(() => import('../profile/profile.tsx'), 'Profile');

const screen = (path: string, element: ReactNode, children?: RouteObject[]): RouteObject => ({
  path: toRoutePath(path),
  element,
  children,
});

/** The signed-in area. */
const signedInRoutes: RouteObject[] = [
  { index: true, element: <Dashboard /> },
  screen(appPaths.calls, <CallLogs />),
  screen(appPaths.profile, <Profile />),
  screen(appPaths.onboarding, <ComingPage title="Onboarding" />),
  screen(`${appPaths.startMeeting}/*`, <StartMeeting />),
  screen(appPaths.startMeetingLink, <RedirectWithParams to={appRoutes.startMeeting} />),
  screen(appPaths.meetingHistorySingular, <MeetingHistory />),
  screen(appPaths.meetingHistory, <MeetingHistory />),
  screen(appPaths.settings.start, <TeamSettings tab={SETTINGS_TABS[0]!} />),
  ...SETTINGS_TABS.map((tab) => screen(appPaths.settings[tab.name], <TeamSettings tab={tab} />)),
  screen(appPaths.analytics, <ComingPage title="Analytics" />),
  screen(appPaths.people, <ComingPage title="People" />),
  screen(appPaths.person, <ComingPage title="Person" />),
  screen(appPaths.trainingDataList, <ComingPage title="Training Data" />),
  screen(appPaths.trainingData, <ComingPage title="Training Data" />),
  screen(appPaths.trainingDataComplete, <ComingPage title="Training Data" />),
  screen(appPaths.createMeetingType, <ComingPage title="Meeting Type" />),
  screen(appPaths.meetingType, <ComingPage title="Meeting Type" />),
  screen(appPaths.meeting, <MeetingCall />),
  screen(appPaths.meetingCompleted, <MeetingCallCompleted />),
  screen(appPaths.meetingCompanion, <MeetingCall />),
  screen(appPaths.sharablePage, <ComingPage title="Submittal" />),
  screen(appPaths.sharablePageView, <ComingPage title="Submittal" />),
  screen(appPaths.sharablePageEdit, <ComingPage title="Submittal" />),
  screen('*', <Navigate to={appRoutes.notFound} />),
];

/** Every screen by its address. In the desktop form the addresses stand after "#". */
export const routes: RouteObject[] = [
  screen(appPaths.dashboard, <AuthorizedDashboard />, signedInRoutes),
  screen(appPaths.sharablePageExternal, <ComingPage title="Submittal" />),
  screen(appPaths.login, <Login />, [
    {
      element: <RedirectAuthenticated />,
      children: [
        { index: true, element: isDesktopApp ? <LoginWithPassword /> : <LoginWithEmail /> },
        screen(appPaths.loginWithPassword, <LoginWithPassword />),
        screen(appPaths.magicLinkSent, <MagicLinkStep />),
      ],
    },
    // A tab comes here once another one has signed in.
    screen(appPaths.magicLinkConfirmation, <MagicLinkConfirmation />),
  ]),
  {
    element: <RedirectAuthenticated />,
    children: [
      screen(appPaths.forgotPassword, <PasswordRecovery />),
      screen(appPaths.resetPassword, <PasswordReset />),
    ],
  },
  screen(appPaths.magicLink, <MagicLinkHandler />),
  screen(appPaths.oauthCallback, <ComingPage title="Connecting" />),
  screen(appPaths.oauthIntegrationCallback, <ComingPage title="Connecting" />),
  screen(appPaths.desktopRouting, <DesktopRouting />),
  screen(appPaths.oauthAuthorize, <AuthorizedMinimal />, [
    { index: true, element: <ComingPage title="Authorize" /> },
  ]),
  {
    element: <LogoOnlyLayout />,
    children: [
      screen(appPaths.home, <IndexRouting />),
      // Mails with an invitation lead here.
      screen(appPaths.acceptInvite, <IndexRouting />),
      screen(appPaths.notFound, <Page404 />),
      screen(appPaths.integrationLanding, <Outlet />, [
        screen(appPaths.zoomVideoLanding, <ComingPage title="Zoom Video" />),
        screen(appPaths.zoomPhoneLanding, <ComingPage title="Zoom Phone" />),
      ]),
      screen('*', <Navigate to={appRoutes.notFound} />),
    ],
  },
];

export const AppRoutes = () => useRoutes(routes);
