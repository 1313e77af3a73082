import type { IClientOptions, INotification } from '@telnyx/webrtc';
import type { TelnyxCall, TelnyxClient } from '../telnyx-calls.ts';
import { Emitter } from './emitter.ts';
import { LocalLine } from './line.ts';
import type { ToCall, ToDevice } from './messages.ts';
import { CallSound } from './sound.ts';

type CallOptions = Parameters<TelnyxClient['newCall']>[0];

class LocalCall implements TelnyxCall {
  readonly id = `TX${crypto.randomUUID().replaceAll('-', '')}`;
  readonly recoveredCallId = '';
  readonly telnyxIDs = { telnyxCallControlId: this.id, telnyxSessionId: this.id, telnyxLegId: this.id };
  state = 'new';
  cause = '';
  endedBy?: string;
  readonly #sound: CallSound;
  readonly #client: TelnyxRTC;

  constructor(client: TelnyxRTC) {
    this.#client = client;
    this.#sound = new CallSound(client.line, this.id);
  }

  get remoteStream(): MediaStream {
    return this.#sound.remote;
  }

  get localStream(): MediaStream {
    return this.#sound.microphone ?? new MediaStream();
  }

  setAudioInDevice = async (deviceId: string) => {
    await this.#sound.openMicrophone({ deviceId: { exact: deviceId } });
  };

  async invite({
    callerNumber = '',
    destinationNumber = '',
    customHeaders = [],
  }: CallOptions): Promise<void> {
    const header = (name: string) => customHeaders.find((one) => one.name === name)?.value ?? '';
    this.#change('requesting');
    try {
      await this.#sound.openMicrophone();
    } catch {
      return this.#end('USER_MEDIA_ERROR');
    }
    this.#client.line.send({
      type: 'call',
      callSid: this.id,
      from: callerNumber,
      to: destinationNumber,
      teamId: header('X-TeamId'),
      meetingId: header('X-MeetingId'),
      isRecorded: header('X-RecordFromStart') === 'true',
    });
    this.#change('trying');
  }

  async receive(message: ToCall): Promise<void> {
    const { type } = message;
    if (type === 'recording') this.#sound.record(message.isRecorded, message.announcement);
    else if (type === 'ringing') this.#change('early');
    else if (type === 'answered' && this.state !== 'active') {
      await this.#sound.connect();
      this.#change('active');
    } else if (type === 'ended') {
      this.endedBy = message.endedBy;
      this.#end(this.state === 'active' ? 'NORMAL_CLEARING' : 'USER_BUSY');
    }
  }

  async hangup(): Promise<void> {
    this.#client.line.send({ type: 'hang-up', callSid: this.id });
    this.#end('NORMAL_CLEARING');
  }

  #end(cause: string): void {
    if (this.state === 'destroy') return;
    const sent = this.#sound.close();
    this.cause = cause;
    this.#change('hangup');
    this.#change('destroy');
    this.#client.forget(this, sent);
  }

  #change(state: string): void {
    this.state = state;
    this.#client.tellOf(this);
  }

  muteAudio = () => this.#sound.mute(true);
  unmuteAudio = () => this.#sound.mute(false);
  dtmf = (digits: string) => this.#sound.sendDigits(digits);
}

/** Stand-in for the calling package's client, used with the local service. */
export class TelnyxRTC extends Emitter implements TelnyxClient {
  readonly line: LocalLine;
  readonly #calls = new Set<LocalCall>();
  /** Settles once the sound of all ended calls has been sent. */
  #sent: Promise<unknown> = Promise.resolve();

  constructor({ login = '', password = '' }: IClientOptions) {
    super();
    this.line = new LocalLine(`${login}:${password}`, {
      onMessage: (message) => this.#receive(message),
      onLost: () => this.emit('telnyx.socket.close'),
    });
    addEventListener('pagehide', this.#hangUp);
  }

  async connect(): Promise<void> {
    this.line.open();
  }

  async disconnect(): Promise<void> {
    this.#hangUp();
    removeEventListener('pagehide', this.#hangUp);
    await this.#sent;
    this.line.close();
  }

  readonly #hangUp = () => {
    for (const call of this.#calls) void call.hangup();
  };

  newCall(options: CallOptions): LocalCall {
    const call = new LocalCall(this);
    this.#calls.add(call);
    void call.invite(options);
    return call;
  }

  forget(call: LocalCall, sent: Promise<void>): void {
    this.#calls.delete(call);
    this.#sent = Promise.all([this.#sent, sent]);
  }

  tellOf(call: LocalCall): void {
    const notification: Omit<INotification, 'call'> & { call: TelnyxCall } = { type: 'callUpdate', call };
    this.emit('telnyx.notification', notification);
  }

  #receive(message: ToDevice): void {
    if (message.type === 'incoming') return;
    if (message.type === 'registered') {
      for (const call of this.#calls) {
        const known = message.calls.find(({ callSid }) => callSid === call.id);
        const callSid = call.id;
        if (known?.isAnswered) void call.receive({ type: 'answered', callSid });
        else if (!known && ['early', 'active'].includes(call.state))
          void call.receive({ type: 'ended', callSid });
      }
      // After the calls that have ended meanwhile, which the connection was away for.
      this.emit('telnyx.ready');
      return;
    }
    void [...this.#calls].find(({ id }) => id === message.callSid)?.receive(message);
  }
}
