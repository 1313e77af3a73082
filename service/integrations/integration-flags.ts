/*
 * Defines which settings an integration offers, and reads and stores what was chosen. Choices are
 * kept as strings in one entry per integration and owner, and reading lays them over the
 * definitions, filling gaps with defaults. Writing accepts only a known setting with a fitting
 * value. It also opens a connection that was waiting for its setup, after which the defaults apply
 * to whatever is still unset.
 */
import { object, string } from 'yup';
import type { paths } from '../../src/core/api/paths.ts';
import { FIELDS_INTEGRATION_KEYS, findPart, keysOf } from '../../src/integrations/integration-catalog.ts';
import type { IntegrationFlag } from '../../src/integrations/integration-flags.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context, Sends } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { openConnection } from './connect.ts';
import { RECORD_FIELDS } from './record-fields.ts';
import { findConnection, ownerOf } from './team-integrations.ts';

/** Chosen settings of one integration, by the flag's key. */
export const integrationFlags = kind<{
  teamId: string;
  integration: string;
  /** Present only when each member connects the integration alone. */
  accountId?: string;
  /**
   * A boolean is stored as "true" or "false", a multiple choice as the JSON text of a list.
   */
  values: Record<string, string>;
}>('integration-flags');

type Flag = Omit<IntegrationFlag, 'value'>;

const TRACKING_FLAGS: Flag[] = [
  {
    key: 'notesPushMode',
    label: 'Push notes',
    type: 'select',
    options: [
      { label: 'Whenever notes are saved', value: 'automatic' },
      { label: 'When a member presses "Push to ATS"', value: 'manual' },
    ],
  },
  { key: 'attachTranscript', label: 'Attach the transcript to the notes', type: 'boolean' },
];

/**
 * Keyed by id so that a field shared by several record types is offered once, with the label of
 * the last one.
 */
const RECORD_FIELD_OPTIONS = new Map(
  Object.values(RECORD_FIELDS).flatMap((fields) =>
    fields.map(({ id, schema }) => [id, { label: schema.description, value: id }]),
  ),
);

/** Setting of the systems whose records have fields that can be written. */
const FIELDS_FLAG: Flag = {
  key: 'updatedFields',
  label: 'Fields for which meetings propose values',
  type: 'multi-select',
  options: [...RECORD_FIELD_OPTIONS.values()],
};

const CALENDAR_FLAGS: Flag[] = [
  {
    key: 'importedEvents',
    label: 'Events that become meetings',
    type: 'select',
    options: [
      {
        label: 'Video calls',
        value: 'video',
        description: 'Events with a link to a video call.',
      },
      {
        label: 'Events with guests',
        value: 'guests',
        description: 'Video calls, and whatever else you have invited somebody to.',
      },
      { label: 'All events', value: 'all', description: 'Also what stands in your calendar for you alone.' },
    ],
  },
];

/**
 * An integration without an entry here has no settings: reading gives an empty list and writing is
 * refused. Tracking systems take part unless the catalog sets `hasFlags` to false, so leaving it
 * out counts as yes.
 */
const FLAGS = new Map<string, Flag[]>([
  ...keysOf('tracking')
    .filter((key) => findPart(key)?.hasFlags !== false)
    .map((key): [string, Flag[]] => [
      key,
      FIELDS_INTEGRATION_KEYS.includes(key) ? [...TRACKING_FLAGS, FIELDS_FLAG] : TRACKING_FLAGS,
    ]),
  ['googleCalendar', CALENDAR_FLAGS],
  ['microsoftOutlook', CALENDAR_FLAGS],
]);

/**
 * Settings of one integration, as the team has them or the member who connects it alone. Without a choice the
 * first option holds, unless the system waits to be set up; of several ones all hold.
 */
export function flagsOf(
  store: Store,
  teamId: string,
  integration: string,
  accountId?: string,
): IntegrationFlag[] {
  // Reading and writing must both get the owner from `ownerOf`, or a choice would be saved under
  // one owner and sought under another.
  const owner = ownerOf(integration, accountId);
  const chosen = store.first(integrationFlags, { teamId, integration, ...owner })?.values;
  const isPending = findConnection(store, teamId, integration, accountId)?.status === 'configuration_pending';
  const currentValue = (flag: Flag) => {
    const { key, type, options = [] } = flag;
    const value = chosen?.[key];
    // The one case that gives a real boolean instead of a string; without a choice it is false.
    if (type === 'boolean') return value === 'true';
    // Options of earlier versions may no longer exist.
    if (type === 'multi-select') {
      // One outdated option discards the whole stored list, and all current options hold again. An
      // empty list "[]" passes the check, so choosing nothing is kept as a choice.
      return value && isValue(flag, value) ? value : JSON.stringify(options.map((option) => option.value));
    }
    // For `notesPushMode` without a choice this gives "automatic", but an empty string while the
    // setup is pending, which shows that nobody has chosen yet.
    return value ?? (isPending ? '' : (options[0]?.value ?? ''));
  };
  return (FLAGS.get(integration) ?? []).map((flag) => ({ ...flag, value: currentValue(flag) }));
}

/** Value of one setting, as `flagsOf` gives it. */
export const flagValue = (store: Store, teamId: string, integration: string, key: string) =>
  flagsOf(store, teamId, integration).find((flag) => flag.key === key)?.value;

/**
 * Checks the stored string form, both for new input and for lists read back from the store.
 */
function isValue({ type, options = [] }: Flag, value: string): boolean {
  if (type === 'boolean') return ['true', 'false'].includes(value);
  const isOption = (one: unknown) => options.some((option) => option.value === one);
  if (type === 'select') return isOption(value);
  try {
    // The list must be an array holding nothing but known options; an empty one passes.
    const list: unknown = JSON.parse(value);
    return Array.isArray(list) && list.every(isOption);
  } catch {
    // Text that is not JSON counts as a wrong value instead of making the caller fail.
    return false;
  }
}

type FlagPath = typeof paths.v1.teams.integrations.flags.useUpdateIntegrationFlag;

/**
 * An empty string passes here, so that `isValue` decides by the type of the setting.
 */
const aValue = object({ value: string().defined() });

/** Stores one setting. A system that waited to be set up is connected from then on. */
export async function setFlag({
  store,
  caller,
  params,
  body,
}: Context<FlagPath> & Sends<typeof aValue>): Promise<void> {
  const { teamId, integrationType: integration, flagKey } = params;
  const { value } = await body(aValue);
  const flag = FLAGS.get(integration)?.find(({ key }) => key === flagKey);
  // Refuses before the transaction begins, so a wrong key or value neither changes the store nor
  // ends a pending setup.
  if (!flag || !isValue(flag, value)) throw new Refusal(400, 'validation_error');
  const accountId = caller.account.$id;
  const owner = ownerOf(integration, accountId);
  store.transaction(() => {
    const known = store.first(integrationFlags, { teamId, integration, ...owner });
    // Starts from the earlier choices, so that setting one flag keeps the others.
    const values = { ...known?.values, [flagKey]: value };
    if (known) store.update(integrationFlags, known.$id, { values });
    else store.insert(integrationFlags, { teamId, integration, ...owner, values });
    const connection = findConnection(store, teamId, integration, accountId);
    // One setting, whichever it is, completes the setup. Connections in another state, such as
    // disconnected ones, keep it when a setting changes.
    if (connection?.status === 'configuration_pending') {
      openConnection(store, { teamId, key: integration, accountId });
    }
  });
}
