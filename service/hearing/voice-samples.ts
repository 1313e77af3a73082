import { number, object, string } from 'yup';
import { newId } from '../server/ids.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context, Sends } from '../server/routing.ts';
import { kind } from '../server/store.ts';
import { hearVoice } from './known-voices.ts';
import type { Voice } from './voices.ts';

/** Twice the size of what the interface records in 60 seconds. */
const LARGEST_SAMPLE = 1_000_000;

/** Phrases that members can read aloud, at most. */
const MOST_PHRASES = 10;

/** Members' voices as they were heard in their samples; the id is the member's. */
const memberVoices = kind<{
  /** Changes with each new sample. */
  samplesId: string;
  /** Empty where there are no samples, or none in which somebody speaks. Missing until they are heard. */
  voice?: number[];
}>('member-voices');

const sampleName = (accountId: string, index: number) => `accounts/${accountId}/voice-${index}`;

const aSample = object({
  index: number()
    .integer()
    .min(0)
    .max(MOST_PHRASES - 1)
    .required(),
  voiceBiometric: string()
    .matches(/^[A-Za-z0-9+/]+={0,2}$/)
    .required(),
});

/** Stores a sample of the member's voice, one for each phrase that is read aloud. */
export async function keepVoiceSample({
  files,
  store,
  caller,
  body,
}: Context & Sends<typeof aSample>): Promise<void> {
  const { index, voiceBiometric } = await body(aSample);
  const sample = Buffer.from(voiceBiometric, 'base64');
  if (sample.length > LARGEST_SAMPLE) throw new Refusal(413, 'data_exceeds_max_size');
  await files.write(sampleName(caller.account.$id, index), sample);
  store.save(memberVoices, caller.account.$id, { samplesId: newId(), voice: undefined });
}

/** All samples of a member's voice. */
async function readVoiceSamples({ files }: Pick<Context, 'files'>, accountId: string): Promise<Uint8Array[]> {
  const samples: Uint8Array[] = [];
  for (let index = 0; index < MOST_PHRASES; index++) {
    const name = sampleName(accountId, index);
    if (await files.exists(name)) samples.push(await files.read(name));
  }
  return samples;
}

/** Whether a member's samples were heard since the last one was stored. */
export const isVoiceHeard = ({ store }: Pick<Context, 'store'>, accountId: string): boolean =>
  store.get(memberVoices, accountId)?.voice !== undefined;

/** The member's voice, as far as there are samples of it. They are heard once. */
export async function readVoice(
  service: Pick<Context, 'files' | 'store'>,
  accountId: string,
): Promise<Voice | undefined> {
  const { store } = service;
  const before = store.get(memberVoices, accountId);
  let { voice } = before ?? {};
  if (!voice) {
    const samples = await readVoiceSamples(service, accountId);
    voice = [...((samples.length > 0 && (await hearVoice(samples))) || [])];
    const { samplesId = '' } = before ?? {};
    // A sample that was stored meanwhile is heard next time.
    if ((store.get(memberVoices, accountId)?.samplesId ?? '') === samplesId)
      store.save(memberVoices, accountId, { samplesId, voice });
  }
  return voice.length > 0 ? Float32Array.from(voice) : undefined;
}
