import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { queryClient } from '../core/query-client.ts';
import { getMeetings } from '../meetings/meetings.ts';
import { Logger, retryIfAsync } from '../ui/logger.ts';
import {
  addCall,
  CallNotPossible,
  changeCall,
  findCall,
  type Line,
  type OngoingCall,
  useCalls,
  useRingTone,
} from './calls.ts';
import type { OutboundCall } from './phone-calls.ts';
import { followPreferredDevices } from './preferred-devices.ts';
import { getAnnouncementUrl, keepAnnouncing, playRecordingAnnouncement } from './recording-announcement.ts';
import { CallingDevice, persist, type TwilioCall } from './twilio-device.ts';

async function initializeDeviceJwt(accountId: string): Promise<string> {
  return (await instance.get<ApiResponse<string>>(endpoints.v1.accounts.getDeviceJwt(accountId))).data.data;
}

async function initializeCallJwt(teamId: string, phoneNumberId: string): Promise<string> {
  const path = endpoints.v1.teams.dialer.getDeviceJwt(teamId);
  return (await instance.get<ApiResponse<string>>(path, { params: { phoneNumberId } })).data.data;
}

/** Whether the service does as told. */
export async function setRecordingState(
  teamId: string,
  meetingId: string,
  callSid: string,
  recording: boolean,
): Promise<boolean> {
  const path = endpoints.v1.teams.meetings.functions.setRecordingState(teamId, meetingId);
  const { data } = await instance.post<ApiResponse<{ status?: string }>>(path, { callSid, recording });
  return data.data.status === 'success';
}

/** What the far end hears when its call begins to be recorded, if the member wants it to hear anything. */
async function findAnnouncement(member: { teamId: string; accountId: string }): Promise<string | undefined> {
  const { readPreference } = await import('../preferences/member-preferences.ts');
  const isWanted = await readPreference(queryClient, 'playConsentMessage', member);
  if (isWanted !== true) return undefined;
  const language = 'recordingConsentLanguageCode';
  return getAnnouncementUrl(await readPreference(queryClient, language, member).catch(() => undefined));
}

type Parties = Pick<OngoingCall, 'direction' | 'callStatus' | 'from' | 'to' | 'teamId' | 'meetingId'>;

/** A call of the package, from its first moment to its last. */
class TwilioLine implements Line {
  readonly id: string;
  readonly #device: CallingDevice;
  readonly #call: TwilioCall;
  readonly #accountId: string;
  readonly #end: () => void;
  #stopFollowing?: () => void;

  constructor(device: CallingDevice, call: TwilioCall, accountId: string, parties: Parties) {
    this.#device = device;
    this.#call = call;
    this.#accountId = accountId;
    const { customParameters } = call;
    const { id, end } = addCall(
      {
        ...parties,
        callerName: customParameters.get('callerName'),
        recording: customParameters.get('recordFromStart') === 'true',
      },
      this,
    );
    this.id = id;
    const release = device.hold();
    this.#end = () => {
      this.#stopFollowing?.();
      release();
      void end();
    };
    for (const ending of ['disconnect', 'reject', 'cancel']) call.on(ending, this.#end);
    call.on('error', (error: unknown) => {
      Logger.error('Twilio call error:', error);
      // What the package can mend doesn't end the call.
      if (call.status() === 'closed') this.#end();
    });
  }

