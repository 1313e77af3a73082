import { decodeJwtPayload } from './decode-jwt-payload.ts';
import { getAccessToken } from './session.ts';
import { settings } from './settings.ts';

interface Environment {
  key: string;
  /** Name for people. */
  name: string;
  baseUrl: string;
}

/** Deployments of the service, by key. */
const ENVIRONMENTS: Record<string, Environment> = {
  local: { key: 'local', name: 'Local', baseUrl: settings.serviceUrls.local },
  'development-canadacentral': {
    key: 'development-canadacentral',
    name: 'UAT0',
    baseUrl: settings.serviceUrls.uat0,
  },
  'development-uat1': { key: 'development-uat1', name: 'UAT1', baseUrl: settings.serviceUrls.uat1 },
  'production-eastus': { key: 'production-eastus', name: 'East US', baseUrl: settings.serviceUrls.eastUs },
  'production-westeurope': {
    key: 'production-westeurope',
    name: 'West Europe',
    baseUrl: settings.serviceUrls.westEurope,
  },
};

const DEFAULT_ENVIRONMENT = 'production-eastus';

const ENVIRONMENT_HOSTNAME_PREFIXES = [
  { prefix: 'localhost', environment: 'local' },
  { prefix: '127.0.0.1', environment: 'local' },
  { prefix: settings.uatHostPrefix, environment: 'development-canadacentral' },
];

const STORED_PREFERENCE = 'environment';

function knownKey(key: unknown): string | undefined {
  return typeof key === 'string' && Object.hasOwn(ENVIRONMENTS, key) ? key : undefined;
}

/** Result of a step, or undefined if it fails: damaged data only moves the choice on, and never stops the start. */
function attempt<Result>(step: () => Result): Result | undefined {
  try {
    return step();
  } catch {
    return undefined;
  }
}

/** Environment that issued the stored access token. */
function getInstanceFromToken(): string | undefined {
  return attempt(() => knownKey(decodeJwtPayload(getAccessToken() ?? '')?.instance));
}

function getStoredEnvironmentPreference(): string | undefined {
  return attempt(() =>
    knownKey(JSON.parse(localStorage.getItem(STORED_PREFERENCE) ?? 'null')?.state?.selectedEnvironment),
  );
}

export function storeEnvironmentPreference(selectedEnvironment: string): void {
  attempt(() =>
    localStorage.setItem(STORED_PREFERENCE, JSON.stringify({ state: { selectedEnvironment }, version: 0 })),
  );
}

function getEnvironmentFromOrigin(): string | undefined {
  // The desktop form's pages come from files and have no host.
  const host = globalThis.window?.location.hostname ?? '';
  return ENVIRONMENT_HOSTNAME_PREFIXES.find(({ prefix }) => host.startsWith(prefix))?.environment;
}

export function getStoredEnvironmentKey(): string {
  return (
    getInstanceFromToken() ??
    getStoredEnvironmentPreference() ??
    getEnvironmentFromOrigin() ??
    DEFAULT_ENVIRONMENT
  );
}

export function getStoredEnvironment(): Environment {
  return ENVIRONMENTS[getStoredEnvironmentKey()]!;
}
