import type { MeetingType, NoteCategoryTemplate } from '../src/meeting-types/meeting-types.ts';
import type { MeetingNote, MeetingScript } from '../src/meetings/meeting-details.ts';
import type { Member } from './builders.ts';
import { newId } from './ids.ts';
import { meetingTypes } from './meetings.ts';
import type { Caller } from './sessions.ts';
import type { Store } from './store.ts';

const GENERAL_CATEGORY: NoteCategoryTemplate = {
  name: 'General',
  prompt: '',
  detailLevel: 0.5,
  manualOnly: false,
  externalFieldIds: [],
};

/**
 * The script and the note categories that a meeting gets from its type. A note stays under its category where
 * the new type has it too; others that already hold text follow after these.
 */
export function contentsOfType(
  store: Store,
  meetingTypeId: string | null,
  notes: MeetingNote[] = [],
): { meetingScript: MeetingScript | null; meetingNotes: MeetingNote[] } {
  const type = meetingTypeId ? store.get(meetingTypes, meetingTypeId) : undefined;
  const categories = type?.noteTemplate?.categories.length
    ? type.noteTemplate.categories
    : [GENERAL_CATEGORY];
  const others = [...notes];
  const meetingNotes = categories.map((category): MeetingNote => {
    const place = others.findIndex((note) => note.name === category.name);
    const [before] = place < 0 ? [] : others.splice(place, 1);
    return { $id: newId(), manualNote: null, combinedNote: null, ...before, ...category };
  });
  const written = others.filter((note) => note.manualNote || note.combinedNote);
  return {
    meetingScript: type?.script?.pages.length ? { pages: type.script.pages } : null,
    meetingNotes: [...meetingNotes, ...written],
  };
}

/** Makes a published meeting type for the whole team; what is given takes the place of the usual values. */
export function makeMeetingType(
  store: Store,
  creator: Member,
  type: Partial<MeetingType> & { name: string },
) {
  const { teamId, accountId } = creator;
  return store.insert(meetingTypes, {
    teamId,
    position: store.find(meetingTypes, { teamId }).length,
    scope: 'team',
    status: 'published',
    disabled: false,
    default: false,
    createdBy: accountId,
    activityType: null,
    noteDestination: null,
    autoLinkContact: true,
    script: null,
    noteTemplate: null,
    documentTemplates: [],
    scorecard: null,
    ...type,
  });
}

/** The team's types and the caller's own, in the order that the team gave them. */
export function typesFor(store: Store, caller: Caller, teamId: string) {
  return store
    .find(meetingTypes, { teamId })
    .filter(({ scope, createdBy }) => scope === 'team' || createdBy === caller.account.$id)
    .sort((a, b) => a.position - b.position);
}
