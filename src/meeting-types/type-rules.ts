/** What the editor and the service hold meeting types and the content library to. */

export const LONGEST_NAME = 255;
/** Of a script's page and a note's prompt, markup included. */
export const LONGEST_PAGE = 8192;
export const LONGEST_NOTE_PROMPT = 6000;
/** Of what a text is generated from. */
export const LONGEST_REQUEST = 4096;

/** What a team's content library holds. */
export const MOST_QUESTIONS = 20;
export const MOST_TEMPLATES = 3;

/** Letters, digits, blanks and underscores. */
export const TEMPLATE_NAME = /^[a-zA-Z0-9_ ]*$/;

/** Two meeting types whose names give the same text can't stand in one team. */
export const comparableName = (name: string) => name.trim().toLowerCase();

/** The right that an action on a meeting type takes: a stronger one where somebody else made it. */
export function getMeetingTypeScope(
  action: 'edit' | 'delete',
  meetingTypeCreatedBy: string | null,
  currentUserId: string,
): string {
  return `meeting-types.${action}${meetingTypeCreatedBy === currentUserId ? '' : '_team'}`;
}

/** Moves the wanted ids among the places that they hold; the others stay where they are. */
export function reorderAmong(ids: string[], wanted: string[]): string[] {
  const known = new Set(ids);
  const moved = new Set(wanted.filter((id) => known.has(id)));
  const next = moved.values();
  return ids.map((id) => (moved.has(id) ? next.next().value! : id));
}
