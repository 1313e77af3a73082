import { boolean, object, string } from 'yup';
import type { ActiveSource, Meeting } from '../../src/meetings/meetings.ts';
import type { MeetingCall } from '../meetings/meeting-access.ts';
import { meetings } from '../meetings/meetings.ts';
import { Refusal } from '../server/refusal.ts';
import { kind, type Store } from '../server/store.ts';
import { refuseEnded } from './recordings.ts';

/** The bots and calls that were connected to meetings; the id is the source's. */
const connectedSources = kind<{ teamId: string; meetingId: string; accountId: string; details: object }>(
  'connected-sources',
);

function connect(
  { store, caller, meeting: { $id: meetingId, teamId } }: MeetingCall,
  source: Pick<ActiveSource, 'type' | 'options'>,
  details: object,
): void {
  const accountId = caller.account.$id;
  store.transaction(() => {
    const { $id: sourceId } = store.insert(connectedSources, { teamId, meetingId, accountId, details });
    store.update(meetings, meetingId, (meeting) => {
      refuseEnded(meeting);
      return { activeSource: { ...source, sourceId } };
    });
  });
}

export async function connectConferenceCall(call: MeetingCall): Promise<void> {
  connect(call, { type: 'conference' }, await call.body(object({ phoneNumberId: string().required() })));
}

const PLATFORMS = ['zoom.us', 'meet.google.com', 'teams.microsoft.com', 'teams.live.com'];

function isMeetingPlatform(address: string): boolean {
  const host = URL.parse(address)?.hostname ?? '';
  return PLATFORMS.some((platform) => host === platform || host.endsWith(`.${platform}`));
}

export async function sendBot(call: MeetingCall): Promise<void> {
  const bot = await call.body(
    object({
      joinUrl: string().required(),
      botName: string().required(),
      finishOnTermination: boolean().default(false),
    }),
  );
  if (!isMeetingPlatform(bot.joinUrl)) throw new Refusal(400, 'invalid_meeting_platform');
  connect(call, { type: 'bot', options: { status: 'connecting' } }, bot);
}

/** A bot finds its own way: a few seconds after it was sent it waits to be let in, and then it records. */
const BOT_STAGES = [
  { after: 8000, status: 'recording' },
  { after: 3000, status: 'waitingRoom' },
] as const;

/** What feeds the meeting by now. */
function currentSource(store: Store, { $id, activeSource }: Meeting): ActiveSource | null {
  const status = activeSource?.options?.status;
  const connected = activeSource?.sourceId && store.get(connectedSources, activeSource.sourceId);
  if (!connected || !(status === 'connecting' || status === 'waitingRoom')) return activeSource;
  const age = Date.now() - Date.parse(connected.$createdAt);
  const stage = BOT_STAGES.find(({ after }) => age >= after);
  if (!stage || stage.status === status) return activeSource;
  const source = { ...activeSource, options: { status: stage.status } };
  store.update(meetings, $id, { activeSource: source });
  return source;
}

export const readSource = ({ store, meeting }: MeetingCall) => currentSource(store, meeting);

export function disconnectSource({ store, meeting }: MeetingCall): void {
  store.update(meetings, meeting.$id, { activeSource: null });
}

/** Pauses a bot that records, or lets it go on. */
export async function controlBot({ store, meeting, body }: MeetingCall): Promise<void> {
  const { action } = await body(
    object({ action: string<'pause' | 'resume'>().oneOf(['pause', 'resume']).required() }),
  );
  const source = currentSource(store, meeting);
  const [from, to] =
    action === 'pause' ? (['recording', 'paused'] as const) : (['paused', 'recording'] as const);
  if (source?.type !== 'bot' || ![from, to].includes(source.options?.status as 'paused')) {
    throw new Refusal(409, 'bot_not_recording');
  }
  store.update(meetings, meeting.$id, { activeSource: { ...source, options: { status: to } } });
}
