import type { MeetingType } from '../meeting-types/meeting-types.ts';
import { DETAIL_BUTTONS, LARGEST_STYLE } from '../meeting-types/note-category.ts';

/** The average note style of a meeting type's categories; null when most have none. */
export function getMeetingTypeDetailLevel(type: Pick<MeetingType, 'noteTemplate'> | undefined) {
  const levels = type?.noteTemplate?.categories.map(({ detailLevel }) => detailLevel) ?? [];
  const mean = levels.reduce((sum, level) => sum + level, 0) / levels.length;
  if (!(mean > 0.1)) return null;
  return DETAIL_BUTTONS.find(({ value }) => value >= mean)?.value ?? LARGEST_STYLE;
}
