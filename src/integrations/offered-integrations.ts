import { CATALOG_ENTRIES, type CatalogEntry, type IntegrationCategory } from './integration-catalog.ts';
import type { IntegrationConnection, TeamIntegrations } from './team-integrations.ts';

/** Integration as a team has it. */
export interface OfferedIntegration extends CatalogEntry {
  category: IntegrationCategory;
  /** State of each part, in their order. */
  states: [IntegrationConnection, ...IntegrationConnection[]];
}

/** Integrations that the service offers to a team, in the catalogue's order. */
export const offeredIntegrations = (integrations: TeamIntegrations = {}): OfferedIntegration[] =>
  CATALOG_ENTRIES.flatMap((entry) => {
    const [first, ...others] = entry.parts.map(({ key }) => integrations[key]);
    if (!first || !others.every((state) => state !== undefined)) return [];
    return [{ ...entry, states: [first, ...others] }];
  });
