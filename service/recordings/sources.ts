import { boolean, object, string } from 'yup';
import type { ActiveSource } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import type { SourceTag } from '../../src/meetings/source-tags.ts';
import { definitionOf, findOption } from '../../src/preferences/preference-table.ts';
import {
  begunUploads,
  currentSource,
  type FeedingSource,
  feedingSources,
  type SentBot,
} from '../meetings/feeding-sources.ts';
import { holdMeeting, noteSender, OPEN_MS, SENDING_MS } from '../meetings/held-meetings.ts';
import { refuseUntold } from '../meetings/interruptions.ts';
import type { MeetingContext } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { aLine } from '../server/a-line.ts';
import type { Grant } from '../server/files.ts';
import { Refusal } from '../server/refusal.ts';
import type { Asks, Sends, Service } from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import { RECORDINGS, recordingName, refuseDiscarded, refuseEnded } from './recordings.ts';
import { continueSound, openSound } from './sent-sound.ts';

type Feeding = Pick<MeetingContext, 'store' | 'meeting'> & { caller: Pick<Caller, 'account'> };

export const addTags = (tags: string[], ...more: string[]) => [...new Set([...tags, ...more])];

/** Tags by which a meeting is found and counted. */
const TAGS: Record<FeedingSource['type'], SourceTag> = {
  local: 'local',
  bot: 'autoJoinManuallySet',
  phone: 'phone',
  telnyx: 'phone',
  conference: 'conference',
};

/** Adds the source that feeds a meeting from now on. The first one tells when the meeting really began. */
export function addSource(
  { store, caller, meeting: { $id: meetingId, teamId } }: Feeding,
  source: Pick<FeedingSource, 'type' | 'details' | 'hasRecorded'>,
): string {
  return store.transaction(() => {
    const isFirst = !store.first(feedingSources, { meetingId });
    store.update(meetings, meetingId, ({ startTime, tags }) => {
      const isPlanned = source.type === 'bot' && tags.includes('autoJoin');
      // A bot that comes by itself comes early, and waits for the meeting to begin.
      const hasBegun = isFirst && !source.details.finishOnTermination;
      return {
        startTime: hasBegun ? new Date().toISOString() : startTime,
        tags: isPlanned ? tags : addTags(tags, TAGS[source.type]),
      };
    });
    const accountId = caller.account.$id;
    return store.insert(feedingSources, { teamId, meetingId, accountId, ...source }).$id;
  });
}

/** Lets a bot or a call feed the meeting instead of the source before it, unless that is a colleague's. */
export function connectSource(
  context: Feeding,
  type: NonNullable<ActiveSource['type']>,
  details: FeedingSource['details'],
  options?: ActiveSource['options'],
): void {
  context.store.transaction(() => {
    const sourceId = addSource(context, { type, details, hasRecorded: type !== 'bot' });
    context.store.update(meetings, context.meeting.$id, (meeting) => {
      refuseEnded(meeting);
      refuseUntold(context, meeting, [], ({ type }) => type !== 'local');
      return { activeSource: { type, options, sourceId } };
    });
  });
}

/** Form of the ids that pages give to the runs of their recorders. */
const RUN = /^[\w-]{1,80}$/;

/** Address of the file of one run. Whatever was recorded is taken, also once the meeting is over. */
async function addressOfRun(context: MeetingContext, run: string): Promise<string> {
  const { store, files, meeting, caller } = context;
  if (!RUN.test(run)) throw new Refusal(400, 'validation_error');
  const { name, isNew } = await openSound(files, meeting.$id, run);
  const current = store.get(meetings, meeting.$id);
  if (isNew && current && isLive(current)) {
    // Who records now has given up the upload.
    store.remove(begunUploads, meeting.$id);
    addSource({ store, caller, meeting }, { type: 'local', details: {}, hasRecorded: true });
  }
  holdMeeting(meeting.$id, caller.account.$id, OPEN_MS);
  return files.address(name, 'append');
}

/** Address to which a page sends its recording or an uploaded file. Only pages from before an update name no run. */
export async function uploadAddress(
  context: MeetingContext & Asks<'type' | 'createIfNotExists' | 'run'>,
): Promise<string> {
  const { meeting, files, query } = context;
  await continueSound(context, meeting.$id);
  const run = query.get('run');
  if (run) return addressOfRun(context, run);
  // The rest of a recording whose beginning was discarded.
  if (query.get('type') === 'rest') return files.address(recordingName(meeting.$id, 'local'), 'append');
  const type = query.get('type') === 'upload' ? 'upload' : 'local';
  // A recording begins while the meeting is live; what was recorded may also arrive after its end.
  const isGoingOn = type === 'local' && query.get('createIfNotExists') === 'false';
  if (!isGoingOn) refuseEnded(meeting);
  refuseDiscarded(context.store, meeting.$id);
  holdMeeting(meeting.$id, context.caller.account.$id, OPEN_MS);
  if (type === 'upload') context.store.save(begunUploads, meeting.$id, { meetingId: meeting.$id });
  else if (!isGoingOn) {
    // Who records now has given up the upload.
    context.store.remove(begunUploads, meeting.$id);
    addSource(context, { type, details: {}, hasRecorded: true });
  }
  return files.address(recordingName(meeting.$id, type), type === 'upload' ? 'store' : 'append');
}

