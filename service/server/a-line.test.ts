/*
 * Sends one untidy name through a meeting's name, an upload's file name, a mail's subject and
 * `savedAs`, and expects the same tidy line from each. Requests and checks share one store, so
 * what a call saved is read back directly.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { savedAs } from './files.ts';
import { mails, sendMail } from './mail.ts';

const { store, ask, add } = serviceInMemory();
const { meetings: calls } = endpoints.v1.teams;

it('keeps names in one line that reads as it was typed, wherever they are shown', async () => {
  const owner = add('Owner');
  const { $id } = makeMeeting(store, owner);
  const ids = [owner.teamId, $id] as const;
  const name = 'Ada\r\nBcc: all@example.com \u202Egpj.exe\u0000';
  // The line break becomes one space, while the direction mark and the null character go without
  // leaving one.
  const shown = 'Ada Bcc: all@example.com gpj.exe';
  await ask(owner, 'PATCH', calls.updateMeetingName(...ids), { name });
  const form = new FormData();
  form.append('file', new File(['Hello'], 'letter.txt'));
  form.append('filename', name);
  await ask(owner, 'POST', calls.uploadContext(...ids), form);
  expect(store.get(meetings, $id)).toMatchObject({ description: shown, documents: [{ filename: shown }] });

  sendMail(store, { to: 'ada@example.com', subject: name, text: 'Two\nlines' });
  expect(store.find(mails).at(-1)).toMatchObject({ subject: shown, text: 'Two\nlines' });
  expect(decodeURIComponent(savedAs(name))).toContain(`''${shown}`);
  // Cut within an emoji.
  await ask(owner, 'PATCH', calls.updateMeetingName(...ids), { name: 'Plan 🎉'.slice(0, 6) });
  // "Plan " has five UTF-16 units and the emoji two, so six keep half an emoji, which goes
  // together with the space before it.
  expect(store.get(meetings, $id)?.description).toBe('Plan');
  expect(await ask(owner, 'PATCH', calls.updateMeetingName(...ids), { name: '\u202E\n' })).toMatchObject({
    status: 400,
  });
});
