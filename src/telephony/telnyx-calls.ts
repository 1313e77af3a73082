import { queryOptions, skipToken } from '@tanstack/react-query';
import type { INotification, TelnyxRTC } from '@telnyx/webrtc';
import { awaitDevices } from '../audio/await-devices.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { getStoredEnvironmentKey } from '../core/environments.ts';
import { Logger } from '../ui/logger.ts';
import {
  addCall,
  CallNotPossible,
  changeCall,
  findCall,
  type Line,
  type OngoingCall,
  type OutboundCall,
  useCalls,
} from './calls.ts';

interface TelnyxSipCredentials {
  sipUsername: string;
  sipPassword: string;
}

/** Credentials of members who call through Telnyx; others have none. They end with their session, and are kept only in memory. */
export const telnyxSipCredentialsQuery = (accountId?: string, session?: string) =>
  queryOptions({
    queryKey: ['telnyx-sip-credentials', accountId, session],
    queryFn: accountId
      ? async () => {
          const path = endpoints.v1.accounts.telnyxSipCredentials(accountId);
          return (await instance.get(path)).data.data;
        }
      : skipToken,
    staleTime: Number.POSITIVE_INFINITY,
  });

async function setTelnyxCallRecording(teamId: string, meetingId: string, recording: boolean): Promise<void> {
  const path = endpoints.v1.teams.meetings.functions.setTelnyxCallRecording(teamId, meetingId);
  await instance.post(path, { recording });
}

/** The used parts of the package's calls and client; the local stand-in has the same types. */
export type TelnyxCall = Pick<
  NonNullable<INotification['call']>,
  | 'id'
  | 'recoveredCallId'
  | 'state'
  | 'cause'
  | 'telnyxIDs'
  | 'remoteStream'
  | 'localStream'
  | 'setAudioInDevice'
  | 'hangup'
  | 'muteAudio'
  | 'unmuteAudio'
  | 'dtmf'
> & {
  /** Name of a colleague who has ended the call; only the local service tells. */
  endedBy?: string;
};

export interface TelnyxClient extends Pick<TelnyxRTC, 'connect' | 'disconnect'> {
  newCall: (options: Parameters<TelnyxRTC['newCall']>[0]) => TelnyxCall;
  on(event: string, listener: (event: never) => void): unknown;
  off(event: string, listener: (event: never) => void): unknown;
}

async function makeClient({ sipUsername, sipPassword }: TelnyxSipCredentials): Promise<TelnyxClient> {
  const isLocal = getStoredEnvironmentKey() === 'local';
  const { TelnyxRTC: Client } = isLocal
    ? await import('./local-line/telnyx.ts')
    : await import('@telnyx/webrtc');
  return new Client({
    login: sipUsername,
    password: sipPassword,
    // No limit: the package reconnects with growing pauses, however long it takes, and calls go on.
    maxReconnectAttempts: 0,
    keepConnectionAliveOnSocketClose: true,
  });
}

/** The client of this window while it is logged in. */
let readyClient: TelnyxClient | undefined;

/** Logs in to Telnyx. The returned function logs out, after the end of an ongoing call. */
export function connectTelnyx(credentials: TelnyxSipCredentials): () => void {
  let client: TelnyxClient | undefined;
  let isWanted = true;
  const open = async () => {
    client = await makeClient(credentials);
    if (!isWanted) return;
    const setReady = (isReady: boolean) => {
      if (isReady) readyClient = client;
      else if (readyClient === client) readyClient = undefined;
    };
    client.on('telnyx.ready', () => setReady(true));
    client.on('telnyx.socket.close', () => setReady(false));
    for (const event of ['telnyx.error', 'telnyx.socket.error']) {
      client.on(event, (error) => Logger.error('Telnyx client error:', error));
    }
    await client.connect();
  };
  open().catch((error) => Logger.error('Telnyx client error:', error));
  return () => {
    isWanted = false;
    if (readyClient === client) readyClient = undefined;
    const call = useCalls.getState().find(({ line }) => line instanceof TelnyxLine);
    void Promise.resolve(call?.over).then(() => client?.disconnect().catch(Logger.error));
  };
}

