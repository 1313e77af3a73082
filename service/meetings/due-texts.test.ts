import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { startLateWriters } from '../processing/write-texts.ts';
import { LATE_TRANSCRIPT, NO_TRANSCRIPT, UNSET_TRANSCRIPT } from '../writing/passages.ts';
import { dueTexts, holdTranscripts, writeLater, writeNewNotes } from './due-texts.ts';
import { makeMeeting } from './meetings.ts';

const { service, store, ask, add } = serviceInMemory();

it('keeps a transcript due through starts without a server that recognises speech', async () => {
  const owner = add('Contributor');
  const addDue = (text: string) => {
    const line = { speaker: 'Noterra', text, start: 0, end: 9000, isNotice: true };
    const meeting = makeMeeting(store, owner, {
      meeting: { status: 'completed' },
      contents: { speechData: [line] },
    });
    writeLater(store, meeting.$id, 'transcrpt');
    return meeting;
  };
  const { teamId, $id } = addDue(LATE_TRANSCRIPT);
  const read = async () =>
    (await ask(owner, 'GET', endpoints.v1.teams.meetings.meetingDetails(teamId, $id))).data;
  const start = async (hasServer: boolean) => {
    holdTranscripts(store, hasServer);
    // Transcripts of recordings that never had a server don't wait for one.
    const other = addDue(NO_TRANSCRIPT);
    const stop = startLateWriters(service);
    await vi.waitFor(() => expect(store.get(dueTexts, other.$id)).toBeUndefined());
    stop();
  };

  await start(false);
  expect(await read()).toMatchObject({ areTextsDue: false, speechData: [{ text: UNSET_TRANSCRIPT }] });
  // Notes that become due don't let the transcript be forgotten.
  writeNewNotes(store, $id);
  await start(false);
  expect(store.get(dueTexts, $id)).toMatchObject({ from: 'transcrpt' });

  holdTranscripts(store, true);
  expect(await read()).toMatchObject({ areTextsDue: true, speechData: [{ text: LATE_TRANSCRIPT }] });
  await start(true);
  expect(store.get(dueTexts, $id)).toBeUndefined();
});
