import type { Device as PackageDevice } from '@twilio/voice-sdk';
import { awaitDevices } from '../../audio/await-devices.ts';
import { createVolumeReporter, type LevelMeter } from '../../audio/level-meter.ts';
import { SILENT, type TwilioAudio, type TwilioCall, type TwilioDevice } from '../phone-connection.ts';
import { Emitter } from './emitter.ts';
import { LocalLine } from './line.ts';
import type { FromPhone, ToCall, ToDevice } from './messages.ts';
import { ring } from './ring-tone.ts';
import { CallSound } from './sound.ts';

const TOKEN_EXPIRED = 20104;
const NO_MICROPHONE_CODE = 31401;

class LocalCall extends Emitter implements TwilioCall {
  readonly parameters: Record<string, string> = {};
  readonly customParameters: Map<string, string>;
  readonly sid: string;
  endedBy?: string;
  readonly #device: Device;
  readonly #sound: CallSound;
  readonly #speaker = new Audio();
  #meter?: LevelMeter;
  #status: 'pending' | 'connecting' | 'ringing' | 'open' | 'closed' = 'pending';

  constructor(device: Device, sid: string, customParameters: Record<string, string>) {
    super();
    this.#device = device;
    this.sid = sid;
    this.#sound = new CallSound(device.line, sid);
    this.customParameters = new Map(Object.entries(customParameters));
  }

  status = () => this.#status;

