import type { Scope } from '../core/scope-catalogue.ts';

/** Limits and rules of meeting types and the content library, shared by the editor and the service. */

/** Most characters of the name of a type, and of its documents. */
export const LONGEST_TYPE_NAME = 255;
/** Most characters of a script page, markup included. */
export const LONGEST_PAGE = 8192;
/** Most characters of the request from which a text is generated. */
export const LONGEST_REQUEST = 4096;

/** Most entries of a content library. */
export const MOST_QUESTIONS = 20;
export const MOST_TEMPLATES = 3;

/** Pattern of a template's name: letters, digits, blanks and underscores. */
export const TEMPLATE_NAME = /^[a-zA-Z0-9_ ]*$/;

/** The name as it is compared: two types of one team can't share it. */
export const comparableName = (name: string) => name.trim().toLowerCase();

interface TypeState {
  scope: 'account' | 'team';
  status: 'draft' | 'published';
  disabled: boolean;
}

/** Whether a type can be the team's default, which every member's new meetings get. */
export const canBeDefault = ({ scope, status, disabled }: TypeState) =>
  scope === 'team' && status === 'published' && !disabled;

/** The right needed for an action on a meeting type; types made by others need a stronger one. */
export function getMeetingTypeScope(
  action: 'edit' | 'delete',
  meetingTypeCreatedBy: string | null,
  currentUserId: string,
): Scope {
  return `meeting-types.${action}${meetingTypeCreatedBy === currentUserId ? '' : '_team'}`;
}

/** Puts the wanted ids into the places that they hold among all ids; the others stay where they are. */
export function reorderAmong(ids: string[], wanted: string[]): string[] {
  const known = new Set(ids);
  const moved = new Set(wanted.filter((id) => known.has(id)));
  const next = moved.values();
  return ids.map((id) => (moved.has(id) ? next.next().value! : id));
}
