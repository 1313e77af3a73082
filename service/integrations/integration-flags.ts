import type { IntegrationFlag } from '../../src/integrations/integration-flags.ts';
import { kind, type Store } from '../server/store.ts';
import { TRACKING_SYSTEM } from './tracking-system.ts';

/** How a team has set up one integration, by the flag's key. */
export const integrationFlags = kind<{
  teamId: string;
  integration: string;
  values: Record<string, string>;
}>('integration-flags');

const FLAGS: Record<string, Omit<IntegrationFlag, 'value'>[]> = {
  [TRACKING_SYSTEM]: [
    {
      key: 'notesPushMode',
      label: 'Push notes',
      type: 'select',
      options: [
        { label: 'Whenever notes are saved', value: 'automatic' },
        { label: 'When a member presses "Push to ATS"', value: 'manual' },
      ],
    },
  ],
};

/** The settings of one integration as a team has them; a flag never set has its first option. */
export function flagsOf(store: Store, teamId: string, integration: string): IntegrationFlag[] {
  const chosen = store.first(integrationFlags, { teamId, integration })?.values;
  const flags = Object.hasOwn(FLAGS, integration) ? FLAGS[integration] : [];
  return (flags ?? []).map((flag) => ({
    ...flag,
    value: chosen?.[flag.key] ?? flag.options?.[0]?.value ?? '',
  }));
}
