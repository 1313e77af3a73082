import { number, object, string } from 'yup';
import { Refusal } from '../server/refusal.ts';
import type { Context } from '../server/routing.ts';

/** Twice the size of what the interface records in 60 seconds. */
const LARGEST_SAMPLE = 1_000_000;

/** Phrases that members can read aloud, at most. */
const MOST_PHRASES = 10;

const sampleName = (accountId: string, index: number) => `accounts/${accountId}/voice-${index}`;

/** Stores a sample of the member's voice, one for each phrase that is read aloud. */
export async function keepVoiceSample({ files, caller, body }: Context): Promise<void> {
  const { index, voiceBiometric } = await body(
    object({
      index: number()
        .integer()
        .min(0)
        .max(MOST_PHRASES - 1)
        .required(),
      voiceBiometric: string()
        .matches(/^[A-Za-z0-9+/]+={0,2}$/)
        .required(),
    }),
  );
  const sample = Buffer.from(voiceBiometric, 'base64');
  if (sample.length > LARGEST_SAMPLE) throw new Refusal(413, 'data_exceeds_max_size');
  await files.write(sampleName(caller.account.$id, index), sample, 'application/octet-stream');
}

/** All samples of a member's voice. */
export async function readVoiceSamples(
  { files }: Pick<Context, 'files'>,
  accountId: string,
): Promise<Uint8Array[]> {
  const samples: Uint8Array[] = [];
  for (let index = 0; index < MOST_PHRASES; index++) {
    const name = sampleName(accountId, index);
    if (await files.exists(name)) samples.push(await files.read(name));
  }
  return samples;
}
