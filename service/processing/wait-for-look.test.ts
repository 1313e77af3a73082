/*
 * Checks that a request in the talk to leave something out holds back what is made of it. The test
 * calls the steps after a talk one by one: notes, documents, records, announcement. It then finds
 * nothing pushed, published or announced, and a single mail to the owner. After that it edits the
 * notes one at a time and watches what each edit releases. The order matters, since later steps
 * read what earlier ones stored.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { writeFirstDocuments } from '../documents/deliver.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { pushedNotes } from '../meetings/notes-push.ts';
import { publishedDocuments } from '../meetings/published-documents.ts';
import { settleRecords } from '../meetings/settle-records.ts';
import { mails } from '../server/mail.ts';
import { webhookEvents, webhooks } from '../webhooks/webhooks.ts';
import { announceMeeting, resumeAnnouncing } from './announce-meeting.ts';
import { writeNotes } from './write-notes.ts';

const { service, store, ask, add } = serviceInMemory();
const { meetings: calls } = endpoints.v1.teams;

/**
 * Lines alternate between Olivia and Ada and start 9 seconds apart. The request is at place 3, so
 * it is Ada's and starts at 27,000 ms, the 00:27 that the notices name.
 */
const TALK = [
  'What do you do at the moment?',
  'I lead payroll at Dunmore Textiles. I had a burnout there in spring.',
  'I’m sorry to hear that.',
  'Please leave that out of the papers.',
  'Of course. What would you want to earn?',
  'I would want ninety thousand.',
];

it('keeps all that was made of a talk until somebody has looked, where something was not to be written down', async () => {
  const owner = add('Contributor');
  const { teamId } = owner;
  const ada = { teamId, number: '7', system: 'bullhorn', type: 'candidate', name: 'Ada Byron' } as const;
  store.insert(trackingRecords, { ...ada, emails: [], phoneNumbers: [] });
  // The type asks for every delivery that is checked below: mail for the notes, upload and mail
  // for the document. With the linked record and the webhook, an empty list then means held back,
  // not unasked.
  const type = makeMeetingType(store, owner, {
    name: 'Interview',
    noteTemplate: { email: true, categories: [] },
    documentTemplates: [{ name: 'Profile', value: '<p>[Salary expectation]</p>', upload: true, email: true }],
  });
  store.insert(webhooks, {
    teamId,
    name: 'CRM',
    url: 'https://crm.example',
    eventTypes: ['meeting.completed'],
    secret: '',
    status: 'enabled',
  });
  const meeting = makeMeeting(store, owner, {
    meeting: { meetingTypeId: type.$id, externalContactId: contactIdOf(ada), status: 'completed' },
    contents: {
      meetingNotes: ['Current job', 'Salary'].map((name) => makeNote(name, { $id: name })),
      speechData: TALK.map((text, place) => ({
        speaker: place % 2 ? 'Ada Byron' : 'Olivia',
        text,
        start: place * 9000,
        end: place * 9000 + 8000,
      })),
    },
  });
  const { $id: meetingId } = meeting;
  await writeNotes(service, meeting);
  await writeFirstDocuments(service, meeting);
  settleRecords(store, meetingId);
  announceMeeting(service, meetingId);

  const notes = () =>
    store.get(meetingContents, meetingId)?.meetingNotes?.map(({ combinedNote }) => combinedNote ?? '') ?? [];
  const ASKED = /^<p>Ada Byron \(at 00:27\) said, it seems, that something is not to be written down\./;
  expect(notes()).toEqual([expect.stringMatching(ASKED), expect.stringMatching(ASKED)]);
  // The notice points to the place in the talk but doesn't quote the request itself.
  expect(notes().join()).not.toContain('papers');
  const [document] = store.get(meetingContents, meetingId)?.documents ?? [];
  // The document is filled in all the same, with `ninety thousand` written as 90,000. The notice
  // stands inside its first bracket, where a reader can't miss it.
  expect(document?.text).toMatch(/^<p>\[Ada Byron \(at 00:27\) .*90,000/);
  const ofMeeting = { meetingId };
  expect(store.find(pushedNotes, ofMeeting)).toEqual([]);
  expect(store.find(publishedDocuments, ofMeeting)).toEqual([]);
  expect(store.find(webhookEvents, ofMeeting)).toEqual([]);
  const sent = store.find(mails, { to: owner.email.toLowerCase() });
  expect(sent.map(({ text }) => text)).toEqual([
    expect.stringContaining('Ada Byron (at 00:27) said, it seems'),
  ]);

  const answerTo = async (text: string): Promise<string> => {
    const question = { message: { role: 'user', text } };
    const path = calls.chat.tolvIntelligence(teamId, meetingId);
    return (await ask(owner, 'POST', path, question)).data.response.text;
  };
  // The chat answers from the talk and doesn't carry the notice along. The lookahead forbids
  // `written down` anywhere in the answer; the `s` flag lets it see past line breaks.
  expect(await answerTo('Did she have a burnout?')).toMatch(
    /^(?!.*written down).*I had a burnout there in spring\./s,
  );
  expect(await answerTo('Did they ask to keep anything out of the notes?')).toMatch(
    /00:27 \| Ada Byron \| Please leave that out of the papers\./,
  );

  // Gives the texts of the first push and the state of pushing, so that one comparison shows both
  // what went out and whether it counts as done.
  const push = async () => {
    await ask(owner, 'POST', calls.functions.pushDealNotes(teamId, meetingId));
    const texts = store.first(pushedNotes, ofMeeting)?.notes.map(({ text }) => text);
    return [texts, store.get(meetings, meetingId)?.statusNotesPush];
  };
  expect(await push()).toEqual([undefined, null]);
  // Whoever deletes the first line of a note has looked at that one alone.
  const looked = notes().map((text) => text.replace(/^<p>.*?<\/p>/, ''));
  // `basis` is the text that the member had before them, here the note with its notice still in
  // place.
  const lookAt = (name: string, place: number) =>
    ask(owner, 'POST', calls.notes.updateNote(teamId, meetingId, name), {
      combinedNote: looked[place],
      basis: [notes()[place]],
    });
  await lookAt('Current job', 0);
  // The note that was looked at goes out, the other goes as an empty text. The state stays null,
  // as the push is not complete.
  expect(await push()).toEqual([[looked[0], ''], null]);
  resumeAnnouncing(service);
  expect(store.find(webhookEvents, ofMeeting)).toEqual([]);
  await lookAt('Salary', 1);
  expect(await push()).toEqual([looked, 'completed']);
  // The second round must add nothing: `toMatchObject` also compares the length of the list, so a
  // repeated event would fail.
  for (let time = 0; time < 2; time++) resumeAnnouncing(service);
  const events = store.find(webhookEvents, ofMeeting);
  // The notes go out as they were edited, while the transcript is an empty list although the
  // meeting has six lines.
  expect(events.map(({ payload }) => payload)).toMatchObject([
    { notes: looked.map((text) => ({ text })), transcript: [], recording: null },
  ]);
  // Looking at the notes doesn't release the document. Nobody has edited that, and its notice is
  // still there.
  expect(store.find(publishedDocuments, ofMeeting)).toEqual([]);
});
