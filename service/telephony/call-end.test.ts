import { rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, it, vi } from 'vitest';
import type { FromPhone, ToPhone } from '../../src/telephony/local-line/messages.ts';
import { recordInBrowser } from '../../tests/browser-recording.ts';
import { filesInMemory, soundsOf } from '../../tests/service-in-memory.ts';
import { forgetHeld } from '../meetings/held-meetings.ts';
import { meetings } from '../meetings/meetings.ts';
import { settleMeeting } from '../processing/left-meetings.ts';
import { resumeProcessing } from '../processing/processing.ts';
import { recordings } from '../recordings/recordings.ts';
import { sessions } from '../server/sessions.ts';
import { readSettings } from '../server/settings.ts';
import { Store } from '../server/store.ts';
import { addMember, makeTeam } from '../teams/make-team.ts';
import { noterraNumbers } from './caller-ids.ts';
import { issueInboundToken } from './device-tokens.ts';
import { exchangeOf } from './exchange.ts';
import { endLostCalls } from './lost-calls.ts';
import { addSampleCallerIds } from './sample.ts';

// Nobody needs the pauses between two steps.
vi.mock('node:timers/promises', () => ({ setTimeout: async () => {} }));

const dataFolder = path.join(tmpdir(), `noterra-${crypto.randomUUID()}`);
const { files, stored } = filesInMemory();
afterAll(() => rmSync(dataFolder, { recursive: true, force: true }));

const CHANGES = ['insert', 'update', 'save', 'remove', 'transaction', 'write', 'create', 'append', 'move'];

/** A service that dies after some changes to its data. It never hears of the last one. */
class Life {
  changesLeft = Number.POSITIVE_INFINITY;
  #last: unknown;

  #change(change: () => unknown): unknown {
    if (this.changesLeft > 0) this.#last = change();
    this.changesLeft = Math.max(0, this.changesLeft - 1);
    if (this.changesLeft > 0) return this.#last;
    throw new Error('The service is dead.');
  }

  /** Lets data be changed during this life alone. */
  limit<Data extends object>(data: Data): Data {
    let isWithin = false;
    return new Proxy(data, {
      get: (_, name) => {
        const method = Reflect.get(data, name);
        if (typeof method !== 'function') return method;
        return (...given: unknown[]) => {
          const call = () => Reflect.apply(method, data, given);
          if (isWithin || !CHANGES.includes(String(name))) return call();
          isWithin = true;
          try {
            return this.#change(call);
          } finally {
            isWithin = false;
          }
        };
      },
    });
  }

  /** Settles once the service is dead, and its last change is made. */
  async end(): Promise<void> {
    await vi.waitFor(() => expect(this.changesLeft).toBe(0));
    await this.#last;
    vi.clearAllTimers();
  }
}

/** Starts the service, which knows nothing but what the one before has stored. */
async function start() {
  const life = new Life();
  const store = life.limit(new Store(path.join(dataFolder, 'noterra.sqlite')));
  const settings = { ...readSettings({}), speechModel: undefined, dataFolder };
  const service = { store, files: life.limit(files), settings };
  resumeProcessing(service);
  await endLostCalls(service);
  return { life, service };
}

/** Window of the only member, connected with a service. */
async function openPhone({ service }: Awaited<ReturnType<typeof start>>) {
  const exchange = exchangeOf(service);
  const [number] = noterraNumbers(service.store);
  const { accountId } = number!;
  const { $id: sessionId } = service.store.insert(sessions, { accountId, userAgent: '', refreshTokens: [] });
  const caller = { account: { $id: accountId }, sessionId };
  const context = { ...service, caller } as Parameters<typeof issueInboundToken>[0];
  const credentials = await issueInboundToken(context);
  const heard: ToPhone[] = [];
  const send = (message: ToPhone) => heard.push(message);
  const phone = await exchange.register({ type: 'register', phoneId: 'phone', credentials }, send);
  return {
    heard,
    beCalled: () => exchange.ring('+16175550100', number!),
    tell: (message: FromPhone) => void exchange.receive(phone!, message),
  };
}

it('has a call in its meeting, once and whole, wherever its end was cut off', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  vi.spyOn(console, 'error').mockReturnValue();
  let running = await start();
  const { store } = running.service;
  const owner = { name: 'Anna', email: 'anna@noterra.example', role: 'Owner' } as const;
  addSampleCallerIds(store, addMember(store, makeTeam(store, 'Team'), owner));

  // Once the recording is made, the rest is no matter of the call.
  for (let number = 0, state = 'created'; state === 'created' || state === 'pending'; number++) {
    const sound = recordInBrowser(number + 1, 40);
    const middle = sound.length / 2;
    const { heard, beCalled, tell } = await openPhone(running);
    beCalled();
    const callSid = heard.flatMap((message) => (message.type === 'incoming' ? message.callSid : []))[0]!;
    const piece = (start: number, end: number) =>
      ({ type: 'sound', callSid, start, sound: sound.toString('base64', start, end) }) as const;
    tell({ type: 'answer', callSid });
    vi.advanceTimersByTime(2000);
    tell(piece(0, middle));
    await vi.waitFor(() => expect(heard.at(-1)).toEqual({ type: 'kept', callSid, start: 0 }));

    const rest = [piece(middle, sound.length), { type: 'sound', callSid, start: sound.length }] as const;
    running.life.changesLeft = number;
    try {
      for (const message of [{ type: 'hang-up', callSid } as const, ...rest]) tell(message);
    } catch {
      // The service died at once.
    }
    await running.life.end();
    running = await start();
    const find = () => running.service.store.find(meetings)[number]!;
    state = find().status;
    // The window has heard of nothing that was kept, and sends it again.
    const again = await openPhone(running);
    for (const message of rest) again.tell(message);
    await vi.waitFor(async () => {
      await vi.advanceTimersByTimeAsync(60_000);
      // What the dead service had in hand may have been let go only now.
      resumeProcessing(running.service);
      // Nobody has gone on with the meeting on its page.
      forgetHeld(find().$id);
      await settleMeeting(running.service, find().$id);
      expect(find().status).toBe('completed');
    });
    const { $id } = find();
    expect(soundsOf(stored, $id).map((one) => one.toString('hex'))).toEqual([sound.toString('hex')]);
    expect(stored.has(running.service.store.get(recordings, $id)!.name)).toBe(true);
    expect([...stored.keys()].filter((name) => name.startsWith('calls/'))).toEqual([]);
  }
});
