/*
 * Tests attachments of meetings from upload to removal, by sending requests to a service in memory
 * and then looking at its store, files and answers. The tests share that service, while each adds
 * its own member and meeting. They follow a document's text into the meeting's notes and the chat,
 * and check that pushes, mails and webhooks carry only what people typed. The steps within a test
 * build on each other, so their order matters.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { MeetingAttachment } from '../../src/meetings/meeting.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { writeTexts } from '../processing/write-texts.ts';
import { mails } from '../server/mail.ts';
import { plainText } from '../texts/html.ts';
import { payloads } from '../webhooks/payload.ts';
import { makeMeeting, meetingContents, meetings } from './meetings.ts';
import { pushedNotes } from './notes-push.ts';

/**
 * Stored files pile up across the tests. The count in the first test holds only as long as no
 * earlier test leaves files behind.
 */
const { service, store, stored, ask, add } = serviceInMemory();
const { uploadContext, getAttachment, deleteAttachment, meetingDetails, functions, notes, chat } =
  endpoints.v1.teams.meetings;

it('holds five attachments and no more, each once', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  const upload = (text: string) => {
    const form = new FormData();
    form.append('file', new File([text], 'upload.txt', { type: 'text/plain' }));
    form.append('filename', 'Résumé.txt');
    return ask(anna, 'POST', uploadContext(teamId, $id), form);
  };
  // The answer to the last one was lost.
  for (const text of ['1', '2', '3', '4', '5', '5']) expect((await upload(text)).status).toBe(204);
  // The repeated "5" was accepted without taking a place, so five are held and the sixth different
  // text is refused.
  expect((await upload('6')).status).toBe(409);
  const [first] = store.get(meetings, $id)!.documents;
  // The name comes from the form's own field, not from the uploaded file, which is called
  // upload.txt.
  expect(first).toMatchObject({ filename: 'Résumé.txt', filetype: 'text/plain', uploadedBy: anna.accountId });
  await ask(anna, 'DELETE', deleteAttachment(teamId, $id, first!.$id));
  expect(store.get(meetings, $id)?.documents).toHaveLength(4);
  // Five files less the deleted one. The repeated upload has left no extra file, and deleting
  // takes the file along with the record.
  expect(stored.size).toBe(4);
});

it('says so when an attachment was removed from the disk', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  const form = new FormData();
  form.append('file', new File(['1'], 'upload.txt', { type: 'text/plain' }));
  await ask(anna, 'POST', uploadContext(teamId, $id), form);
  const [{ $id: attachmentId }] = store.get(meetings, $id)!.documents as [MeetingAttachment];
  // Takes away only the file, by the same path that attachmentFile builds. The meeting still lists
  // the attachment, so the 404 comes from the missing content.
  await service.files.remove(`attachments/${$id}/${attachmentId}`);
  expect(await ask(anna, 'GET', getAttachment(teamId, $id, attachmentId))).toMatchObject({
    status: 404,
    code: 'attachment_not_found',
  });
});

/**
 * Each heading has its own fact, so the chat questions further down can show which part was found.
 */
const RESUME = 'Grace Winter\n\nSKILLS\nBeekeeping\n\nNOTICE\nSeven weeks';

