import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from './meetings.ts';

const { store, stored, ask, add } = serviceInMemory();
const { uploadContext, deleteAttachment } = endpoints.v1.teams.meetings;

it('holds five attachments and no more', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  const upload = () => {
    const form = new FormData();
    form.append('file', new File(['text'], 'upload.txt', { type: 'text/plain' }));
    form.append('filename', 'Résumé.txt');
    return ask(anna, 'POST', uploadContext(teamId, $id), form);
  };
  for (let count = 0; count < 5; count++) expect((await upload()).status).toBe(204);
  expect((await upload()).status).toBe(409);
  const [first] = store.get(meetings, $id)!.documents;
  expect(first).toMatchObject({ filename: 'Résumé.txt', filetype: 'text/plain', uploadedBy: anna.accountId });
  await ask(anna, 'DELETE', deleteAttachment(teamId, $id, first!.$id));
  expect(store.get(meetings, $id)?.documents).toHaveLength(4);
  expect(stored.size).toBe(4);
});
