import { Suspense } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { lazyPage } from '../core/page-loading.ts';
import type { Account, Team } from '../core/records.ts';
import { AppIcon } from '../ui/app-icon.tsx';

const AnnouncementWidget = lazyPage(() => import('./announcement-widget.tsx'), 'AnnouncementWidget');

const bell = <AppIcon icon="basil:notification-outline" fontSize="small" sx={{ color: 'grey.main' }} />;

interface AnnouncementBellProps {
  account: Account;
  team?: Team | null;
}

/** Bell that opens the feed of announcements. Without a team it does nothing yet. */
export function AnnounceKitWrapper({ account, team }: AnnouncementBellProps) {
  if (!team) return bell;
  return (
    // A failure of the outside widget must leave the bar around it in place.
    <ErrorBoundary fallback={bell}>
      <Suspense fallback={bell}>
        <AnnouncementWidget account={account} team={team}>
          {bell}
        </AnnouncementWidget>
      </Suspense>
    </ErrorBoundary>
  );
}
