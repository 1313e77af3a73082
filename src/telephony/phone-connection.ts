import type { Call, Device } from '@twilio/voice-sdk';
import { getStoredEnvironmentKey } from '../core/environments.ts';
import { persist } from '../ui/attempts.ts';
import { Logger } from '../ui/logger.ts';

interface Events {
  // biome-ignore lint/suspicious/noExplicitAny: the package doesn't type what its events carry
  on(event: string, listener: (...values: any[]) => void): unknown;
}

/** The used parts of the package's calls; the local stand-in has the same type. */
export type TwilioCall = Events &
  Pick<
    Call,
    'parameters' | 'customParameters' | 'accept' | 'reject' | 'ignore' | 'disconnect' | 'mute' | 'sendDigits'
  > & {
    status(): string;
    /** Name of a colleague who has ended the call; only the local service tells. */
    endedBy?: string;
  };

/** Name of the warning that nothing comes from the member's microphone. The package gives none while the call is muted. */
export const SILENT = 'constant-audio-input-level';

type AudioHelper = NonNullable<Device['audio']>;

export type TwilioAudio = Pick<
  AudioHelper,
  'incoming' | 'isOutputSelectionSupported' | 'setAudioConstraints' | 'setInputDevice' | 'unsetInputDevice'
> & { speakerDevices: Pick<AudioHelper['speakerDevices'], 'set'> };

export interface TwilioDevice extends Events, Pick<Device, 'register' | 'updateToken' | 'destroy'> {
  readonly state: string;
  audio: TwilioAudio | null;
  connect: (options: Device.ConnectOptions) => Promise<TwilioCall>;
}

const OPTIONS = {
  enableImprovedSignalingErrorPrecision: true,
  /** Logs only errors. */
  logLevel: 4,
  codecPreferences: ['opus', 'pcmu'] as Call.Codec[],
  tokenRefreshMs: 30_000,
} satisfies Device.Options;

/** Code of the package's error for a token that has expired, as while the computer slept. */
const TOKEN_EXPIRED = 20104;

/** Connection to Twilio: a device of its package, whose token is renewed as long as the device is needed. */
export class PhoneConnection {
  readonly device: TwilioDevice;
  readonly #getToken: () => Promise<string>;
  /** The sender of the call's sound; the package doesn't give it out. */
  readonly findSender: () => RTCRtpSender | undefined;
  readonly #holds = new Set<object>();
  #isRetired = false;

  static async open(getToken: () => Promise<string>): Promise<PhoneConnection> {
    const isLocal = getStoredEnvironmentKey() === 'local';
    const [token, { Device }] = await Promise.all([
      getToken(),
      isLocal ? import('./local-line/twilio.ts') : import('@twilio/voice-sdk'),
    ]);
    let connection: RTCPeerConnection | undefined;
    class CallConnection extends RTCPeerConnection {
      constructor(configuration?: RTCConfiguration) {
        super(configuration);
        connection = this;
      }
    }
    const device = new Device(token, { ...OPTIONS, RTCPeerConnection: CallConnection });
    return new PhoneConnection(device, getToken, () => connection?.getSenders()[0]);
  }

  private constructor(
    device: TwilioDevice,
    getToken: () => Promise<string>,
    findSender: () => RTCRtpSender | undefined,
  ) {
    this.device = device;
    this.#getToken = getToken;
    this.findSender = findSender;
    const sound = { autoGainControl: true, echoCancellation: true, noiseSuppression: true };
    device.audio?.setAudioConstraints(sound).catch(Logger.error);
    device.on('tokenWillExpire', () => this.#renew());
    device.on('error', (error: { code?: number }) => {
      Logger.error('Twilio device error:', error);
      if (error.code === TOKEN_EXPIRED) this.#renew();
    });
    device.register().catch(Logger.error);
  }

  async #renew(): Promise<void> {
    await persist(
      async () => {
        const token = await this.#getToken();
        if (!this.#isInService) return;
        this.device.updateToken(token);
        if (this.device.state === 'unregistered') await this.device.register();
      },
      () => this.#isInService,
    );
  }

  /** Keeps the connection open for a call, until the returned function is called. */
  hold(): () => void {
    const hold = {};
    this.#holds.add(hold);
    return () => {
      if (this.#holds.delete(hold)) this.#destroyUnused();
    };
  }

  /** Closes the connection as soon as its last call is over. */
  retire(): void {
    this.#isRetired = true;
    this.#destroyUnused();
  }

  get #isInService(): boolean {
    return !this.#isRetired || this.#holds.size > 0;
  }

  #destroyUnused(): void {
    if (!this.#isInService) this.device.destroy();
  }
}
