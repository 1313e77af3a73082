import { number, object, string } from 'yup';
import { Refusal } from '../server/refusal.ts';
import type { Context } from '../server/routing.ts';

/** Twice the size of what the interface records in 60 seconds. */
const LARGEST_SAMPLE = 1_000_000;

/** Stores a sample of the member's voice, one for each phrase that is read aloud. */
export async function keepVoiceSample({ files, caller, body }: Context): Promise<void> {
  const { index, voiceBiometric } = await body(
    object({
      index: number().integer().min(0).max(9).required(),
      voiceBiometric: string()
        .matches(/^[A-Za-z0-9+/]+={0,2}$/)
        .required(),
    }),
  );
  const sample = Buffer.from(voiceBiometric, 'base64');
  if (sample.length > LARGEST_SAMPLE) throw new Refusal(413, 'data_exceeds_max_size');
  await files.write(`accounts/${caller.account.$id}/voice-${index}`, sample, 'application/octet-stream');
}