  /** The far end rings, or the member has answered. */
  begin(): void {
    if (this.#stopFollowing || !findCall(this.id)) return;
    this.#stopFollowing = followPreferredDevices(this.#device.device);
    changeCall(this.id, { callStatus: 'in-progress', callStartTime: Date.now() });
  }

  accept = () => {
    this.#call.accept();
    changeCall(this.id, { callStatus: 'connecting' });
  };

  hangUp = () => {
    if (this.#call.status() === 'pending') this.#call.reject();
    else this.#call.disconnect();
    this.#end();
  };

  /** If it still rings, it falls silent here; the member's other windows and phones ring on. */
  ignore(): void {
    if (findCall(this.id)?.callStatus !== 'ringing') return;
    this.#call.ignore();
    this.#end();
  }

  mute = (isMuted: boolean) => {
    this.#call.mute(isMuted);
    keepAnnouncing(this.#device.findSender(), isMuted);
  };

  sendDigits = (digits: string) => this.#call.sendDigits(digits);

  reportLevel = (report: (level: number) => void) => {
    this.#call.on('volume', (level: number) => report(level * 100));
  };

  record = async ({ teamId, meetingId }: OngoingCall, isRecorded: boolean) => {
    const { customParameters, parameters } = this.#call;
    const callSid = customParameters.get('originalCallSid') ?? parameters.CallSid;
    const isKnown = teamId && meetingId && callSid;
    if (!isKnown || !(await setRecordingState(teamId, meetingId, callSid, isRecorded))) {
      throw new CallNotPossible('Could not update the recording status. Please try again.');
    }
    if (isRecorded) this.#announce(teamId).catch(Logger.error);
  };

  async #announce(teamId: string): Promise<void> {
    const url = await findAnnouncement({ teamId, accountId: this.#accountId });
    if (url) await playRecordingAnnouncement(this.#device.findSender(), url);
  }
}

/** Places a call and gives its id. */
export async function placeTwilioCall({
  accountId,
  teamId,
  meetingId,
  callerId,
  phoneNumber,
  recordFromStart,
}: OutboundCall): Promise<string> {
  const device = await CallingDevice.open(() => initializeCallJwt(teamId, callerId.$id));
  const params = {
    from: callerId.value,
    to: phoneNumber,
    teamId,
    meetingId,
    recordFromStart: String(recordFromStart),
  };
  try {
    const call = await device.device.connect({
      params: {
        To: params.to,
        TeamId: params.teamId,
        MeetingId: params.meetingId,
        RecordFromStart: params.recordFromStart,
        ...params,
      },
    });
    const { from, to } = params;
    const parties = { direction: 'OUTGOING', callStatus: 'connecting', from, to, teamId, meetingId } as const;
    const line = new TwilioLine(device, call, accountId, parties);
    const connect = () => {
      line.begin();
      changeCall(line.id, { isConnected: true });
    };
    call.on('ringing', () => line.begin());
    call.on('accept', connect);
    call.on('reconnected', connect);
    return line.id;
  } finally {
    // The device is there for this one call.
    device.retire();
  }
}

const MEETING_TRIES = 5;
const MEETING_PAUSE_MS = 5000;

/** Finds the meeting that the service has opened for an accepted call. */
async function findMeeting(id: string, teamId: string, accountId: string, originalCallSid?: string) {
  changeCall(id, { loadingMeeting: true });
  const meeting = await retryIfAsync({
    limit: MEETING_TRIES,
    request: async () => {
      await new Promise((resolve) => setTimeout(resolve, MEETING_PAUSE_MS));
      const now = Date.now();
      const { data } = await getMeetings({
        teamId,
        page: 0,
        limit: 5,
        fromDate: new Date(now - 60_000).toISOString(),
        toDate: new Date(now).toISOString(),
        orderBy: 'dateDESC',
        accountId: [accountId],
      });
      return data.meetings.find(({ externalEventId }) => externalEventId === originalCallSid);
    },
    condition: (found) => found !== undefined || !findCall(id),
  });
  changeCall(id, { loadingMeeting: false, meetingId: meeting?.$id });
}

function takeCall(device: CallingDevice, call: TwilioCall, accountId: string): TwilioLine {
  const { parameters, customParameters } = call;
  const teamId = customParameters.get('teamId');
  const line = new TwilioLine(device, call, accountId, {
    direction: 'INCOMING',
    callStatus: 'ringing',
    from: parameters.From ?? '',
    to: customParameters.get('myNumber') ?? parameters.To ?? '',
    teamId,
  });
  call.on('accept', () => {
    line.begin();
    changeCall(line.id, { isConnected: true });
    if (teamId) void findMeeting(line.id, teamId, accountId, customParameters.get('originalCallSid'));
  });
  return line;
}

/**
 * Lets the account's incoming calls ring here until the returned function is called. Then what rings falls silent,
 * and what was answered goes on.
 */
export function receiveCalls(accountId: string): () => void {
  const lines: TwilioLine[] = [];
  let device: CallingDevice | undefined;
  let isWanted = true;

  /** A second call shows itself without a sound. */
  const setSound = () => {
    const isTalking = useCalls.getState().some(({ callStatus }) => callStatus !== 'ringing');
    device?.device.audio?.incoming(useRingTone.getState() && !isTalking);
  };
  const unsubscribes = [useCalls.subscribe(setSound), useRingTone.subscribe(setSound)];

  void persist(
    () => CallingDevice.open(() => initializeDeviceJwt(accountId)),
    () => isWanted,
  ).then((opened) => {
    if (!isWanted) return opened?.retire();
    device = opened;
    setSound();
    opened?.device.on('incoming', (call: TwilioCall) => lines.push(takeCall(opened, call, accountId)));
  });

  return () => {
    isWanted = false;
    for (const unsubscribe of unsubscribes) unsubscribe();
    for (const line of lines) line.ignore();
    device?.retire();
  };
}
