import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { restyle } from './restyle.ts';

export type TypedNote = Pick<MeetingNote, 'manualNote' | 'detailLevel' | 'manualOnly'>;

/** What a category's note begins as: the words that were typed under it, in the category's style. */
export async function writeNote({ manualNote, manualOnly, detailLevel }: TypedNote): Promise<string> {
  return manualOnly ? (manualNote ?? '') : restyle(manualNote ?? '', detailLevel);
}
