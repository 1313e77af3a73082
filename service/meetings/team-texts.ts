/*
 * Gathers what is known about a meeting and the people in it into one object for the code that
 * works on its texts. teamTextsOf takes notes and talk from the stored contents, and names from
 * the team, the linked record and the guest. Where both a record and a guest are known, the record
 * decides on name and type.
 */
import type { Meeting } from '../../src/meetings/meeting.ts';
import { findLinkedRecord } from '../integrations/tracking-system.ts';
import { accounts, membersOf } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import type { TeamTexts } from '../writing/reading/passages.ts';
import { attachedDocuments } from './attached-documents.ts';
import { countriesOf } from './countries.ts';
import { languagesOf } from './languages.ts';
import { guestOf } from './meeting-people.ts';
import { meetingContents } from './meetings.ts';
import { isGuestAbsent } from './name-speakers.ts';
import { isOwnText, nameOfNote } from './own-texts.ts';
import { partTalk } from './quotable-talk.ts';

/** Texts of a meeting, with the names by which the team's own words are known in them. */
export function teamTextsOf(store: Store, meeting: Meeting): TeamTexts {
  const { $id, teamId, accountId, hostName, startTime, hasSampleTalk, externalContactId } = meeting;
  // A meeting without stored contents gives null for both.
  const { meetingNotes = null, speechData = null } = store.get(meetingContents, $id) ?? {};
  // An empty host name is dropped. The host may be listed twice, being a member as well.
  const teamNames = [hostName, ...membersOf(store, teamId).map(({ name }) => name)].filter(Boolean);
  const attached = attachedDocuments(store, meeting);
  const countries = countriesOf(store, meeting);
  const guest = guestOf(store, meeting);
  const record = findLinkedRecord(store, teamId, externalContactId ?? '');
  // True as soon as one note has a text that isOwnText doesn't recognise, so that somebody may
  // have typed it.
  const isAnyTyped = (meetingNotes ?? []).some(
    (note) => note.combinedNote && !isOwnText(store, $id, nameOfNote(note), note.combinedNote),
  );
  const { onboardingRegionSet, defaultRegion } = store.get(accounts, accountId)?.prefs ?? {};
  // The default region counts only once the account has it marked as set.
  const countryOfHost = onboardingRegionSet ? defaultRegion?.code : undefined;
  // isContact needs a guest who is known not to be a candidate; without a guest it is false.
  // countryOfTyped stays undefined unless a text was typed.
  return {
    ...(speechData ? partTalk(speechData) : { speechData }),
    meetingNotes,
    teamNames,
    hostName,
    startTime,
    // The person behind a number that was called is known without a link, too.
    contactName: record?.name ?? guest?.name,
    contactType: record?.type ?? (guest?.isCandidate ? 'candidate' : undefined),
    languages: [...languagesOf(store, meeting)],
    guestName: guest?.name,
    jobName: record?.type === 'job' ? record.name : undefined,
    attached,
    countries,
    countryOfHost,
    countryOfTyped: isAnyTyped ? countryOfHost : undefined,
    isGuestAbsent: isGuestAbsent(store, meeting),
    isContact: guest?.isCandidate === false,
    isSample: hasSampleTalk,
  };
}
