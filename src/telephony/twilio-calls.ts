import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { queryClient } from '../core/query-client.ts';
import { getMeetings } from '../meetings/meetings.ts';
import { persist, retryIfAsync } from '../ui/attempts.ts';
import { Logger } from '../ui/logger.ts';
import {
  addCall,
  CallNotPossible,
  changeCall,
  findCall,
  isTalking,
  type Line,
  type OngoingCall,
  type OutboundCall,
  useCalls,
  useRingTone,
} from './calls.ts';
import { PhoneConnection, SILENT, type TwilioCall } from './phone-connection.ts';
import { followPreferredDevices } from './preferred-devices.ts';
import { getAnnouncementUrl, keepAnnouncing, playRecordingAnnouncement } from './recording-announcement.ts';

async function initializeDeviceJwt(accountId: string): Promise<string> {
  return (await instance.get(endpoints.v1.accounts.getDeviceJwt(accountId))).data.data;
}

async function initializeCallJwt(teamId: string, phoneNumberId: string): Promise<string> {
  const path = endpoints.v1.teams.dialer.getDeviceJwt(teamId);
  return (await instance.get(path, { params: { phoneNumberId } })).data.data;
}

/** Switches a call's recording on or off; false when the service refuses. */
async function setRecordingState(
  teamId: string,
  meetingId: string,
  callSid: string,
  recording: boolean,
): Promise<boolean> {
  const path = endpoints.v1.teams.meetings.functions.setRecordingState(teamId, meetingId);
  const { data } = await instance.post(path, { callSid, recording });
  return data.data.status === 'success';
}

/** Address of the announcement for the far end when recording begins; undefined if the member wants none. */
async function findAnnouncement(member: { teamId: string; accountId: string }): Promise<string | undefined> {
  const { readPreference } = await import('../preferences/member-preferences.ts');
  const isWanted = await readPreference(queryClient, 'playConsentMessage', member);
  if (isWanted !== true) return undefined;
  const language = 'recordingConsentLanguageCode';
  return getAnnouncementUrl(await readPreference(queryClient, language, member).catch(() => undefined));
}

type Parties = Pick<OngoingCall, 'direction' | 'callStatus' | 'from' | 'to' | 'teamId' | 'meetingId'>;

/** Control of a Twilio call; it keeps the call's entry in `useCalls` up to date. */
class TwilioLine implements Line {
  readonly id: string;
  readonly #phone: PhoneConnection;
  readonly #call: TwilioCall;
  readonly #accountId: string;
  readonly #end: () => void;
  #stopFollowing?: () => void;

  constructor(phone: PhoneConnection, call: TwilioCall, accountId: string, parties: Parties) {
    this.#phone = phone;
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
    const release = phone.hold();
    const noteSilence = (name: string) => {
      // Whoever listens for long is as silent, but has a microphone.
      const isSilent = phone.findSender()?.track?.readyState === 'ended';
      if (name === SILENT) changeCall(id, { isSilent });
    };
    for (const event of ['warning', 'warning-cleared']) call.on(event, noteSilence);
    let wasAway = false;
    call.on('reconnecting', () => {
      wasAway = true;
    });
    call.on('reconnected', () => {
      wasAway = false;
    });
    this.#end = () => {
      this.#stopFollowing?.();
      release();
      void end({ endedBy: call.endedBy, wasAway });
    };
    for (const ending of ['disconnect', 'reject', 'cancel']) call.on(ending, this.#end);
    call.on('error', (error: unknown) => {
      Logger.error('Twilio call error:', error);
      // After other errors the package reconnects by itself.
      if (call.status() === 'closed') this.#end();
    });
  }

  /** Marks the call as in progress: the far end rings, or the member has answered. */
  begin(): void {
    if (this.#stopFollowing || !findCall(this.id)) return;
    this.#stopFollowing = followPreferredDevices(this.#phone.device);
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

  /** Ends the ringing only in this window; the member's other windows and phones ring on. */
  ignore(): void {
    if (findCall(this.id)?.callStatus !== 'ringing') return;
    this.#call.ignore();
    this.#end();
  }

  mute = (isMuted: boolean) => {
    this.#call.mute(isMuted);
    keepAnnouncing(this.#phone.findSender(), isMuted);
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
    if (url) await playRecordingAnnouncement(this.#phone.findSender(), url);
  }
}

/** Places a call and returns its id. */
export async function placeTwilioCall({
  accountId,
  teamId,
  meetingId,
  callerId,
  phoneNumber,
  recordFromStart,
}: OutboundCall): Promise<string> {
  const phone = await PhoneConnection.open(() => initializeCallJwt(teamId, callerId.$id));
  const params = {
    from: callerId.value,
    to: phoneNumber,
    teamId,
    meetingId,
    recordFromStart: String(recordFromStart),
  };
  try {
    const call = await phone.device.connect({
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
    const line = new TwilioLine(phone, call, accountId, parties);
    const connect = () => {
      line.begin();
      changeCall(line.id, { isConnected: true });
    };
    call.on('ringing', () => line.begin());
    call.on('accept', connect);
    call.on('reconnected', connect);
    return line.id;
  } finally {
    // The connection serves only this call, and closes with it.
    phone.retire();
  }
}

const MEETING_TRIES = 5;
const MEETING_PAUSE_MS = 5000;

/** Finds the meeting that the service has created for an accepted call. */
async function findMeeting(id: string, teamId: string, accountId: string, originalCallSid?: string) {
  changeCall(id, { loadingMeeting: true });
  // The same for all tries: an answer may take so long that the next one would look past the call.
  const fromDate = new Date(Date.now() - 60_000).toISOString();
  const meeting = await retryIfAsync({
    limit: MEETING_TRIES,
    request: async () => {
      await new Promise((resolve) => setTimeout(resolve, MEETING_PAUSE_MS));
      const { data } = await getMeetings({
        teamId,
        page: 0,
        limit: 5,
        fromDate,
        toDate: new Date().toISOString(),
        orderBy: 'dateDESC',
        accountId: [accountId],
      });
      return data.meetings.find(({ externalEventId }) => externalEventId === originalCallSid);
    },
    condition: (found) => found !== undefined || !findCall(id),
  });
  changeCall(id, { loadingMeeting: false, meetingId: meeting?.$id });
}

function takeCall(phone: PhoneConnection, call: TwilioCall, accountId: string): TwilioLine {
  const { parameters, customParameters } = call;
  const teamId = customParameters.get('teamId');
  const line = new TwilioLine(phone, call, accountId, {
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
 * Lets the account's incoming calls ring in this window. The returned function ends that: ringing calls fall
 * silent, answered ones go on.
 */
export function receiveCalls(accountId: string): () => void {
  const lines: TwilioLine[] = [];
  let phone: PhoneConnection | undefined;
  let isWanted = true;

  /** During a call, another one is only shown and makes no sound. */
  const setSound = () => {
    phone?.device.audio?.incoming(useRingTone.getState() && !useCalls.getState().some(isTalking));
  };
  const unsubscribes = [useCalls.subscribe(setSound), useRingTone.subscribe(setSound)];

  void persist(
    () => PhoneConnection.open(() => initializeDeviceJwt(accountId)),
    () => isWanted,
  ).then((opened) => {
    if (!isWanted) return opened?.retire();
    phone = opened;
    setSound();
    opened?.device.on('incoming', (call: TwilioCall) => lines.push(takeCall(opened, call, accountId)));
  });

  return () => {
    isWanted = false;
    for (const unsubscribe of unsubscribes) unsubscribe();
    for (const line of lines) line.ignore();
    phone?.retire();
  };
}
