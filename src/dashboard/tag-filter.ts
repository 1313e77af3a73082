import { findFilterTags } from '../integrations/integration-catalog.ts';
import type { TeamIntegrations } from '../integrations/team-integrations.ts';
import { BOT_TAGS, SOURCE_TAGS } from '../meetings/source-tags.ts';
import { DIVIDER_OPTION } from '../ui/menus/divider-option.ts';
import type { SelectOption } from '../ui/select-option.ts';

/** Sources of a meeting's recording. */
export const SOURCE_OPTIONS: SelectOption[] = [...SOURCE_TAGS, { value: 'unknown_source', label: 'Unknown' }];

const KIND_TAGS: SelectOption[] = [
  { value: 'empty', label: 'Show Empty Meetings' },
  { value: 'internal', label: 'Internal Meetings' },
  { value: 'external', label: 'External Meetings' },
];

/** Tags that a team's meetings can carry: those of its calendars and calling systems first. */
export function getTagOptions(integrations: TeamIntegrations | undefined, chosen: string[]): SelectOption[] {
  const ofSystems = findFilterTags(integrations, chosen);
  return [
    ...ofSystems,
    ...(ofSystems.length > 0 ? [DIVIDER_OPTION] : []),
    ...BOT_TAGS,
    DIVIDER_OPTION,
    ...KIND_TAGS,
  ];
}

/**
 * "Sources" and "Tags" share one list. Each changes only its own values in it; choosing none means the same as
 * choosing all: no restriction.
 */

export function getOwnTags(tag: string[], ownValues: string[]): string[] {
  const chosen = ownValues.filter((value) => tag.includes(value));
  return chosen.length === 0 ? ownValues : chosen;
}

export function replaceOwnTags(tag: string[], ownValues: string[], chosen: string[]): string[] {
  const others = tag.filter((value) => !ownValues.includes(value));
  return chosen.length === ownValues.length ? others : [...others, ...chosen];
}
