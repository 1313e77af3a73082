import { lengthOfSound } from '../recordings/look-at-recording.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { openVoicemail } from './call-meetings.ts';
import { CallSound } from './call-sound.ts';
import type { OngoingCall } from './exchange.ts';
import type { PhoneCall } from './phone-calls.ts';

/** Times after which callers hang up who say nothing after the greeting, and who don't come to an end. */
const [LONGEST_GREETING_MS, LONGEST_MESSAGE_MS] = [45_000, 200_000];

/** What voicemail needs of the exchange. */
interface Calls {
  calls: Iterable<OngoingCall>;
  hangUp: (call: OngoingCall) => void;
  end: (call: OngoingCall, callStatus: string, more: Pick<PhoneCall, 'callDuration' | 'tags'>) => void;
}

/** Plays the greeting to callers whom nobody answers, and takes their messages. */
export class Voicemail {
  readonly #service: Service;
  readonly #exchange: Calls;

  constructor(service: Service, exchange: Calls) {
    this.#service = service;
    this.#exchange = exchange;
  }

  take(call: OngoingCall): void {
    call.isAtVoicemail = true;
    this.#limit(call, LONGEST_GREETING_MS);
  }

  #limit(call: OngoingCall, ms: number): void {
    clearTimeout(call.timer);
    call.timer = setTimeout(() => this.#exchange.hangUp(call), ms);
  }

  /** Call with this id whose caller may leave a message. */
  find(callId: string): OngoingCall {
    const call = [...this.#exchange.calls].find(
      ({ record, isAtVoicemail, sound }) => isAtVoicemail && !sound && record.$id === callId,
    );
    if (!call) throw new Refusal(409, 'call_over', 'This call is over.');
    return call;
  }

  /** Lets the caller speak. */
  beginMessage(callId: string): void {
    this.#limit(this.find(callId), LONGEST_MESSAGE_MS);
  }

  /** Ends a call with the message that its caller has left. */
  async takeMessage(callId: string, message: Buffer): Promise<void> {
    const seconds = Math.ceil(await lengthOfSound(Buffer.from(message)));
    if (seconds === 0) throw new Refusal(422, 'recording_unreadable', 'Nothing was recorded.');
    const call = this.find(callId);
    const sound = new CallSound(this.#service, callId);
    call.sound = sound;
    try {
      // The log tells of a message only once it can't be lost any more.
      await sound.add(0, message);
    } catch (error) {
      call.sound = undefined;
      throw error;
    }
    void sound.add(message.length);
    this.#service.store.transaction(() => {
      call.record = openVoicemail(this.#service.store, call.record) ?? call.record;
      this.#exchange.end(call, 'completed', { callDuration: seconds, tags: ['voicemail'] });
    });
  }
}
