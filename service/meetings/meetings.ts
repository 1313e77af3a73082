import { withoutMark } from '../../src/meetings/made-up-names.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import type { FollowUpDocument, MeetingDetails } from '../../src/meetings/meeting-details.ts';
import { EMPTY_MEETING } from '../../src/meetings/meeting-states.ts';
import { toOneLine } from '../../src/ui/text.ts';
import type { TypeContents } from '../meeting-types/contents-of-type.ts';
import { meetingList, meetings } from '../server/records.ts';
import { kind, type Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';

// Persons, webhooks and other areas on which this folder is built read them as well, so that they stand with the common records.
export { meetingList, meetings };

/** Follow-up document with its text. */
export interface StoredDocument extends Omit<FollowUpDocument, 'size'> {
  /** HTML, or plain text that a member has stored. */
  text: string;
  /** Template that the text was written from, as HTML. */
  template: string;
}

type Contents = Pick<MeetingDetails, 'meetingNotes' | 'meetingScript' | 'speechData' | 'noteLinks'> & {
  documents: StoredDocument[];
  /** Missing in meetings of earlier versions. */
  givenCategories?: TypeContents['givenCategories'];
  /** Style that a member has chosen for all notes. */
  noteStyle?: number;
};

/**
 * Contents that only a meeting's page shows, kept apart so that lists stay quick; the id is the meeting's.
 */
export const meetingContents = kind<Contents>('meeting-contents', { isLong: true, isOfMeeting: true });

export interface NewMeeting {
  meeting?: Partial<Meeting>;
  contents?: Partial<Contents>;
}

/** Name of a meeting. Made-up ones begin with an unseen mark, which means nothing to others. */
export const nameOfMeeting = ({ description }: Pick<Meeting, 'description'>): string =>
  withoutMark(description);

/** Makes a meeting of a member. Fields that aren't given are those of a meeting that was just created. */
export function makeMeeting(
  store: Store,
  owner: Pick<Member, 'teamId' | 'accountId' | 'name'>,
  { meeting, contents }: NewMeeting = {},
): Meeting {
  return store.transaction(() => {
    const { $id: _id, $createdAt: _created, $updatedAt: _updated, ...empty } = EMPTY_MEETING;
    const stored = store.insert(meetings, {
      ...empty,
      meetingTypeId: null,
      teamId: owner.teamId,
      accountId: owner.accountId,
      hostName: owner.name,
      startTime: new Date().toISOString(),
      ...meeting,
      description: toOneLine(meeting?.description ?? ''),
    });
    store.insert(meetingContents, {
      $id: stored.$id,
      meetingNotes: null,
      meetingScript: null,
      speechData: null,
      documents: [],
      noteLinks: [],
      ...contents,
    });
    return stored;
  });
}