  accept(): void {
    if (this.#status === 'pending') void this.begin({ type: 'answer', callSid: this.sid });
  }

  /** Opens the microphone, then sends the exchange the member's call or answer. */
  async begin(message: FromPhone): Promise<void> {
    this.#status = 'connecting';
    try {
      await this.takeMicrophone();
    } catch (error) {
      this.disconnect();
      this.emit('error', Object.assign(error as Error, { code: NO_MICROPHONE_CODE }));
      return;
    }
    if (this.status() === 'connecting') this.#device.line.send(message);
  }

  async takeMicrophone(constraints = this.#device.audio.constraints): Promise<void> {
    const microphone = await this.#sound.openMicrophone(constraints);
    this.#meter?.stop();
    this.#meter = createVolumeReporter(microphone, (level) => this.emit('volume', level / 100, 0));
    void this.#meter.start().catch(() => {});
    this.emit('warning-cleared', SILENT);
    const [track] = microphone.getAudioTracks();
    track?.addEventListener('ended', () => void this.#takeNextMicrophone(microphone));
  }

  /** Goes on with whichever microphone there is once this one is gone, as the package does. */
  async #takeNextMicrophone(lost: MediaStream): Promise<void> {
    const isMissing = () => this.status() !== 'closed' && this.#sound.microphone === lost;
    if (isMissing()) this.emit('warning', SILENT);
    const { deviceId: _, ...constraints } = this.#device.audio.constraints;
    while (isMissing()) await this.takeMicrophone(constraints).catch(awaitDevices);
  }

  takeSpeaker = (id: string) => this.#speaker.setSinkId(id);

  reject(): void {
    if (this.#status === 'pending') this.#leave('hang-up', 'reject');
  }

  ignore(): void {
    if (this.#status === 'pending') this.#leave('ignore');
  }

  disconnect(): void {
    if (this.#status !== 'pending' && this.#status !== 'closed') this.#leave('hang-up', 'disconnect');
  }

  #leave(type: 'hang-up' | 'ignore', event?: string): void {
    this.#device.line.send({ type, callSid: this.sid });
    this.#close(event);
  }

  #close(event?: string): void {
    this.#status = 'closed';
    this.#meter?.finish();
    this.#speaker.srcObject = null;
    this.#device.forget(this, this.#sound.close());
    if (event) this.emit(event, this);
  }

  /** Tells whether the connection to the exchange is there again, or was lost. */
  noteLine(isThere: boolean): void {
    if (this.#status === 'open') this.emit(isThere ? 'reconnected' : 'reconnecting');
  }

  mute = (shouldMute = true) => this.#sound.mute(shouldMute);
  sendDigits = (digits: string) => this.#sound.sendDigits(digits);

  async receive(message: ToCall): Promise<void> {
    const { type } = message;
    if (type === 'recording') this.#sound.record(message.isRecorded, message.announcement);
    else if (type === 'ringing' && this.#status === 'connecting') {
      this.#status = 'ringing';
      this.parameters.CallSid = this.sid;
      this.emit('ringing', false);
    } else if (type === 'answered' && (this.#status === 'connecting' || this.#status === 'ringing')) {
      this.#status = 'open';
      await this.#sound.connect(this.#device.options.RTCPeerConnection);
      this.#speaker.srcObject = this.#sound.remote;
      this.#speaker.play().catch(console.error);
      if (this.status() === 'open') this.emit('accept', this);
    } else if (type === 'ended' && this.#status !== 'closed') {
      this.endedBy = message.endedBy;
      this.#close(this.#status === 'pending' ? 'cancel' : 'disconnect');
    }
  }
}

/** A device's microphone and speaker, and the switch for its ring tone. */
class LocalAudio implements TwilioAudio {
  readonly isOutputSelectionSupported = 'setSinkId' in HTMLMediaElement.prototype;
  constraints: MediaTrackConstraints = {};
  #rings = true;
  readonly #findCall: () => LocalCall | undefined;

  constructor(findCall: () => LocalCall | undefined) {
    this.#findCall = findCall;
  }

  incoming(doEnable = this.#rings): boolean {
    this.#rings = doEnable;
    return doEnable;
  }

  async setAudioConstraints(constraints: MediaTrackConstraints): Promise<void> {
    this.constraints = { ...this.constraints, ...constraints };
  }

  async setInputDevice(deviceId: string): Promise<void> {
    await this.setAudioConstraints({ deviceId: { exact: deviceId } });
    await this.#findCall()?.takeMicrophone();
  }

  unsetInputDevice = () => this.setAudioConstraints({ deviceId: undefined });

  readonly speakerDevices = {
    set: async (id: string | string[]) => this.#findCall()?.takeSpeaker([id].flat()[0] ?? ''),
  };
}

/** Stand-in for the calling package's device, used with the local service. */
export class Device extends Emitter implements TwilioDevice {
  state = 'unregistered';
  readonly options: PackageDevice.Options;
  readonly line: LocalLine;
  readonly #calls = new Set<LocalCall>();
  readonly #findActive = () => [...this.#calls].find((call) => call.status() !== 'pending');
  readonly audio = new LocalAudio(this.#findActive);
  #expiry?: ReturnType<typeof setTimeout>;
  #stopRinging?: () => void;
  /** Settles once the sound of all ended calls has been sent. */
  #sent: Promise<unknown> = Promise.resolve();

  constructor(token: string, options: PackageDevice.Options = {}) {
    super();
    this.options = options;
    this.line = new LocalLine(token, {
      onMessage: (message) => this.#receive(message),
      onLost: (isRefused) => {
        this.state = 'unregistered';
        this.emit('unregistered');
        this.#findActive()?.noteLine(false);
        if (isRefused)
          this.emit('error', Object.assign(new Error('AccessTokenExpired'), { code: TOKEN_EXPIRED }));
      },
    });
    addEventListener('pagehide', this.#hangUp);
  }

  async register(): Promise<void> {
    this.state = 'registering';
    this.line.open();
    await new Promise<void>((resolve) => this.on('registered', resolve));
  }

  updateToken = (token: string) => this.line.register(token);

  async connect({ params = {} }: PackageDevice.ConnectOptions = {}): Promise<LocalCall> {
    if (this.#findActive()) throw new Error('A Call is already active');
    const sid = `CA${crypto.randomUUID().replaceAll('-', '')}`;
    const call = new LocalCall(this, sid, params);
    this.#calls.add(call);
    const { from = '', To = '', TeamId = '', MeetingId = '', RecordFromStart } = params;
    const isRecorded = RecordFromStart === 'true';
    void call.begin({
      type: 'call',
      callSid: sid,
      from,
      to: To,
      teamId: TeamId,
      meetingId: MeetingId,
      isRecorded,
    });
    return call;
  }

  destroy(): void {
    for (const call of this.#calls) call.reject();
    this.#hangUp();
    this.state = 'destroyed';
    clearTimeout(this.#expiry);
    removeEventListener('pagehide', this.#hangUp);
    void this.#sent.then(() => this.line.close());
  }

  forget(call: LocalCall, sent: Promise<void>): void {
    this.#calls.delete(call);
    this.#sent = Promise.all([this.#sent, sent]);
    this.#ringOrNot();
  }

  readonly #hangUp = () => {
    for (const call of this.#calls) call.disconnect();
  };

  #ringOrNot(): void {
    const isRinging = !this.#findActive() && this.#calls.size > 0;
    if (isRinging && this.audio.incoming()) this.#stopRinging ??= ring();
    if (isRinging) return;
    this.#stopRinging?.();
    this.#stopRinging = undefined;
  }

  #receive(message: ToDevice): void {
    if (message.type === 'registered') this.#takeState(message);
    else if (message.type === 'incoming') this.#takeCall(message);
    else {
      const call = [...this.#calls].find(({ sid }) => sid === message.callSid);
      void call?.receive(message).then(() => this.#ringOrNot());
    }
  }

  #takeState({ expiresAt, calls }: Extract<ToDevice, { type: 'registered' }>): void {
    this.state = 'registered';
    this.emit('registered');
    clearTimeout(this.#expiry);
    if (expiresAt) {
      const wait = expiresAt - Date.now() - (this.options.tokenRefreshMs ?? 0);
      this.#expiry = setTimeout(() => this.emit('tokenWillExpire', this), wait);
    }
    // Catches up with changes during a lost connection.
    for (const call of this.#calls) {
      const known = calls.find(({ callSid }) => callSid === call.sid);
      const callSid = call.sid;
      if (known) call.noteLine(true);
      if (known?.isAnswered) void call.receive({ type: 'answered', callSid });
      else if (!known && call.status() !== 'connecting') void call.receive({ type: 'ended', callSid });
    }
  }

  #takeCall({ callSid, from, to, parameters }: Extract<ToDevice, { type: 'incoming' }>): void {
    // As with the package, a device in a call gets no other ones.
    if (this.#findActive() || this.state === 'destroyed') return;
    const call = new LocalCall(this, callSid, parameters);
    Object.assign(call.parameters, { CallSid: callSid, From: from, To: to });
    this.#calls.add(call);
    this.#ringOrNot();
    this.emit('incoming', call);
  }
}
