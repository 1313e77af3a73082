import { once } from 'node:events';
import type { Server } from 'node:http';
import path from 'node:path';
import { serve } from '@hono/node-server';
import type { Hono } from 'hono';
import { createApp } from './app.ts';
import { resumeRenewals } from './documents/renew-documents.ts';
import { eraseMeetings } from './erase-meetings.ts';
import { resumeNaming } from './meetings/name-speakers.ts';
import { publishWaitingDocuments } from './meetings/published-documents.ts';
import { settleWaitingRecords } from './meetings/settle-records.ts';
import { checkModels } from './models/check-models.ts';
import { renewOlderData } from './older-data.ts';
import { attendMeetings } from './processing/attend-meetings.ts';
import { hearLiveMeetings } from './processing/hear-live-meetings.ts';
import { awaitHolders, settleLeftMeetings } from './processing/left-meetings.ts';
import { resumeProcessing } from './processing/processing.ts';
import { removeAllSent } from './processing/remove-sent.ts';
import { hearUnheard } from './processing/unheard.ts';
import { startLateWriters } from './processing/write-texts.ts';
import { removeUnkept } from './remove-unkept.ts';
import { makeSampleTeam, SAMPLE_OWNER } from './sample-team.ts';
import type { BuiltInterface } from './server/built-interface.ts';
import { claimFolder, findFolderFault } from './server/claim-folder.ts';
import { everySecond } from './server/every-second.ts';
import { Files } from './server/files.ts';
import { takeFormerFiles } from './server/former-files.ts';
import type { Service } from './server/routing.ts';
import { readSettings } from './server/settings.ts';
import { Store } from './server/store.ts';
import { resumeCutting } from './snippets/snippets.ts';
import { exchangeOf } from './telephony/exchange.ts';
import { openLine } from './telephony/line.ts';
import { endLostCalls } from './telephony/lost-calls.ts';

const settings = readSettings();

/** Opens the data, brought up to date and with the sample team. */
async function openData() {
  if (!claimFolder(settings.dataFolder)) {
    console.error(
      `Another Noterra works with the data in ${settings.dataFolder}: end it, or set NOTERRA_DATA to another folder.`,
    );
    process.exit(1);
  }
  const store = new Store(path.join(settings.dataFolder, 'noterra.sqlite'));
  renewOlderData(store);
  const files = new Files(settings, store);
  await files.removeUnfinished();
  await takeFormerFiles(files, settings.dataFolder);
  const password = await makeSampleTeam({ store, files, settings });
  return { service: { store, files, settings }, password };
}

/** Answers requests and phones at a port. */
async function listen(service: Service, app: Hono, port: number, hostname: string): Promise<void> {
  // The address of a request can name every member of a large team.
  const serverOptions = { maxHeaderSize: 128 * 1024 };
  const server = serve({ fetch: app.fetch, port, hostname, serverOptions });
  // The ports were free when the start began.
  await once(server, 'listening').catch((error) => {
    const isTaken = error.code === 'EADDRINUSE';
    console.error(
      isTaken ? `Port ${port} has been taken meanwhile: choose a free one and start again.` : error,
    );
    process.exit(1);
  });
  openLine(service, server as Server);
}

/** Ends a start that can't go on, and says what to do about it. */
function giveUp(error: unknown): never {
  console.error(findFolderFault(settings.dataFolder, error) ?? error);
  process.exit(1);
}

/** Runs the service. It also hands out the interface, as soon as this is built; without one, another server does. */
export async function startService(builtInterface?: Promise<BuiltInterface>): Promise<void> {
  const { service, password } = await openData().catch(giveUp);

  // What fails while nobody waits for it, as on a full disk, must not end everybody's recordings and calls.
  for (const failure of ['unhandledRejection', 'uncaughtException']) process.on(failure, console.error);

  resumeProcessing(service);
  startLateWriters(service);
  resumeCutting(service);
  resumeRenewals(service);
  await endLostCalls(service).catch(giveUp);
  await awaitHolders(service);
  everySecond(() => attendMeetings(service));
  everySecond(() => hearUnheard(service));
  everySecond(() => hearLiveMeetings(service));
  everySecond(() => settleLeftMeetings(service));
  everySecond(() => exchangeOf(service).endForbidden());
  everySecond(() => settleWaitingRecords(service.store));
  everySecond(() => resumeNaming(service.store));
  everySecond(() => publishWaitingDocuments(service.store));
  everySecond(() => removeAllSent(service));
  everySecond(() => eraseMeetings(service));
  everySecond(() => removeUnkept(service));

  for (const signal of ['SIGINT', 'SIGTERM'] as const) process.once(signal, () => process.exit(0));

  await listen(service, createApp(service), settings.port, '127.0.0.1');
  if (builtInterface) {
    const app = createApp(service, await builtInterface);
    await listen(service, app, settings.interfacePort, 'localhost');
  }
  console.log(`
  Noterra    ${settings.interfaceOrigins[0]}
  Sign in    ${SAMPLE_OWNER}
  Password   ${password ?? 'the one you chose'}
  Outbox     http://localhost:${settings.port}/outbox
`);
  await checkModels(settings).catch(console.error);
}
