import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { writeFirstDocuments } from '../documents/deliver.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { pushedNotes } from '../meetings/notes-push.ts';
import { publishedDocuments } from '../meetings/published-documents.ts';
import { settleRecords } from '../meetings/settle-records.ts';
import { mails } from '../server/mail.ts';
import { webhookEvents, webhooks } from '../webhooks/webhooks.ts';
import { announceMeeting, resumeAnnouncing } from './announce-meeting.ts';
import { writeNotes } from './write-notes.ts';

const { service, store, ask, add } = serviceInMemory();
const { meetings: calls } = endpoints.v1.teams;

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
  const ASKED = /^<p>Ada Byron \(at 00:27\) said that something is not to be written down\./;
  expect(notes()).toEqual([expect.stringMatching(ASKED), expect.stringMatching(ASKED)]);
  expect(notes().join()).not.toContain('papers');
  const [document] = store.get(meetingContents, meetingId)?.documents ?? [];
  expect(document?.text).toMatch(/^<p>\[Ada Byron \(at 00:27\) .*90,000/);
  const ofMeeting = { meetingId };
  expect(store.find(pushedNotes, ofMeeting)).toEqual([]);
  expect(store.find(publishedDocuments, ofMeeting)).toEqual([]);
  expect(store.find(webhookEvents, ofMeeting)).toEqual([]);
  const sent = store.find(mails, { to: owner.email.toLowerCase() });
  expect(sent.map(({ text }) => text)).toEqual([expect.stringContaining('Ada Byron (at 00:27) said')]);

  const question = { message: { role: 'user', text: 'Did she have a burnout?' } };
  const answer = (await ask(owner, 'POST', calls.chat.tolvIntelligence(teamId, meetingId), question)).data;
  expect(answer.response.text).toContain('I had a burnout there in spring.');
  expect(answer.response.text).not.toContain('written down');

  // Looked at one note, and deleted its first line: that speaks of them all.
  const combinedNote = notes()[0]!.replace(/^<p>.*?<\/p>/, '');
  const path = calls.notes.updateNote(teamId, meetingId, 'Current job');
  await ask(owner, 'POST', path, { combinedNote, basis: [notes()[0]] });
  expect(notes()[1]).toMatch(/^(?!.*written down).*ninety thousand/);
  await ask(owner, 'POST', calls.functions.pushDealNotes(teamId, meetingId));
  expect(store.first(pushedNotes, ofMeeting)?.notes).toMatchObject([{ text: combinedNote }, {}]);
  for (let time = 0; time < 2; time++) resumeAnnouncing(service);
  const events = store.find(webhookEvents, ofMeeting);
  expect(events.map(({ payload }) => payload)).toMatchObject([
    { notes: [{ text: combinedNote }, {}], transcript: [], recording: null },
  ]);
  expect(store.find(publishedDocuments, ofMeeting)).toEqual([]);
});
