import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { isContentTooLarge } from '../core/api/errors.ts';
import { useChange } from '../core/change.ts';
import { toDataAddress } from '../ui/data-address.ts';

/** The file's content as base64, without the beginning of the data address. */
async function toBase64(file: Blob): Promise<string> {
  const address = await toDataAddress(file);
  return address.slice(address.indexOf(',') + 1);
}

interface VoiceSample {
  /** Number of the phrase that was read, starting at 0. */
  index: number;
  sound: Blob;
}

async function storeVoiceBiometrics({ index, sound }: VoiceSample): Promise<void> {
  const voiceBiometric = await toBase64(sound);
  await instance.post(endpoints.v1.functions.storeVoiceBiometrics, { index, voiceBiometric });
}

export const useStoreVoiceBiometrics = () =>
  useChange(storeVoiceBiometrics, {
    showsError: true,
    failure: (error) =>
      isContentTooLarge(error)
        ? 'The recording was too long. Try saying the phrase faster or skip the last few words'
        : 'Something went wrong. Please try again',
  });
