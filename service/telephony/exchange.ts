import type { FromPhone, ToPhone } from '../../src/telephony/local-line/messages.ts';
import { holdMeeting, letGo, SENDING_MS } from '../meetings/held-meetings.ts';
import { findPersonAt } from '../people/persons.ts';
import { settleMeeting } from '../processing/left-meetings.ts';
import { onceThereIsRoom } from '../server/disk-full.ts';
import { newId } from '../server/ids.ts';
import { inTurn } from '../server/in-turn.ts';
import { isActiveMember } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import {
  endAfterCall,
  keepSound,
  leaveMeeting,
  mayCallInto,
  mayGoOn,
  openMeeting,
  recordsFromStart,
  showCall,
} from './call-meetings.ts';
import { addLatePiece, CallSound } from './call-sound.ts';
import { callerIdsOf, type NoterraNumber } from './caller-ids.ts';
import { type DeviceRights, isInService, isSignedIn, mayCallFrom, readCredentials } from './device-tokens.ts';
import { mailMissedCall } from './missed-calls.ts';
import { ANSWERED, type PhoneCall, phoneCalls } from './phone-calls.ts';
import { consentOf } from './recording-consent.ts';
import { Voicemail } from './voicemail.ts';

/** Time after which people outside answer. */
const ANSWER_MS = 2000;
const BUSY_NUMBER = /99$/;
const LONGEST_RINGING_MS = 20_000;
/** Time after which an answered call has its meeting. */
const MEETING_MS = 3000;
/** Time for which the calls of a window wait when its connection is lost, as where a laptop changes its network. */
const LONGEST_GAP_MS = 60_000;
/** Most characters of a number, with its extension. */
const LONGEST_NUMBER = 50;
/** Most lines of a member, and most calls of one. Each tab has one or two, whether somebody calls there or not. */
const [MOST_PHONES, MOST_CALLS] = [100, 10];
/** Lines that are left to calls, each of which has one of its own: people call from their last tab, too. */
const LEFT_TO_CALLS = 10;
/** Form of the ids that windows give to themselves. */
const PHONE_ID = /^[\w-]{1,100}$/;
/** Form of the ids that windows give to their calls. */
const CALL_SID = /^[A-Za-z0-9]{24,40}$/;

type Message<Type extends FromPhone['type']> = Extract<FromPhone, { type: Type }>;
type Send = (message: ToPhone) => void;

/** Window that rings or calls. */
interface Phone extends DeviceRights {
  id: string;
  /** Absent while the connection is lost. */
  send?: Send;
  givingUp?: NodeJS.Timeout;
}

export interface OngoingCall {
  /** Id by which windows know the call; the log uses its record's. */
  callSid: string;
  record: PhoneCall;
  /** Windows in which it rings or goes on. */
  phones: Phone[];
  isRecorded: boolean;
  answeredAt?: number;
  endedAt?: number;
  timer?: NodeJS.Timeout;
  /** Its recording, once its window has sent something. */
  sound?: CallSound;
  /** Words with which the other side was last told that the call is recorded. */
  consentText?: string;
  /** Whether nobody has answered, and the caller may leave a message. */
  isAtVoicemail?: boolean;
  /** Name of the colleague who has ended it. */
  endedBy?: string;
}

/** Call that is over, but of which sound is still on its way. */
interface EndingCall {
  record: PhoneCall;
  sound: CallSound;
  /** Settles once all of it stands in the meeting's recording. */
  isKept: Promise<void>;
}

/** Whether late sound of a call is taken from its member. Whoever has lost the right to it hands over the last words alone. */
function mayHandOver(store: Store, call: PhoneCall): boolean {
  const endedAt = Date.parse(call.callTimestamp) + (call.callDuration ?? 0) * 1000;
  return mayGoOn(store, call) || Date.now() < endedAt + SENDING_MS;
}

/** Whether a member is being called and nobody has answered yet. */
const isRinging = ({ record, answeredAt, isAtVoicemail }: OngoingCall) =>
  record.callDirection === 'inbound' && answeredAt === undefined && !isAtVoicemail;

