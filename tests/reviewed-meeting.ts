/*
 * Stores a finished meeting with its candidate, notes, transcript and sound, and offers the
 * locators by which tests find its parts on the page. makeReviewed returns the id for later writes
 * to the store and the address at which the page opens.
 */
import { readFileSync } from 'node:fs';
import type { Page } from '@playwright/test';
import { contactIdOf, trackingRecords } from '../service/integrations/tracking-system.ts';
import { makeMeeting } from '../service/meetings/meetings.ts';
import { pushNotes } from '../service/meetings/notes-push.ts';
import { recordings } from '../service/recordings/recordings.ts';
import { Files } from '../service/server/files.ts';
import { readSettings } from '../service/server/settings.ts';
import type { Store } from '../service/server/store.ts';
import type { Meeting } from '../src/meetings/meeting.ts';
import type { TranscriptSegment } from '../src/meetings/meeting-details.ts';
import type { TestTeam } from './fixtures.ts';
import { makeNote } from './make-note.ts';

/** Address at which a page reads the meeting. */
export const DETAILS = /\/meetings\/\w+\/details$/;
const TALKS = 'service/recordings/sample-talks';
export const transcript: TranscriptSegment[] = JSON.parse(readFileSync(`${TALKS}/phone-screen.json`, 'utf8'));

/**
 * The id is the name in lower case, as pay for Pay, so notes of one meeting need different names.
 */
export const note = (name: string, combinedNote: string) =>
  makeNote(name, { $id: name.toLowerCase(), combinedNote, prompt: '<p>What was said about it?</p>' });

/** A screening that was held and analysed, with the sample recording; the linked candidate has its notes. */
export async function makeReviewed(store: Store, team: TestTeam, more: Partial<Meeting> = {}) {
  const candidate = {
    teamId: team.$id,
    number: '7',
    system: 'bullhorn',
    type: 'candidate',
    name: 'Ada Byron',
  } as const;
  store.insert(trackingRecords, { ...candidate, emails: ['ada@mail.example'], phoneNumbers: [] });
  // The fields in more are spread last, so a status given by a test replaces 'completed'.
  const { $id } = makeMeeting(store, team.owner, {
    meeting: {
      description: 'Screening with Ada',
      status: 'completed',
      externalContactId: contactIdOf(candidate),
      ...more,
    },
    contents: {
      meetingNotes: [note('Pay', '<p>Earns 155k. Wants 170k.</p>'), note('Notice', '<p>Four weeks</p>')],
      speechData: transcript,
    },
  });
  const name = `recordings/${$id}/finished`;
  const files = new Files(readSettings(), store);
  await files.write(name, readFileSync(`${TALKS}/phone-screen.webm`));
  // The entry shares the meeting's id and names the file written just before, so it points at
  // sound that exists.
  store.insert(recordings, { $id, name, contentType: 'audio/webm', duration: 157 });
  // Gets only the store and the id, so the candidate, the meeting and its notes must be stored by
  // now.
  pushNotes(store, $id);
  return { $id, address: `/app/teams/${team.$id}/meetings/${$id}/history` };
}

export const noteField = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
/**
 * With exact, 'Add' doesn't also match 'Add an attachment'. A pattern is matched as it stands.
 */
export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
export const showNotes = (page: Page) => page.getByRole('tab', { name: 'Database Notes' }).click();
