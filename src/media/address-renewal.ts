import type { UseQueryResult } from '@tanstack/react-query';
import { useState } from 'react';
import { useAlertContext } from '../ui/alerts.tsx';

const NEW_MS = 10_000;

const UNPLAYABLE = "The recording can't be reached right now. Please press play to try again.";

/** Handler for a player that can't read its signed address, which expires after minutes: reads another one. */
export function useAddressRenewal({ dataUpdatedAt, refetch }: UseQueryResult) {
  const { showAlert } = useAlertContext();
  return async () => {
    // When a new address can't be played either, the reason is another one.
    const isNew = Date.now() - dataUpdatedAt < NEW_MS;
    if (isNew || !(await refetch()).isSuccess) showAlert(UNPLAYABLE, 'error');
  };
}

/**
 * Attributes by which a media element reads a signed address. `crossOrigin` has to be its key, too: browsers don't load
 * anew when that changes alone. A newer address waits until the one before can't be read, since loading it would
 * interrupt what is heard and seen. The player goes on with it where it was.
 */
export function useMediaSource(newest: string, onUnreadable?: () => void) {
  /**
   * Whether the storage is asked to let this page in. Where it doesn't, the recording still plays. Otherwise browsers
   * tell of an expired address at once, instead of trying it again for a minute.
   */
  const [{ src, isOpen }, setSource] = useState({ src: newest, isOpen: true });
  /** Whether a newer address is taken at once, as nothing can be heard or seen that this would interrupt. */
  const [isAwaited, setIsAwaited] = useState(true);
  if (isAwaited && src !== newest) {
    setSource({ src: newest, isOpen: true });
    setIsAwaited(false);
  }
  const onError = () => {
    if (src !== newest) setSource({ src: newest, isOpen: true });
    else if (isOpen) setSource({ src, isOpen: false });
    else {
      setIsAwaited(true);
      onUnreadable?.();
    }
  };
  return {
    crossOrigin: isOpen ? ('anonymous' as const) : undefined,
    src,
    onError,
    onLoadedMetadata: () => setIsAwaited(false),
  };
}
