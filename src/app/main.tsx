import '../core/older-browsers.ts';
import '../core/members-values.ts';
import { QueryClientProvider } from '@tanstack/react-query';
import { StrictMode, Suspense } from 'react';
import { createRoot } from 'react-dom/client';
import { BrowserRouter, HashRouter } from 'react-router';
import { isDesktopApp } from '../core/desktop-form.ts';
import { AlertProvider } from '../ui/alerts.tsx';
import { WaitingWindow } from '../ui/loading.tsx';
import { guardDoubleClicks } from '../ui/second-press.ts';
import { ThemeProvider } from '../ui/theme-provider.tsx';
import { App } from './app.tsx';
import '../ui/typed-text/history-guard.ts';
import { queryClient } from '../core/query-client.ts';

const Router = isDesktopApp ? HashRouter : BrowserRouter;

guardDoubleClicks();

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

/** Removes the service worker that earlier releases left behind. */
async function unregister(): Promise<void> {
  try {
    await (await navigator.serviceWorker?.ready)?.unregister();
  } catch (error) {
    console.error((error as Error).message);
  }
}
unregister();
