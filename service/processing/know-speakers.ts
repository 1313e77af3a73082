import type { Meeting } from '../../src/meetings/meeting.ts';
import { meetings } from '../meetings/meetings.ts';
import { knowVoices, possibleSpeakers } from '../meetings/name-speakers.ts';
import { isOwnText, rememberOwnTexts } from '../meetings/own-texts.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import type { Models } from '../models/model-server.ts';
import type { Service } from '../server/routing.ts';
import { knowSpeakers } from '../writing/tasks.ts';

/** Has a model tell who speaks in a talk whose language the plain rules don't know. Each talk is asked about once. */
export async function nameByModel(service: Service & Models, { $id }: Meeting): Promise<void> {
  const { store, settings } = service;
  // It may have been linked to somebody else since.
  const meeting = store.get(meetings, $id);
  if (!settings.languageModel || !meeting || meeting.hasSampleTalk) return;
  const texts = teamTextsOf(store, meeting);
  const people = possibleSpeakers(store, meeting, texts.speechData ?? []);
  const source: [name: string, text: string] = [
    'source of speakers',
    JSON.stringify([people, texts.speechData?.map(({ text }) => text)]),
  ];
  if (people.length === 0 || isOwnText(store, $id, ...source)) return;
  knowVoices(store, $id, new Map(await knowSpeakers(service, texts, people)));
  rememberOwnTexts(store, $id, [source]);
}