const tell = (phones: readonly Phone[], message: ToPhone) => {
  for (const phone of phones) phone.send?.(message);
};

function ring(store: Store, { callSid, record, isRecorded }: OngoingCall, phones: readonly Phone[]): void {
  const { $id: originalCallSid, teamId, fromNumber: from, toNumber: to } = record;
  // Whoever has called before without giving a name is a person without one.
  const { firstName = '', lastName = '' } = findPersonAt(store, teamId, from) ?? {};
  const callerName = `${firstName} ${lastName}`.trim();
  const parameters = {
    teamId,
    myNumber: to,
    originalCallSid,
    recordFromStart: String(isRecorded),
    ...(callerName && { callerName }),
  };
  tell(phones, { type: 'incoming', callSid, from, to, parameters });
}

/** Stand-in for the calling networks. It plays the people outside whom members call, and lets members be called. */
class Exchange {
  readonly #service: Service;
  readonly voicemail: Voicemail;
  readonly #phones = new Map<string, Phone>();
  readonly calls = new Set<OngoingCall>();
  /** By the ids that windows know. */
  readonly #ending = new Map<string, EndingCall>();

  constructor(service: Service) {
    this.#service = service;
    this.voicemail = new Voicemail(service, this);
  }

  /**
   * Admits a window, also again after a lost connection; undefined when its credentials aren't good. Refuses one more than a
   * member may have.
   */
  async register({ phoneId, credentials }: Message<'register'>, send: Send): Promise<Phone | undefined> {
    const { store } = this.#service;
    const rights = await readCredentials(store, credentials);
    const known = this.#phones.get(phoneId);
    if (!rights || (known && known.accountId !== rights.accountId)) return undefined;
    // A line is that of one window.
    if (known?.send !== send) this.leave(send);
    const isOfMember = (phone: Phone) => phone.accountId === rights.accountId;
    const most = rights.phoneNumberId ? MOST_PHONES : MOST_PHONES - LEFT_TO_CALLS;
    const isOneTooMany = [...this.#phones.values()].filter(isOfMember).length >= most;
    if (!known && !PHONE_ID.test(phoneId)) return undefined;
    if (!known && isOneTooMany) throw new Refusal(429, 'too_many_requests');
    const hasRung = known && this.#rings(known);
    const phone: Phone = Object.assign(known ?? { id: phoneId }, rights, { send });
    clearTimeout(phone.givingUp);
    this.#phones.set(phoneId, phone);
    const calls = this.#callsOf(phone).map(({ callSid, answeredAt }) => ({
      callSid,
      isAnswered: answeredAt !== undefined,
    }));
    const { expiresAt } = rights;
    // A window whose session is over asks for new credentials at once.
    const isOver = expiresAt !== undefined && !isInService(store, rights);
    send({ type: 'registered', expiresAt: isOver ? Date.now() : expiresAt, calls });
    for (const { callSid, answeredAt, isRecorded } of this.#callsOf(phone)) {
      if (answeredAt !== undefined) send({ type: 'recording', callSid, isRecorded });
    }
    if (this.#rings(phone) && !hasRung) this.#joinRinging(phone);
    return phone;
  }

  readonly #rings = (phone: Phone) => phone.rings === true && isInService(this.#service.store, phone);

  /** Adds a window that was opened while calls ring to those calls. */
  #joinRinging(phone: Phone): void {
    for (const call of this.calls) {
      if (!isRinging(call) || call.record.accountId !== phone.accountId) continue;
      call.phones.push(phone);
      ring(this.#service.store, call, [phone]);
    }
  }

  /** Notes that a line is lost. Its window may have come back already over a new one. */
  leave(send: Send, lostAt = Date.now()): void {
    const phone = [...this.#phones.values()].find((one) => one.send === send);
    if (!phone) return;
    phone.send = undefined;
    if (this.#callsOf(phone).length === 0) {
      this.#phones.delete(phone.id);
      return;
    }
    phone.givingUp = setTimeout(() => {
      this.#phones.delete(phone.id);
      for (const call of this.#callsOf(phone)) {
        // The window may come back with what was said meanwhile, and go on with the meeting.
        if (call.record.meetingId) holdMeeting(call.record.meetingId, call.callSid, SENDING_MS);
        this.#withdraw(call, phone, lostAt);
      }
    }, LONGEST_GAP_MS);
  }

  /** Does what a window says. Of sound, it settles once that is stored. */
  receive(phone: Phone, message: FromPhone): Promise<void> | void {
    if (message.type === 'register') return;
    if (message.type === 'call') return this.#place(phone, message);
    if (message.type === 'sound') return this.#takeSound(phone, message).catch(console.error);
    const call = this.#callsOf(phone).find(({ callSid }) => callSid === message.callSid);
    const { store } = this.#service;
    const mayAnswer = call && isInService(store, phone) && isActiveMember(store, call.record);
    // The call may have been answered in another window, or be over.
    if (!call || (message.type === 'answer' && !mayAnswer))
      tell([phone], { type: 'ended', callSid: message.callSid });
    else if (message.type === 'answer') this.#answer(call, phone);
    else if (message.type === 'ignore') this.#withdraw(call, phone);
    else if (isRinging(call)) this.#takeToVoicemail(call);
    else this.hangUp(call);
  }

  /** Rings in all open windows of the member. */
  ring(fromNumber: string, { value: toNumber, teamId, accountId }: NoterraNumber): void {
    const isRecorded = recordsFromStart(this.#service.store, teamId, accountId);
    const call = this.#begin(
      { teamId, accountId, fromNumber, toNumber, callDirection: 'inbound', meetingId: null },
      {
        phones: [...this.#phones.values()].filter(
          (phone) => phone.accountId === accountId && this.#rings(phone),
        ),
        isRecorded,
        timer: setTimeout(() => this.#takeToVoicemail(call), LONGEST_RINGING_MS),
      },
    );
    ring(this.#service.store, call, call.phones);
  }

  #takeToVoicemail(call: OngoingCall): void {
    tell(call.phones, { type: 'ended', callSid: call.callSid });
    call.phones = [];
    this.voicemail.take(call);
  }

  hangUp(call: OngoingCall, endedBy?: string): void {
    // A message that is being stored ends the call.
    if (call.isAtVoicemail && call.sound) return;
    call.endedBy = endedBy;
    const unanswered = call.record.callDirection === 'inbound' ? 'unknown' : 'canceled';
    this.#endOnceStored(call, call.answeredAt === undefined ? unanswered : 'completed');
  }

  /** Ends the calls whose members have lost the right to them, or were signed out. */
  endForbidden(): void {
    const { store } = this.#service;
    for (const call of this.calls) {
      // Nobody talks yet, or any more.
      if (call.isAtVoicemail || isRinging(call) || call.endedAt !== undefined) continue;
      const isAllowed = call.phones.some((phone) => isSignedIn(store, phone)) && mayGoOn(store, call.record);
      if (!isAllowed) this.hangUp(call);
    }
  }

  /** Ends a call, whose window and time know it at once. On a full disk, the rest follows once there is room. */
  #endOnceStored(call: OngoingCall, callStatus: string): void {
    onceThereIsRoom(async () => this.end(call, callStatus)).catch(console.error);
  }

  /** Stores a piece of a call, and lets the window forget it then. So it does where nobody needs the piece any more. */
  async #takeSound(phone: Phone, { callSid, start, sound }: Message<'sound'>): Promise<void> {
    const call = this.#callsOf(phone).find((one) => one.callSid === callSid);
    if (call?.answeredAt !== undefined) call.sound ??= new CallSound(this.#service, call.record.$id);
    const ending = this.#ending.get(callSid);
    const isExpected = ending?.record.accountId === phone.accountId && !ending.sound.isOver;
    const arriving = call?.sound ?? (isExpected ? ending.sound : undefined);
    const piece = sound === undefined ? undefined : Buffer.from(sound, 'base64');
    if (arriving) await arriving.add(start, piece);
    else await this.#takeLate(phone, callSid, start, piece);
    // Nobody would look for the sound of a call that the data doesn't know.
    await this.#service.store.lasts();
    const { meetingId } = (call ?? ending)?.record ?? {};
    if (piece === undefined && meetingId) letGo(meetingId, callSid);
    tell([phone], { type: 'kept', callSid, start });
  }

  /**
   * Adds to a meeting what comes when its call's sound was thought to be whole, as after a computer was asleep. It follows what
   * came in time, piece by piece, also where that has to wait.
   */
  #takeLate(phone: Phone, callSid: string, start: number, piece?: Buffer): Promise<void> {
    return inTurn(`late sound of ${callSid}`, async () => {
      await this.#ending.get(callSid)?.isKept;
      const { store } = this.#service;
      const call = store.get(phoneCalls, callSid) ?? store.first(phoneCalls, { sidInWindows: callSid });
      if (!call?.meetingId || call.accountId !== phone.accountId || !mayHandOver(store, call)) return;
      if (piece) await addLatePiece(this.#service, call.$id, piece, start);
      else {
        letGo(call.meetingId, callSid);
        await settleMeeting(this.#service, call.meetingId);
      }
    });
  }

  /** Settles once all sound of the meeting's calls stands in its recording. */
  async waitForSound(meetingId: string): Promise<void> {
    const ending = [...this.#ending.values()].filter(({ record }) => record.meetingId === meetingId);
    await Promise.allSettled(ending.map(({ isKept }) => isKept));
  }

  /** Call that feeds the meeting. */
  findCall = (meetingId: string): OngoingCall | undefined =>
    [...this.calls].find(({ record }) => record.meetingId === meetingId);

  switchRecording(call: OngoingCall, isRecorded: boolean): void {
    const isNew = isRecorded && !call.isRecorded;
    call.isRecorded = isRecorded;
    showCall(this.#service.store, call);
    if (call.answeredAt !== undefined) this.#tellRecording(call, isNew);
  }

  /** Has the window record or pause, and the other side told of it. */
  #tellRecording(call: OngoingCall, isAnnounced: boolean): void {
    const { callSid, isRecorded, phones, record } = call;
    const consent = isAnnounced ? consentOf(this.#service.store, record) : undefined;
    if (consent) call.consentText = consent.text;
    tell(phones, { type: 'recording', callSid, isRecorded, announcement: consent?.path });
  }

  readonly #callsOf = (phone: Phone) => [...this.calls].filter(({ phones }) => phones.includes(phone));

  #begin(
    about: Pick<
      PhoneCall,
      'teamId' | 'accountId' | 'fromNumber' | 'toNumber' | 'callDirection' | 'meetingId'
    >,
    state: Pick<OngoingCall, 'phones' | 'isRecorded' | 'timer'>,
    callSid?: string,
  ): OngoingCall {
    // An incoming call has one id in the log and another in the windows, as on the real networks.
    const sidInWindows = callSid ?? newId();
    const record = this.#service.store.insert(phoneCalls, {
      ...(callSid ? { $id: callSid } : { sidInWindows }),
      ...about,
      callTimestamp: new Date().toISOString(),
      callDuration: null,
      callStatus: 'ringing',
      tags: [],
      isOver: false,
    });
    const call = { ...state, callSid: sidInWindows, record };
    this.calls.add(call);
    return call;
  }

  #place(phone: Phone, { callSid, from, to, teamId, meetingId, isRecorded }: Message<'call'>): void {
    const { store } = this.#service;
    const { accountId } = phone;
    const isAllowed =
      CALL_SID.test(callSid) &&
      // Readers of the meeting's phone numbers expect texts, and a window can send anything.
      typeof to === 'string' &&
      to.length <= LONGEST_NUMBER &&
      this.#callsOf(phone).length < MOST_CALLS &&
      !store.get(phoneCalls, callSid) &&
      isInService(store, phone) &&
      mayCallInto(store, accountId, teamId, meetingId) &&
      callerIdsOf(store, teamId, accountId).some(
        (number) => number.value === from && mayCallFrom(phone, number),
      );
    if (!isAllowed) {
      tell([phone], { type: 'ended', callSid });
      return;
    }
    const call = this.#begin(
      { teamId, accountId, fromNumber: from, toNumber: to, callDirection: 'outbound', meetingId },
      {
        phones: [phone],
        isRecorded: isRecorded === true,
        timer: setTimeout(
          () => (BUSY_NUMBER.test(to) ? this.#endOnceStored(call, 'busy') : this.#answer(call, phone)),
          ANSWER_MS,
        ),
      },
      callSid,
    );
    showCall(store, call);
    tell([phone], { type: 'ringing', callSid });
  }

  /** Connects one window in which the call rings, and silences the others. */
  #answer(call: OngoingCall, phone: Phone): void {
    if (call.answeredAt !== undefined) return;
    clearTimeout(call.timer);
    call.answeredAt = Date.now();
    const { store } = this.#service;
    const isOutbound = call.record.callDirection === 'outbound';
    store.transaction(() => {
      store.update(phoneCalls, call.record.$id, { callStatus: ANSWERED });
      if (isOutbound) showCall(store, call);
    });
    const others = call.phones.filter((other) => other !== phone);
    call.phones = [phone];
    tell(others, { type: 'ended', callSid: call.callSid });
    tell([phone], { type: 'answered', callSid: call.callSid });
    this.#tellRecording(call, call.isRecorded);
    const open = () => {
      if (this.calls.has(call)) call.record = this.#openMeeting(call);
    };
    if (!isOutbound) setTimeout(open, MEETING_MS);
  }

  /** Makes the meeting of an incoming call that was answered. Gives the call's record, which then names it. */
  #openMeeting(call: OngoingCall): PhoneCall {
    const { store } = this.#service;
    return store.transaction(() => {
      const record = openMeeting(store, call.record) ?? call.record;
      showCall(store, { ...call, record });
      return record;
    });
  }

  /** Takes the call off a window that has left it; without any window the call is over since then. */
  #withdraw(call: OngoingCall, phone: Phone, leftAt = Date.now()): void {
    if (call.answeredAt !== undefined || call.record.callDirection === 'outbound') {
      call.endedAt = Math.max(leftAt, call.answeredAt ?? 0);
      this.hangUp(call);
    } else call.phones = call.phones.filter((other) => other !== phone);
  }

  /** Ends a call with a status for the log. */
  end(call: OngoingCall, callStatus: string, more?: Pick<PhoneCall, 'callDuration' | 'tags'>): void {
    if (!this.calls.has(call)) return;
    const { store } = this.#service;
    clearTimeout(call.timer);
    call.endedAt ??= Date.now();
    const { answeredAt, endedAt } = call;
    tell(call.phones, { type: 'ended', callSid: call.callSid, endedBy: call.endedBy });
    const seconds = answeredAt === undefined ? null : Math.ceil((endedAt - answeredAt) / 1000);
    const change = { callStatus, callDuration: seconds, isOver: true, ...more };
    call.record = store.transaction(() => {
      // An answered call that was short has no meeting yet.
      const isLate = answeredAt !== undefined && !call.record.meetingId;
      const { $id } = isLate ? this.#openMeeting(call) : call.record;
      const record = store.update(phoneCalls, $id, change)!;
      if (answeredAt === undefined) mailMissedCall(this.#service, record);
      leaveMeeting(store, record, new Date(endedAt).toISOString());
      return record;
    });
    this.calls.delete(call);
    this.finish(call.record, call.sound);
  }

  /** Does what is left to do after a call: its sound joins the meeting's recording, and the meeting ends. */
  finish(record: PhoneCall, sound?: CallSound): void {
    const { $id, meetingId, sidInWindows = $id } = record;
    if (!meetingId) return;
    const isKept = sound?.awaitRest().then(() => onceThereIsRoom(() => keepSound(this.#service, $id)));
    if (sound && isKept) {
      this.#ending.set(sidInWindows, { record, sound, isKept });
      const forget = () => this.#ending.delete(sidInWindows);
      isKept.then(forget, forget);
    }
    endAfterCall(this.#service, record, isKept).catch(console.error);
  }
}

const exchanges = new WeakMap<Store, Exchange>();

export function exchangeOf(service: Service): Exchange {
  const exchange = exchanges.get(service.store) ?? new Exchange(service);
  exchanges.set(service.store, exchange);
  return exchange;
}
