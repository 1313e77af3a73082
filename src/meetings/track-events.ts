import { useCallback } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { useAnalyticsClient } from '../core/product-analytics.ts';

type Properties = Record<string, unknown>;
type CaptureEvent = (event: string, properties?: Properties) => void;

/** Sends events to product analytics with the member's account. Before sign-in nothing is sent. */
export function useCaptureEvent(): CaptureEvent {
  const accountId = useAccountContext().account?.$id;
  const client = useAnalyticsClient();
  return useCallback(
    (event, properties) => {
      if (accountId) client?.capture(event, { accountId, ...properties });
    },
    [accountId, client],
  );
}

/** Wraps an action so that each run first sends an event, whatever comes of the action. */
export function withTracking<Values extends unknown[], Result>(
  action: (...values: Values) => Result,
  capture: CaptureEvent,
  { event, getProps }: { event: string; getProps?: (...values: Values) => Properties },
): (...values: Values) => Result {
  return (...values) => {
    capture(event, getProps?.(...values));
    return action(...values);
  };
}
