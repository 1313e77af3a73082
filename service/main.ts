import type { Server } from 'node:http';
import path from 'node:path';
import { serve } from '@hono/node-server';
import { createApp } from './app.ts';
import { eraseMeetings } from './erase-meetings.ts';
import { publishWaitingDocuments } from './meetings/published-documents.ts';
import { settleWaitingRecords } from './meetings/settle-records.ts';
import { renewOlderData } from './older-data.ts';
import { attendMeetings } from './processing/attend-meetings.ts';
import { hearLiveMeetings } from './processing/hear-live-meetings.ts';
import { awaitOpenPages, endSilentMeetings } from './processing/left-meetings.ts';
import { resumeProcessing } from './processing/processing.ts';
import { hearUnheard } from './processing/unheard.ts';
import { startLateWriters } from './processing/write-texts.ts';
import { makeSampleTeam, SAMPLE_OWNER } from './sample-team.ts';
import { claimFolder, findFolderFault } from './server/claim-folder.ts';
import { everySecond } from './server/every-second.ts';
import { Files } from './server/files.ts';
import { readSettings } from './server/settings.ts';
import { Storage } from './server/storage.ts';
import { Store } from './server/store.ts';
import { resumeCutting } from './snippets/snippets.ts';
import { openLine } from './telephony/line.ts';
import { endLostCalls } from './telephony/lost-calls.ts';

const settings = readSettings();

/** Opens the data, brought up to date and with the sample team, and starts the file storage. */
async function openData() {
  if (!claimFolder(settings.dataFolder)) {
    console.error(
      `Another Noterra works with the data in ${settings.dataFolder}: end it, or set NOTERRA_DATA to another folder.`,
    );
    process.exit(1);
  }
  const store = new Store(path.join(settings.dataFolder, 'noterra.sqlite'));
  renewOlderData(store);
  const storageKey = store.secret('storage');
  const storage = new Storage(settings, storageKey);
  await storage.start();
  const files = new Files(settings, storageKey);
  const password = await makeSampleTeam({ store, files, settings });
  return { store, storage, files, password };
}

const { store, storage, files, password } = await openData().catch((error) => {
  console.error(findFolderFault(settings.dataFolder) ?? error);
  process.exit(1);
});

resumeProcessing({ store, files, settings });
startLateWriters({ store, files, settings });
resumeCutting({ store, files, settings });
await endLostCalls({ store, files, settings });
awaitOpenPages(store);
everySecond(() => attendMeetings({ store, files, settings }));
everySecond(() => hearUnheard({ store, files, settings }));
everySecond(() => hearLiveMeetings({ store, files, settings }));
everySecond(() => endSilentMeetings({ store, files, settings }));
everySecond(() => settleWaitingRecords(store));
everySecond(() => publishWaitingDocuments(store));
everySecond(() => void eraseMeetings({ store, files, settings }).catch(console.error));

const app = createApp({ store, files, settings });
// The address of a request can name every member of a large team.
const serverOptions = { maxHeaderSize: 128 * 1024 };
const server = serve({ fetch: app.fetch, port: settings.port, hostname: '127.0.0.1', serverOptions }, () => {
  console.log(`
  Noterra    ${settings.interfaceOrigins[0]}
  Sign in    ${SAMPLE_OWNER}
  Password   ${password ?? 'the one you chose'}
  Outbox     http://localhost:${settings.port}/outbox
`);
});

openLine({ store, files, settings }, server as Server);

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => {
    server.close();
    storage.stop();
    process.exit(0);
  });
}
