import type { ReactNode } from 'react';
import { Navigate, type RouteObject, useRoutes } from 'react-router';
import { appPaths } from '../core/app-paths.ts';
import { appRoutes, toRoutePath } from '../core/app-routes.ts';
import { isDesktopApp } from '../core/desktop-form.ts';
import { AuthorizedMinimal, DesktopRouting, IndexRouting, RedirectAuthenticated } from '../core/guards.tsx';
import { lazyPage } from '../core/page-loading.ts';
import { LogoOnlyLayout, Page404 } from '../core/simple-pages.tsx';
import { Login } from '../sign-in/login.tsx';
import { LoginWithEmail } from '../sign-in/login-with-email.tsx';
import { LoginWithPassword } from '../sign-in/login-with-password.tsx';
import { MagicLinkHandler } from '../sign-in/magic-link-handler.tsx';
import { MagicLinkConfirmation, MagicLinkStep } from '../sign-in/magic-link-step.tsx';
import { takeHeadStart } from './head-start.ts';

/** Signed-in screens with their route table, loaded apart so that the sign-in page comes quickly. */
const SignedInArea = lazyPage(async () => {
  const area = import('./routes.tsx');
  // What is missing is loaded by whoever needs it.
  await takeHeadStart().catch(() => {});
  return area;
}, 'SignedInArea');

const PasswordRecovery = lazyPage(() => import('../sign-in/password-recovery.tsx'), 'PasswordRecovery');
const PasswordReset = lazyPage(() => import('../sign-in/password-reset.tsx'), 'PasswordReset');
const OAuthCallback = lazyPage(() => import('../integrations/oauth-callback.tsx'), 'OAuthCallback');
const OAuthAuthorize = lazyPage(() => import('../applications/oauth-authorize.tsx'), 'OAuthAuthorize');
const OAuthIntegrationLandingPage = lazyPage(
  () => import('../integrations/oauth-integration-landing-page.tsx'),
  'OAuthIntegrationLandingPage',
);

const ExternalSharablePage = lazyPage(
  () => import('../sharable-pages/external-sharable-page.tsx'),
  'ExternalSharablePage',
);

const screen = (path: string, element: ReactNode, children?: RouteObject[]): RouteObject => ({
  path: toRoutePath(path),
  element,
  children,
});

/** Routes that need no sign-in, and the signed-in area. In the desktop form the addresses stand after "#". */
export const openRoutes: RouteObject[] = [
  screen(`${appPaths.dashboard}/*`, <SignedInArea />),
  // The desktop form shows this page among the signed-in screens, where calls and requests to record reach the
  // member.
  ...(isDesktopApp ? [] : [screen(appPaths.sharablePageExternal, <ExternalSharablePage />)]),
  screen(appPaths.login, <Login />, [
    {
      element: <RedirectAuthenticated />,
      children: [
        { index: true, element: isDesktopApp ? <LoginWithPassword /> : <LoginWithEmail /> },
        screen(appPaths.loginWithPassword, <LoginWithPassword />),
        screen(appPaths.magicLinkSent, <MagicLinkStep />),
      ],
    },
    // A waiting tab comes here once another one has signed in.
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
  screen(appPaths.oauthCallback, <OAuthCallback />),
  screen(appPaths.oauthIntegrationCallback, <OAuthCallback />),
  screen(appPaths.desktopRouting, <DesktopRouting />),
  screen(appPaths.oauthAuthorize, <AuthorizedMinimal />, [{ index: true, element: <OAuthAuthorize /> }]),
  {
    element: <LogoOnlyLayout />,
    children: [
      screen(appPaths.home, <IndexRouting />),
      // The links in invitation mails lead here.
      screen(appPaths.acceptInvite, <IndexRouting />),
      screen(appPaths.notFound, <Page404 />),
      screen(appPaths.landings, null),
      screen(appPaths.zoomVideoLanding, <OAuthIntegrationLandingPage integrationKey="zoomVideo" />),
      screen(appPaths.zoomPhoneLanding, <OAuthIntegrationLandingPage integrationKey="zoomPhone" />),
      screen('*', <Navigate to={appRoutes.notFound} replace />),
    ],
  },
];

export const AppRoutes = () => useRoutes(openRoutes);
