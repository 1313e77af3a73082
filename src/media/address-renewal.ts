import type { UseQueryResult } from '@tanstack/react-query';
import { useAlertContext } from '../ui/alerts.tsx';

const NEW_MS = 10_000;

const UNPLAYABLE = "The recording can't be reached right now. Please press play to try again.";

/** For a player that can't read its signed address, which is good for some hours: has the query give another one. */
export function useAddressRenewal({ dataUpdatedAt, refetch }: UseQueryResult) {
  const { showAlert } = useAlertContext();
  return async () => {
    // One that is new and gives nothing either is not too old.
    const isNew = Date.now() - dataUpdatedAt < NEW_MS;
    if (isNew || !(await refetch()).isSuccess) showAlert(UNPLAYABLE, 'error');
  };
}
