import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { connectionLists } from './team-integrations.ts';

/** Setting of an integration, as the service offers it to a team. */
export interface IntegrationFlag {
  key: string;
  label: string;
  type: 'select' | 'multi-select' | 'boolean';
  /** For a "multi-select", the JSON text of a list. */
  value: string | boolean;
  options?: { label: string; value: string; description?: string }[];
}

export interface IntegrationIds {
  teamId: string;
  /** Key of the integration. */
  integrationType: string;
}

const { useGetIntegrationsFlags: flagsPath, flags } = endpoints.v1.teams.integrations;
const { useUpdateIntegrationFlag: flagPath } = flags;

async function getIntegrationFlags({ teamId, integrationType }: IntegrationIds) {
  const path = flagsPath(teamId, integrationType);
  return (await instance.get(path)).data.data;
}

const integrationFlagsQuery = ({ teamId, integrationType }: Partial<IntegrationIds>) =>
  queryOptions({
    queryKey: ['integration-flags', teamId, integrationType],
    queryFn: teamId && integrationType ? () => getIntegrationFlags({ teamId, integrationType }) : skipToken,
  });

/** Nothing is read before both the team and the integration are known. */
export const useGetIntegrationFlags = (ids: Partial<IntegrationIds>) => useQuery(integrationFlagsQuery(ids));

async function updateIntegrationFlags({
  teamId,
  integrationType,
  flagKey,
  value,
}: IntegrationIds & { flagKey: string; value: string }): Promise<void> {
  await instance.put(flagPath(teamId, integrationType, flagKey), { value });
}

/** Values of a form by the flags' keys. */
export type FlagValues = Record<string, string | boolean | string[] | undefined>;

function parseList(text: unknown): string[] {
  try {
    const list: unknown = JSON.parse(String(text));
    return Array.isArray(list) ? list.map(String) : [];
  } catch {
    return [];
  }
}

function toFlagValue({ type, value }: IntegrationFlag): FlagValues[string] {
  if (type === 'multi-select') return parseList(value);
  // The text "false" would show as switched on.
  return type === 'boolean' ? value === true : value;
}

export const toFlagValues = (flags: IntegrationFlag[] = []): FlagValues =>
  Object.fromEntries(flags.map((flag) => [flag.key, toFlagValue(flag)]));

const toText = (value: unknown) => (Array.isArray(value) ? JSON.stringify(value) : String(value));

/** Flags to write: only those that were changed, so that a colleague's changes to others stay. */
export function changedFlags(flags: IntegrationFlag[], values: FlagValues) {
  const before = toFlagValues(flags);
  return flags.flatMap(({ key }) => {
    const value = values[key];
    if (value === undefined || value === null || toText(value) === toText(before[key])) return [];
    return [{ flagKey: key, value: toText(value) }];
  });
}

interface SaveRequest extends IntegrationIds {
  /** The flags as they were read. */
  flags: IntegrationFlag[] | undefined;
  values: FlagValues;
}

async function saveFlags({ flags, values, ...ids }: SaveRequest): Promise<void> {
  if (!flags) throw new Error('Nothing can be saved over flags that were not read');
  await Promise.all(
    changedFlags(flags, values).map((change) => updateIntegrationFlags({ ...ids, ...change })),
  );
}

export const useSaveFlags = () =>
  useChange(saveFlags, {
    success: 'Integration settings updated successfully',
    failure: "Failed to update the integration's settings",
    refresh: (ids) => [integrationFlagsQuery(ids).queryKey, ...connectionLists(ids.teamId)],
  });
