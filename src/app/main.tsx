import '../core/older-browsers.ts';
import '../core/members-values.ts';
import { QueryClientProvider } from '@tanstack/react-query';
import { StrictMode, Suspense } from 'react';
import { createRoot } from 'react-dom/client';
import { BrowserRouter, HashRouter } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { currentRoute, isDesktopApp } from '../core/desktop-form.ts';
import { prepareRoutes } from '../core/page-loading.ts';
import { isSignedIn } from '../core/session.ts';
import { getSignInTarget } from '../core/sign-in-target.ts';
import { AlertProvider } from '../ui/alerts.tsx';
import { WaitingWindow } from '../ui/loading.tsx';
import { guardDoubleClicks } from '../ui/second-press.ts';
import { ThemeProvider } from '../ui/theme-provider.tsx';
import { App } from './app.tsx';
import { openRoutes } from './open-routes.tsx';
import '../ui/typed-text/history-guard.ts';
import { queryClient } from '../core/query-client.ts';

const Router = isDesktopApp ? HashRouter : BrowserRouter;

guardDoubleClicks();

/** Leads signed-in members on at once; the start page and the sign-in would stand empty until the next page is there. */
function leadOn(): void {
  if (isDesktopApp || !isSignedIn()) return;
  const { pathname, search } = window.location;
  const isStart = pathname === appRoutes.home && search === '';
  if (!isStart && pathname !== appRoutes.login) return;
  window.history.replaceState(null, '', getSignInTarget(new URLSearchParams(search)));
}

/** Shows the screen once its code and the member's data are there. Until then, the page itself says that it loads. */
async function start(): Promise<void> {
  leadOn();
  // What can't be loaded now is told by the screen.
  await prepareRoutes(openRoutes, currentRoute()).catch(() => {});
  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <QueryClientProvider client={queryClient}>
        <Router>
          <ThemeProvider>
            <AlertProvider>
              <Suspense fallback={<WaitingWindow>Loading...</WaitingWindow>}>
                <App />
              </Suspense>
            </AlertProvider>
          </ThemeProvider>
        </Router>
      </QueryClientProvider>
    </StrictMode>,
  );
}
void start();

/** Removes the service worker that earlier releases left behind. */
async function unregister(): Promise<void> {
  try {
    await (await navigator.serviceWorker?.ready)?.unregister();
  } catch (error) {
    console.error((error as Error).message);
  }
}
unregister();
