import type { UseQueryResult } from '@tanstack/react-query';
import { useAlertContext } from '../ui/alerts.tsx';

const NEW_MS = 10_000;

const UNPLAYABLE = "The recording can't be reached right now. Please press play to try again.";

/** Handler for a player that can't read its signed address, which expires after an hour: reads another one. */
export function useAddressRenewal({ dataUpdatedAt, refetch }: UseQueryResult) {
  const { showAlert } = useAlertContext();
  return async () => {
    // When a new address can't be played either, the reason is another one.
    const isNew = Date.now() - dataUpdatedAt < NEW_MS;
    if (isNew || !(await refetch()).isSuccess) showAlert(UNPLAYABLE, 'error');
  };
}
