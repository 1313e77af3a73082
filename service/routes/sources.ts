import { boolean, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import type { ActiveSource, Meeting } from '../../src/meetings/meetings.ts';
import { meetingOf } from '../meeting-access.ts';
import { meetings } from '../meetings.ts';
import { recordingName } from '../recordings.ts';
import { Refusal } from '../refusal.ts';
import { type Call, del, get, member, post, type Route } from '../routing.ts';
import { kind, type Store } from '../store.ts';

const { sources } = paths.v1.teams.meetings;

/** What was connected to a meeting; the id is the source's. */
const connections = kind<{ teamId: string; meetingId: string; accountId: string; details: object }>(
  'connections',
);

/** Only a meeting that has not ended can be fed. */
function liveMeetingOf(call: Call<typeof sources.getActiveSource>): Meeting {
  const meeting = meetingOf(call, 'edit');
  if (!isLive(meeting)) throw new Refusal(409, 'meeting_not_live');
  return meeting;
}

function connect(
  call: Call<typeof sources.getActiveSource>,
  source: Pick<ActiveSource, 'type' | 'options'>,
  details: object,
): void {
  const { $id, teamId } = liveMeetingOf(call);
  const accountId = call.caller.account.$id;
  const connection = call.store.insert(connections, { teamId, meetingId: $id, accountId, details });
  call.store.update(meetings, $id, { activeSource: { ...source, sourceId: connection.$id } });
}

const PLATFORMS = ['zoom.us', 'meet.google.com', 'teams.microsoft.com', 'teams.live.com'];

function isMeetingPlatform(address: string): boolean {
  const host = URL.parse(address)?.hostname ?? '';
  return PLATFORMS.some((platform) => host === platform || host.endsWith(`.${platform}`));
}

/** A bot finds its own way: a few seconds after it was sent it waits to be let in, and then it records. */
const BOT_STAGES = [
  { after: 8000, status: 'recording' },
  { after: 3000, status: 'waitingRoom' },
] as const;

/** What feeds the meeting by now. */
function currentSource(store: Store, { $id, activeSource }: Meeting): ActiveSource | null {
  const status = activeSource?.options?.status;
  const connection = activeSource?.sourceId && store.get(connections, activeSource.sourceId);
  if (!connection || !(status === 'connecting' || status === 'waitingRoom')) return activeSource;
  const age = Date.now() - Date.parse(connection.$createdAt);
  const stage = BOT_STAGES.find(({ after }) => age >= after);
  if (!stage || stage.status === status) return activeSource;
  const source = { ...activeSource, options: { status: stage.status } };
  store.update(meetings, $id, { activeSource: source });
  return source;
}

/** Types of files that may hold sound as recorders make it. Browsers call a WebM file a video whatever is in it. */
const MAY_FOLLOW = /^$|webm|ogg|^audio\/(mp4|x-m4a|aac)/;

/** What feeds a meeting: a recording made here, an uploaded file, a bot, a call. */
export const sourceRoutes: Route[] = [
  get(sources.getActiveSource, member, (call) => currentSource(call.store, meetingOf(call, 'view'))),
  del(sources.getActiveSource, member, (call) => {
    call.store.update(meetings, meetingOf(call, 'edit').$id, { activeSource: null });
  }),
  get(sources.getUploadSourceUrl, member, async (call) => {
    const type = call.query.get('type') === 'upload' ? 'upload' : 'local';
    // A recording begins while the meeting is live; what was recorded may also arrive after its end.
    const isGoingOn = type === 'local' && call.query.get('createIfNotExists') === 'false';
    const { $id } = isGoingOn ? meetingOf(call, 'edit') : liveMeetingOf(call);
    // Whoever waits for an upload shouldn't learn only afterwards that it is of no use.
    const isStrange = type === 'upload' && !MAY_FOLLOW.test(call.query.get('contentType') ?? '');
    if (isStrange && (await call.files.size(recordingName($id, 'local'))) > 0) {
      throw new Refusal(422, 'recording_not_joinable');
    }
    return call.files.address(recordingName($id, type), 'write');
  }),
  post(sources.connectMeetingBot, member, async (call) => {
    const bot = await call.body(
      object({
        joinUrl: string().required(),
        botName: string().required(),
        finishOnTermination: boolean().default(false),
      }),
    );
    if (!isMeetingPlatform(bot.joinUrl)) throw new Refusal(400, 'invalid_meeting_platform');
    connect(call, { type: 'bot', options: { status: 'connecting' } }, bot);
  }),
  post(sources.controlMeetingBot, member, async (call) => {
    const { action } = await call.body(
      object({ action: string<'pause' | 'resume'>().oneOf(['pause', 'resume']).required() }),
    );
    const meeting = meetingOf(call, 'edit');
    const source = currentSource(call.store, meeting);
    const [from, to] =
      action === 'pause' ? (['recording', 'paused'] as const) : (['paused', 'recording'] as const);
    if (source?.type !== 'bot' || ![from, to].includes(source.options?.status as 'paused')) {
      throw new Refusal(409, 'bot_not_recording');
    }
    call.store.update(meetings, meeting.$id, { activeSource: { ...source, options: { status: to } } });
  }),
  post(sources.connectConferenceCall, member, async (call) => {
    connect(call, { type: 'conference' }, await call.body(object({ phoneNumberId: string().required() })));
  }),
];
