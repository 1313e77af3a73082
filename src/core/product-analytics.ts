import { useEffect } from 'react';
import { create } from 'zustand';
import { atLogout } from './logout.ts';
import { settings } from './settings.ts';

type Properties = Record<string, unknown>;

/** Functions of the product analytics that screens use. */
export interface AnalyticsClient {
  identify: (accountId: string) => void;
  group: (type: string, key: string, properties: Properties) => void;
  capture: (event: string, properties?: Properties) => void;
  reset: () => void;
}

/** Cuts the query off every address in a record, since tokens, secrets and codes travel there. */
export function withoutQueries<Content>(content: Content): Content {
  return JSON.parse(JSON.stringify(content), (_, value) =>
    typeof value === 'string' && /^(\w+:\/)?\//.test(value) ? value.replace(/\?[^#]*/g, '') : value,
  );
}

const useClient = create<{ client?: AnalyticsClient }>()(() => ({}));
let isLoading = false;

/** Loads the client. It captures nothing but what screens send. */
async function loadClient(): Promise<void> {
  if (!settings.postHogKey || isLoading) return;
  isLoading = true;
  try {
    const { posthog } = await import('posthog-js');
    posthog.init(settings.postHogKey, {
      api_host: settings.postHogUrl,
      autocapture: false,
      capture_pageview: false,
      capture_pageleave: false,
      capture_heatmaps: false,
      capture_dead_clicks: false,
      capture_performance: false,
      capture_exceptions: false,
      rageclick: false,
      disable_session_recording: true,
      disable_surveys: true,
      advanced_disable_flags: true,
      disable_external_dependency_loading: true,
      before_send: (event) =>
        event && {
          ...event,
          properties: withoutQueries(event.properties),
          ...(event.$set && { $set: withoutQueries(event.$set) }),
          ...(event.$set_once && { $set_once: withoutQueries(event.$set_once) }),
        },
    });
    useClient.setState({ client: posthog });
  } catch (error) {
    isLoading = false;
    console.error('Product analytics could not be loaded:', error);
  }
}

/** Events after a logout are no longer tied to the member. */
atLogout(() => useClient.getState().client?.reset());

/** Client for product analytics; undefined while it loads, and for good when it isn't configured. */
export function useAnalyticsClient(): AnalyticsClient | undefined {
  useEffect(() => {
    loadClient();
  }, []);
  return useClient(({ client }) => client);
}