it('tells in a note what documents say, and sends on only what people type there', async () => {
  const anna = add('Contributor');
  const { teamId } = anna;
  const candidate = { teamId, number: '7', system: 'bullhorn', type: 'candidate', name: 'Grace' } as const;
  store.insert(trackingRecords, { ...candidate, emails: [], phoneNumbers: [] });
  // Links the meeting to the candidate's record, which the notes are pushed to later.
  const meeting = makeMeeting(store, anna, { meeting: { externalContactId: contactIdOf(candidate) } });
  const { $id } = meeting;
  const upload = async (content: string, name: string) => {
    const form = new FormData();
    form.append('file', new File([content], name));
    const { data } = await ask(anna, 'POST', uploadContext(teamId, $id), form);
    // Only the broken file gets an answer with content, so the uploader learns at once that it
    // can't be read.
    expect(data).toEqual(name === 'broken.pdf' ? { isUnreadable: true } : undefined);
    return store.get(meetings, $id)!.documents.at(-1)!.$id;
  };
  // The note about documents is added after the others, so the last one is read.
  const read = () => store.get(meetingContents, $id)?.meetingNotes?.at(-1);
  const words = () => plainText(read()?.combinedNote ?? '');
  const remove = (id: string) => ask(anna, 'DELETE', deleteAttachment(teamId, $id, id));

  const resume = await upload(RESUME, 'resume.txt');
  await upload('%PDF-1.4 broken', 'broken.pdf');
  // Uploading alone writes no note here. It appears once writeTexts has run.
  expect(read()).toBeUndefined();
  const { documents } = (await ask(anna, 'GET', meetingDetails(teamId, $id))).data.meeting;
  expect(documents.map((one: MeetingAttachment) => one.isUnreadable)).toEqual([undefined, true]);
  await writeTexts(service, meeting, 'summarize', Date.now() + 60_000);
  expect(words()).toMatch(/^From “resume.txt”, which stays in Noterra:\n• .*Beekeeping/s);
  expect(words()).not.toContain('broken');

  store.update(meetings, $id, { status: 'completed' });
  const type = (combinedNote: string) =>
    ask(anna, 'POST', notes.updateNote(teamId, $id, read()!.$id), { combinedNote });
  // Typed after the service's passage, as a member would do it. The later passage for the letter
  // is added behind these words and must leave them in place.
  await type(`${read()!.combinedNote}<p>Has bees.</p>`);
  const push = () => ask(anna, 'POST', functions.pushDealNotes(teamId, $id));
  await push();
  const letter = await upload('I love honey.', 'letter.txt');
  // Nothing is told twice when the meeting is analysed once more.
  await writeTexts(service, meeting, 'summarize', Date.now() + 60_000);
  // One passage for the résumé and one for the letter; a third would mean that a document was told
  // again.
  expect(words().match(/From “/g)).toHaveLength(2);

  // The record doesn't lack anything through another document.
  await push();
  const pushes = store.find(pushedNotes, { meetingId: $id });
  // Two pushes but one record: the letter came between them, and its passage isn't something to
  // send.
  expect(pushes.map((each) => plainText(each.notes.at(-1)!.text))).toEqual(['Has bees.']);
  await ask(anna, 'POST', notes.emailNote(teamId, $id));
  expect(store.find(mails).at(-1)!.text).toMatch(/Attached Documents\nHas bees\.$/);
  // The webhook's payload is searched as a whole, so the words of the documents may not turn up in
  // any field.
  expect(
    JSON.stringify(await payloads['meeting.completed'](service, store.get(meetings, $id)!, '')),
  ).not.toMatch(/Beekeeping|honey/);
  for (const [text, answer] of [
    ['What is the notice period?', 'Seven weeks'],
    ['Summarize the attached documents', 'Beekeeping'],
    ['What does the CV say?', 'Beekeeping'],
  ]) {
    const message = { role: 'user', text };
    const { data } = await ask(anna, 'POST', chat.tolvIntelligence(teamId, $id), { message });
    expect(data.response.text).toContain(answer);
  }

  // Changes a word within the letter's passage. The note then no longer contains the text that was
  // stored for it, which is how replacePassage recognises an edit.
  await type(read()!.combinedNote!.replace('honey', 'wax'));
  await remove(resume);
  // The résumé's passage was untouched and goes with its document, so the typed words now come
  // first.
  expect(words()).toMatch(/^Has bees\.\nFrom “letter.txt”.+wax/s);
  // What somebody has changed is theirs.
  await remove(letter);
  expect(words()).toContain('wax');
});

it('takes the note away with the last document', async () => {
  const anna = add('Contributor');
  // In a completed meeting the upload itself writes the note, so writeTexts isn't called here.
  const { $id, teamId } = makeMeeting(store, anna, { meeting: { status: 'completed' } });
  const form = new FormData();
  form.append('file', new File([RESUME], 'resume.txt'));
  await ask(anna, 'POST', uploadContext(teamId, $id), form);
  const names = () => store.get(meetingContents, $id)?.meetingNotes?.map(({ name }) => name);
  expect(names()).toEqual(['Attached Documents']);
  await ask(anna, 'DELETE', deleteAttachment(teamId, $id, store.get(meetings, $id)!.documents[0]!.$id));
  // Without the passage only an empty paragraph is left, so the whole note is dropped and the list
  // is empty rather than undefined.
  expect(names()).toEqual([]);
});
