import { useEffect, useRef } from 'react';
import { useLocation } from 'react-router';
import { safeCall } from '../ui/attempts.ts';
import { settings } from './settings.ts';

interface Booster {
  hide?: () => void;
  modal?: { hide?: () => void };
}

export interface AnnouncementService {
  /** Shows a widget. */
  push: (widget: object) => void;
  /** Widgets that wait for the service's script. */
  queue?: object[];
  boosters?: Booster[];
}

declare global {
  interface Window {
    announcekit?: AnnouncementService;
  }
}

const REMOVE_EVERY_MS = 10;

/** Takes every banner and pop-up of the announcement service off the page. */
export function killAnnounceKitBoosters(): void {
  for (const booster of window.announcekit?.boosters ?? []) {
    safeCall(booster.hide && (() => booster.hide?.()), 'Failed hiding booster');
    safeCall(booster.modal?.hide && (() => booster.modal?.hide?.()), 'Failed hiding modal');
  }
  for (const bar of document.querySelectorAll('.announcekit-booster-bar')) bar.remove();
}

/** Clears boosters when the screen changes, and keeps them off a screen that allows none. */
export function useAnnounceKitRouteCleanup(showBoosterBanner: boolean): void {
  const { pathname } = useLocation();
  const previous = useRef(pathname);

  useEffect(() => {
    if (!settings.announcementWidgetUrl) return;
    if (previous.current !== pathname) killAnnounceKitBoosters();
    previous.current = pathname;
    if (showBoosterBanner) return;
    killAnnounceKitBoosters();
    const timer = setInterval(killAnnounceKitBoosters, REMOVE_EVERY_MS);
    return () => clearInterval(timer);
  }, [pathname, showBoosterBanner]);
}
