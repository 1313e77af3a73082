import type { ReactNode } from 'react';
import { Navigate, type RouteObject, useRoutes } from 'react-router';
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
const Dashboard = lazyPage(() => import('../dashboard/dashboard.tsx'), 'Dashboard');
const MeetingHistory = lazyPage(() => import('../review/meeting-history.tsx'), 'MeetingHistory');

const PasswordRecovery = lazyPage(() => import('../sign-in/password-recovery.tsx'), 'PasswordRecovery');
const PasswordReset = lazyPage(() => import('../sign-in/password-reset.tsx'), 'PasswordReset');

const Profile = lazyPage(() => import('../profile/profile.tsx'), 'Profile');

const SETTINGS_TABS = [
  'general',
  'general/custom-dictionary',
  'integrations',
  'integrations/:integrationName',
  'meeting-types',
  'team-members',
  'document-branding',
  'notifications',
  'billing',
  'voip',
  'packages',
  'webhooks',
  'configure-person-records',
  'webhooks/:webhookId',
  'roles',
  'roles/:roleId/members',
  'roles/:roleId',
  'team-defaults',
];

function settingsRoutes(page: (tab: string) => ReactNode): RouteObject[] {
  return [
    { path: 'teams/:teamId/settings', element: page('general') },
    ...SETTINGS_TABS.map((tab) => ({ path: `teams/:teamId/settings/${tab}`, element: page(tab) })),
  ];
}

/** The signed-in area; paths are below "/app". */
const signedInRoutes: RouteObject[] = [
  { index: true, element: <Dashboard /> },
  { path: 'calls', element: <ComingPage title="Calls" /> },
  { path: 'profile', element: <Profile /> },
  { path: 'teams/:teamId/onboarding', element: <ComingPage title="Onboarding" /> },
  { path: 'start-meeting/steps/*', element: <StartMeeting /> },
  // An older address that the browser extension opens.
  { path: 'start-meeting', element: <RedirectWithParams to="/app/start-meeting/steps" /> },
  { path: 'team/:teamId/meetings/:meetingId/history', element: <MeetingHistory /> },
  { path: 'teams/:teamId/meetings/:meetingId/history', element: <MeetingHistory /> },
  ...settingsRoutes(() => <ComingPage title="Team Settings" />),
  { path: 'teams/:teamId/analytics', element: <ComingPage title="Analytics" /> },
  { path: 'teams/:teamId/people', element: <ComingPage title="People" /> },
  { path: 'teams/:teamId/persons/:personId', element: <ComingPage title="Person" /> },
  {
    path: 'teams/:teamId/settings/training-data/:trainingDataId?',
    element: <ComingPage title="Training Data" />,
  },
  { path: 'teams/:teamId/settings/training-data/complete', element: <ComingPage title="Training Data" /> },
  { path: 'teams/:teamId/settings/meeting-types/create', element: <ComingPage title="Meeting Type" /> },
  {
    path: 'teams/:teamId/settings/meeting-types/:meetingTypeId?',
    element: <ComingPage title="Meeting Type" />,
  },
  { path: 'teams/:teamId/meetings/:meetingId', element: <MeetingCall /> },
  { path: 'teams/:teamId/meetings/:meetingId/completed', element: <MeetingCallCompleted /> },
  { path: 'team/:teamId/meetings/:meetingId/companion', element: <MeetingCall /> },
  { path: 'teams/:teamId/sharable-pages', element: <ComingPage title="Submittal" /> },
  { path: 'teams/:teamId/sharable-pages/view/:referenceId', element: <ComingPage title="Submittal" /> },
  { path: 'teams/:teamId/sharable-pages/edit/:sharablePageId', element: <ComingPage title="Submittal" /> },
  { path: '*', element: <Navigate to="/404" /> },
];

/** Every screen by its address. In the desktop form the addresses stand after "#". */
const routes: RouteObject[] = [
  { path: '/app', element: <AuthorizedDashboard />, children: signedInRoutes },
  {
    path: '/app/teams/:teamId/sharable-pages/view/:referenceId/external',
    element: <ComingPage title="Submittal" />,
  },
  {
    path: '/login',
    element: <Login />,
    children: [
      {
        element: <RedirectAuthenticated />,
        children: [
          { index: true, element: isDesktopApp ? <LoginWithPassword /> : <LoginWithEmail /> },
          { path: 'password', element: <LoginWithPassword /> },
          { path: 'magic-link-sent', element: <MagicLinkStep /> },
        ],
      },
      // A tab comes here once another one has signed in.
      { path: 'magic-link-confirmation', element: <MagicLinkConfirmation /> },
    ],
  },
  {
    element: <RedirectAuthenticated />,
    children: [
      { path: '/forgot-password', element: <PasswordRecovery /> },
      { path: '/reset-password', element: <PasswordReset /> },
    ],
  },
  { path: '/auth/magic-link', element: <MagicLinkHandler /> },
  { path: '/oauth-callback', element: <ComingPage title="Connecting" /> },
  {
    path: '/oauth-callback/teams/:teamId/accounts/:accountId/integrations/:integrationId',
    element: <ComingPage title="Connecting" />,
  },
  { path: '/desktop-routing', element: <DesktopRouting /> },
  {
    path: '/oauth2/authorize',
    element: <AuthorizedMinimal />,
    children: [{ index: true, element: <ComingPage title="Authorize" /> }],
  },
  {
    element: <LogoOnlyLayout />,
    children: [
      { path: '/', element: <IndexRouting /> },
      // Mails with an invitation lead here.
      { path: '/accept-invite', element: <IndexRouting /> },
      { path: '/404', element: <Page404 /> },
      {
        path: '/integrations',
        children: [
          { path: 'zoom-video', element: <ComingPage title="Zoom Video" /> },
          { path: 'zoom-phone', element: <ComingPage title="Zoom Phone" /> },
        ],
      },
      { path: '*', element: <Navigate to="/404" /> },
    ],
  },
];

export const AppRoutes = () => useRoutes(routes);
