/*
 * Turns three fixed descriptions of talks into completed meetings of one member. The meeting is
 * made first, because its id names the folder of the sound file and is also the id of the entry in
 * `recordings`; notes are pushed after that, and documents are attached to the phone screen alone.
 * Meeting types, contacts and jobs are looked up by name in the owner's team, so they must be
 * there beforehand. A name that isn't found leaves out the link, and the meeting is made all the
 * same.
 */
import { subMinutes } from 'date-fns/subMinutes';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { contentsOfType } from '../meeting-types/contents-of-type.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { noteLinksOf } from '../meetings/note-links.ts';
import { pushNotes } from '../meetings/notes-push.ts';
import { VIDEO } from '../meetings/sample.ts';
import { attachSampleDocuments } from '../meetings/sample-attachments.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import type { Member } from '../teams/make-team.ts';
import { recordings } from './recordings.ts';
import { readTalk, readTalkTranscript } from './sample-talk.ts';

/**
 * Items go in as markup and aren't escaped, which lets them hold `<strong>`; a plain `<` or `&`
 * has to be written as an entity.
 */
const list = (...items: string[]) => `<ul>${items.map((item) => `<li><p>${item}</p></li>`).join('')}</ul>`;

/** Without a language model, the service only quotes and sorts. */
const SAYS_HOW = '<p><em>These are sample notes, as a connected language model would write them.</em></p>';

interface Talk {
  /** Name of the recording; the transcript has the same with another ending. */
  file: string;
  contentType: string;
  /**
   * Looked up by its exact name in the owner's team. Without one, the meeting has no type.
   */
  meetingType?: string;
  record: string;
  /**
   * Name of a tracking record, too, but it ends up as the `jobOrder` link of the notes and not as
   * the meeting's contact.
   */
  job?: string;
  /**
   * Counts back to the beginning, not the end, so it has to exceed the talk's length, or the
   * meeting would end in the future.
   */
  startedMinutesAgo: number;
  /** Texts by note category. */
  notes: Record<string, string>;
  /**
   * Spread last over the meeting's fields, so whatever stands here wins over the status, times and
   * contact that `makeTalk` works out.
   */
  more: Partial<Meeting>;
}

/**
 * The keys of `notes` must match the names of the type's notes: a text under another name is
 * dropped silently, and a note without a text stays empty.
 */
const PHONE_SCREEN: Talk = {
  file: 'phone-screen.webm',
  contentType: 'audio/webm',
  meetingType: 'Candidate Interview',
  record: 'Daniel Brooks',
  job: 'Lead Data Engineer, Tidewater Energy',
  startedMinutesAgo: 25,
  notes: {
    Summary: `<p>Daniel Brooks is a senior data engineer who leads a team of four at Meridian Logistics. He wants to build again after a sale froze the road map, and fits the <strong>lead data engineer</strong> role at Tidewater Energy in skills, salary and place of work. He has a second interview elsewhere next Thursday, so the first interview should be by Tuesday.</p>${SAYS_HOW}`,
    Experience: list(
      'Owns the pipelines behind all shipping forecasts, with a team of four',
      'Python, Spark, Airflow and Snowflake',
      'Moved the nightly batch to streaming: forecasts are <strong>ten minutes old instead of twelve hours</strong>',
      'Cut the cloud bill by about 30 percent',
    ),
    Motivation: list(
      'Likes the people, but the new owners have frozen the road map',
      'Wants to build things, and not to stop writing code',
      'Two days a week in the office are fine; three are difficult because of the way to school',
    ),
    'Salary and Notice': list(
      'Earns $155,000 plus a bonus of 10 percent; would move for <strong>$170,000</strong>',
      'Notice period of four weeks; on holiday in the first week of March',
      'One other company, second interview next Thursday',
    ),
    'My Impression': '<p>Warm and precise. Explains hard things simply; Ewan will like him.</p>',
  },
  more: {
    description: 'Phone Screen: Daniel Brooks',
    tags: ['local', 'audio'],
    participants: ['Olivia Hart', 'Daniel Brooks'],
    phoneNumbers: ['+16175550100'],
  },
};

/**
 * Began 24 * 60 + 20 = 1460 minutes ago, which is a day and twenty minutes. `participants` follows
 * `VIDEO`, so this list holds even if that brings its own.
 */