/** Control of a Telnyx call; it keeps the call's entry in `useCalls` up to date. */
class TelnyxLine implements Line {
  readonly silencesIncoming = true;
  readonly id: string;
  /** The package's call; after a lost connection the package replaces it. */
  #call: TelnyxCall;
  readonly #end: () => void;
  /** Plays the far end's sound. */
  readonly #speaker = new Audio();
  #microphone?: MediaStreamTrack;

  constructor(client: TelnyxClient, call: TelnyxCall, state: Parameters<typeof addCall>[0]) {
    this.#call = call;
    this.#speaker.autoplay = true;
    const { id, end } = addCall(state, this);
    this.id = id;
    let wasAway = false;
    const leave = () => {
      wasAway = true;
    };
    const comeBack = () => {
      wasAway = false;
    };
    client.on('telnyx.socket.close', leave);
    client.on('telnyx.ready', comeBack);
    this.#end = () => {
      client.off('telnyx.notification', follow);
      client.off('telnyx.socket.close', leave);
      client.off('telnyx.ready', comeBack);
      this.#speaker.srcObject = null;
      void end({ endedBy: this.#call.endedBy, wasAway });
    };
    const follow = ({ type, call: changed }: Pick<INotification, 'type'> & { call?: TelnyxCall }) => {
      if (type !== 'callUpdate' || !changed) return;
      if (![changed.id, changed.recoveredCallId].includes(this.#call.id)) return;
      this.#call = changed;
      if (this.#speaker.srcObject !== changed.remoteStream) this.#speaker.srcObject = changed.remoteStream;
      this.#followMicrophone();
      const { state } = changed;
      if (state === 'early') changeCall(id, { callStatus: 'in-progress', isConnected: true });
      if (state === 'active' && !findCall(id)?.callStartTime) {
        changeCall(id, { callStatus: 'in-progress', isConnected: true, callStartTime: Date.now() });
      }
      if (state === 'hangup' || state === 'destroy') this.#end();
    };
    client.on('telnyx.notification', follow);
  }

  /** Has the call go on with another microphone once this one is gone. */
  #followMicrophone(): void {
    const [microphone] = this.#call.localStream.getAudioTracks();
    if (!microphone || microphone === this.#microphone) return;
    this.#microphone = microphone;
    const openNext = async () => {
      changeCall(this.id, { isSilent: true });
      while (findCall(this.id) && this.#microphone === microphone) {
        const devices = await navigator.mediaDevices.enumerateDevices();
        const next = devices.find(({ kind }) => kind === 'audioinput');
        const isMuted = findCall(this.id)?.muted;
        if (next) await this.#call.setAudioInDevice(next.deviceId, isMuted).catch(Logger.info);
        this.#followMicrophone();
        if (this.#microphone === microphone) await awaitDevices();
      }
      changeCall(this.id, { isSilent: false });
    };
    microphone.addEventListener('ended', () => openNext().catch(Logger.error));
  }

  hangUp = () => {
    this.#call.hangup().catch(Logger.error);
    this.#end();
  };

  mute = (isMuted: boolean) => (isMuted ? this.#call.muteAudio() : this.#call.unmuteAudio());
  sendDigits = (digits: string) => this.#call.dtmf(digits);
  record = async ({ teamId, meetingId }: OngoingCall, isRecorded: boolean) => {
    if (teamId && meetingId) await setTelnyxCallRecording(teamId, meetingId, isRecorded);
  };
}

/** Places a call and returns its id. */
export async function placeTelnyxCall({
  teamId,
  meetingId,
  callerId,
  phoneNumber,
  recordFromStart,
}: OutboundCall): Promise<string> {
  const client = readyClient;
  if (!client) {
    throw new CallNotPossible('Telnyx client is not ready yet. Please try again in a moment.');
  }
  const call = client.newCall({
    destinationNumber: phoneNumber,
    callerNumber: callerId.value,
    callerName: callerId.value,
    audio: true,
    video: false,
    customHeaders: [
      { name: 'X-TeamId', value: teamId },
      { name: 'X-MeetingId', value: meetingId },
      { name: 'X-RecordFromStart', value: String(recordFromStart) },
    ],
  });
  return new TelnyxLine(client, call, {
    direction: 'OUTGOING',
    callStatus: 'connecting',
    from: callerId.value,
    to: phoneNumber,
    teamId,
    meetingId,
    recording: recordFromStart,
  }).id;
}
