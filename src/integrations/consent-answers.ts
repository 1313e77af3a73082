import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { subscribeToConsentAnswers } from '../core/desktop-bridge.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { Logger } from '../ui/logger.ts';
import { connectionLists } from './team-integrations.ts';

/** Messages about the outcome of a consent. */
export const CONSENT_OUTCOMES = {
  refused: 'Unable to complete the request right now.',
  failed: 'Something went wrong. Please try again later',
  linked: 'Successfully linked account.',
};

/**
 * Takes the answers that the desktop shell brings from consent pages. The screen stays, since it may hold a meeting.
 */
export function useConsentAnswers(): void {
  const queryClient = useQueryClient();
  const { showAlert } = useAlertContext();
  useEffect(
    () =>
      subscribeToConsentAnswers(async (callback) => {
        try {
          const { parseOAuthState, registerOAuth } = await import('./oauth-state.ts');
          const { searchParams: answer } = new URL(callback);
          const state = parseOAuthState(answer.get('state'));
          if (!state || answer.has('error')) {
            Logger.error(`No consent: ${answer.get('error') ?? 'unknown'}`);
            return showAlert(CONSENT_OUTCOMES.refused, 'error');
          }
          await registerOAuth(state, callback);
          const lists = connectionLists(state.teamId ?? '');
          await Promise.all(lists.map((queryKey) => queryClient.invalidateQueries({ queryKey })));
          showAlert(CONSENT_OUTCOMES.linked, 'success');
        } catch (error) {
          Logger.error(error);
          showAlert(CONSENT_OUTCOMES.failed, 'error');
        }
      }),
    [queryClient, showAlert],
  );
}