const INTAKE_CALL: Talk = {
  file: 'intake-call.mp4',
  contentType: 'video/mp4',
  meetingType: 'Client Intake',
  record: 'Ewan Fraser (Tidewater Energy)',
  job: 'Lead Data Engineer, Tidewater Energy',
  startedMinutesAgo: 24 * 60 + 20,
  notes: {
    Summary: `<p>Tidewater Energy needs a lead data engineer soon. Three months in, the price forecast should run every five minutes without anybody being called at night.</p>${SAYS_HOW}`,
    Requirements: list(
      'Must: Python, Spark, and having led a team',
      'Nice to have: knowledge of the energy market',
      '$160,000 to $185,000; two days a week in Boston',
    ),
    Process: list(
      'Two interviews: Ewan, then half a day with the team',
      'Decision within 48 hours',
      'Three profiles from us by <strong>Friday</strong>',
    ),
  },
  more: {
    description: 'Intake Call: Tidewater Energy',
    tags: ['google_calendar', 'autoJoin'],
    ...VIDEO,
    participants: ['Olivia Hart', 'Marcus Bell', 'Ewan Fraser'],
  },
};

/** Message of the call of which the owner's log tells. */
const VOICEMAIL: Talk = {
  file: 'voicemail.webm',
  contentType: 'audio/webm',
  record: 'Ravi Menon',
  startedMinutesAgo: 26 * 60,
  notes: {
    General: list(
      'Is interested in the role in Boston',
      'Asks to be called back about the days in the office',
    ),
  },
  more: {
    description: 'Voicemail: Ravi Menon',
    tags: ['voicemail'],
    participants: ['Ravi Menon'],
    phoneNumbers: ['+16175550104'],
  },
};

/**
 * Only fills the store; the caller has yet to write the sound and its entry in `recordings`.
 */
function makeTalk(store: Store, owner: Member, talk: Talk): Meeting {
  const { teamId } = owner;
  const speechData = readTalkTranscript(talk.file);
  // Transcripts count in milliseconds. The end of the last entry is rounded up to whole seconds,
  // so 61,200 becomes 62, and an empty transcript gives 0.
  const seconds = Math.ceil((speechData.at(-1)?.end ?? 0) / 1000);
  const start = subMinutes(new Date(), talk.startedMinutesAgo);
  const type = talk.meetingType && store.first(meetingTypes, { teamId, name: talk.meetingType });
  const typeId = type ? type.$id : null;
  const { meetingNotes, meetingScript } = contentsOfType(store, typeId);
  const record = store.first(trackingRecords, { teamId, name: talk.record });
  const job = talk.job && store.first(trackingRecords, { teamId, name: talk.job });
  return makeMeeting(store, owner, {
    meeting: {
      status: 'completed',
      meetingTypeId: typeId,
      startTime: start.toISOString(),
      endTime: new Date(start.getTime() + seconds * 1000).toISOString(),
      duration: seconds,
      externalContactId: record ? contactIdOf(record) : null,
      ...talk.more,
    },
    contents: {
      speechData,
      meetingScript,
      meetingNotes: meetingNotes.map((note) => ({ ...note, combinedNote: talk.notes[note.name] ?? '' })),
      noteLinks: noteLinksOf(
        store,
        { teamId, meetingTypeId: typeId },
        job ? [{ id: 'jobOrder', value: contactIdOf(job) }] : [],
      ),
    },
  });
}

/** Makes the sample meetings that can be heard, with everything that a meeting's page shows. */
export async function makeSampleTalks({ store, files }: Service, owner: Member): Promise<void> {
  for (const talk of [PHONE_SCREEN, INTAKE_CALL, VOICEMAIL]) {
    const { $id, duration } = makeTalk(store, owner, talk);
    const name = `recordings/${$id}/${talk.file}`;
    // Written before the entry is inserted, so that no entry names a file that isn't there. If
    // writing fails, the meeting remains without a recording.
    await files.write(name, readTalk(talk.file));
    store.insert(recordings, { $id, name, contentType: talk.contentType, duration });
    pushNotes(store, $id);
    // Compares the object itself, so a copy of `PHONE_SCREEN` in the list above would get no
    // documents.
    if (talk === PHONE_SCREEN) await attachSampleDocuments({ store, files }, owner, $id);
  }
}
