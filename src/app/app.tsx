import { lazy, Suspense, useEffect, useState } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { Navigate, useLocation } from 'react-router';
import { eventEmitter, setLocalVersion, VERSION_MISMATCH_EVENT } from '../core/api/service-version.ts';
import { ErrorFallback } from '../core/error-fallback.tsx';
import { useIsWorkOngoing } from '../core/ongoing-work.ts';
import { shouldReload, useIsPageSlow } from '../core/page-loading.ts';
import { VersionModal } from '../core/version-modal.tsx';
import { WaitingBar, WaitingWindow } from '../ui/loading.tsx';
import { useIsTextHeld } from '../ui/typed-text/held-text.ts';
import { AppRoutes } from './open-routes.tsx';
import { ScrollToTop } from './scroll-to-top.ts';

const RELOAD_AFTER_MS = 500;

/** Loaded with the first page of a meeting. Recordings go on without it, too. */
const RecordingWatch = lazy(() =>
  import('../capture/recording/recording-watch.tsx').then(
    ({ RecordingWatch }) => ({ default: RecordingWatch }),
    () => ({ default: () => null }),
  ),
);

/** Tells that a page loads slowly; without it the page before would look stuck. */
const SlowPageBar = () => useIsPageSlow() && <WaitingBar />;

/** All screens. A message replaces them when their code can't be loaded or no longer fits the service. */
export function App() {
  const [isReloading, setIsReloading] = useState(false);
  const [newVersion, setNewVersion] = useState<string>();
  const isWorkOngoing = useIsWorkOngoing();
  const isTextHeld = useIsTextHeld();
  const { pathname, search, hash, state } = useLocation();
  const [hasMeeting, setHasMeeting] = useState(false);
  if (!hasMeeting && pathname.includes('/meetings/')) setHasMeeting(true);

  useEffect(() => {
    const reload = async () => {
      if (!(await shouldReload())) return;
      setIsReloading(true);
      setTimeout(() => window.location.reload(), RELOAD_AFTER_MS);
    };
    const announce = ({ serverVersion }: { serverVersion: string }) => setNewVersion(serverVersion);
    window.addEventListener('vite:preloadError', reload);
    eventEmitter.on(VERSION_MISMATCH_EVENT, announce);
    return () => {
      window.removeEventListener('vite:preloadError', reload);
      eventEmitter.off(VERSION_MISMATCH_EVENT, announce);
    };
  }, []);

  if (isReloading) return <WaitingWindow>Reloading...</WaitingWindow>;
  if (newVersion && !isWorkOngoing && !isTextHeld) {
    const accept = () => {
      setLocalVersion(newVersion);
      window.location.reload();
    };
    return <VersionModal open onReload={accept} />;
  }
  // Screens compare the address with their own, which ends without a slash.
  if (pathname.length > 1 && pathname.endsWith('/')) {
    const address = (pathname.replace(/\/+$/, '') || '/') + search + hash;
    return <Navigate to={address} state={state} replace />;
  }
  return (
    <>
      <ErrorBoundary FallbackComponent={ErrorFallback} resetKeys={[pathname]}>
        <ScrollToTop />
        <SlowPageBar />
        <AppRoutes />
      </ErrorBoundary>
      <Suspense>{hasMeeting && <RecordingWatch />}</Suspense>
    </>
  );
}