/**
 * Has a meeting go on while its sound arrives, by whichever request. `mayGoOn` is false for somebody who may only send what is
 * left.
 */
export function noteSent(
  { store }: Pick<Service, 'store'>,
  { name, accountId }: Pick<Grant, 'name' | 'accountId'>,
  mayGoOn: boolean,
): void {
  const [folder, meetingId = '', file] = name.split('/');
  if (folder !== RECORDINGS) return;
  holdMeeting(meetingId, accountId, mayGoOn ? SENDING_MS : 0);
  const isRecorded = file !== 'upload';
  if (mayGoOn && isRecorded) noteSender(meetingId, accountId, Date.now());
  const meeting = isRecorded ? store.get(meetings, meetingId) : undefined;
  // Whoever began without a network couldn't say so.
  if (!meeting || !accountId || store.first(feedingSources, { meetingId, accountId })) return;
  const { teamId } = meeting;
  store.insert(feedingSources, {
    teamId,
    meetingId,
    accountId,
    type: 'local',
    details: {},
    hasRecorded: true,
  });
}

const PLATFORMS = ['zoom.us', 'meet.google.com', 'teams.microsoft.com', 'teams.live.com'];

/** Whether bots can join the video call at this address. */
export function isMeetingPlatform(address: string): boolean {
  const host = URL.parse(address)?.hostname ?? '';
  return PLATFORMS.some((platform) => host === platform || host.endsWith(`.${platform}`));
}

/** Sends a bot to a video meeting, in which it waits to be let in. */
export function connectBot(
  context: Feeding,
  bot: Pick<SentBot, 'joinUrl' | 'botName' | 'finishOnTermination'>,
): void {
  if (!isMeetingPlatform(bot.joinUrl)) throw new Refusal(400, 'invalid_meeting_platform');
  const { store, meeting } = context;
  const mode = preferenceOf(store, meeting, 'recordingMode');
  const details = {
    ...bot,
    view: mode === 'audio_only' ? null : (findOption(definitionOf('recordingMode'), mode)?.name ?? ''),
    announcedIn: preferenceOf(store, meeting, 'playAudioConsent')
      ? preferenceOf(store, meeting, 'recordingConsentLanguageCode')
      : null,
    writesInChat: preferenceOf(store, meeting, 'sendChatConsent'),
  };
  connectSource(context, 'bot', details, { status: 'connecting' });
}

const aBot = object({
  joinUrl: string().required(),
  botName: aLine().required(),
  finishOnTermination: boolean().default(false),
});

export async function sendBot(context: MeetingContext & Sends<typeof aBot>): Promise<void> {
  const bot = await context.body(aBot);
  connectBot(context, bot);
}

/** Source that feeds the meeting now, or else the colleague who has disconnected the last one. */
export function readSource({ store, caller, meeting }: MeetingContext): ActiveSource | null {
  const source = currentSource(store, meeting);
  if (source) return source;
  const sources = store.find(feedingSources, { meetingId: meeting.$id });
  const { endedBy } = sources.findLast(({ type }) => type !== 'local') ?? {};
  return endedBy && endedBy.accountId !== caller.account.$id ? { endedBy } : null;
}

export function disconnectSource({ store, meeting }: Pick<MeetingContext, 'store' | 'meeting'>): void {
  // A bot may have been let in since anybody last asked.
  currentSource(store, meeting);
  store.update(meetings, meeting.$id, { activeSource: null });
}

const anAction = object({ action: string<'pause' | 'resume'>().oneOf(['pause', 'resume']).required() });

/** Pauses a bot that records, or lets it go on. */
export async function controlBot({
  store,
  meeting,
  body,
}: MeetingContext & Sends<typeof anAction>): Promise<void> {
  const { action } = await body(anAction);
  const source = currentSource(store, meeting);
  const [from, to] =
    action === 'pause' ? (['recording', 'paused'] as const) : (['paused', 'recording'] as const);
  if (source?.type !== 'bot' || ![from, to].includes(source.options?.status as 'paused')) {
    throw new Refusal(409, 'bot_not_recording');
  }
  store.update(meetings, meeting.$id, { activeSource: { ...source, options: { status: to } } });
}
